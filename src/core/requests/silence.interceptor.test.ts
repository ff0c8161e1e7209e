/*
 * Checks that silence ends a request as a RequestError with status 0, at a limit that depends on
 * its method and size. The backend never completes a reply, so only the interceptor can end the
 * request, and fake timers replace the minutes of waiting.
 */
import { HTTP_INTERCEPTORS, HttpEventType, provideHttpClient, withInterceptorsFromDi } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { RequestError } from './request-error';
import { RequestService } from './request.service';
import { SilenceInterceptor } from './silence.interceptor';

const minute = 60_000;

function upload(megabytes: number): FormData {
  const form = new FormData();
  form.append('uploadFile', new File([new Uint8Array(megabytes * 1e6)], 'planta.pdf'));
  return form;
}

// The upload's 10,000,000 bytes at 16 per millisecond add 625,000 ms to the 180,000 of a write:
// 805,000 ms, or about 13.4 minutes.
it.each<[what: string, body: string | FormData | undefined, parts: number, minutes: number]>([
  ['a read', undefined, 0, 1],
  ['a long answer that still arrives', undefined, 3, 4],
  ['a write', '{}', 0, 3],
  ['an upload of 10 MB, which may take ten minutes', upload(10), 0, 13.4],
])('ends %s without a sign of life', (_, body, parts, minutes) => {
  // Must precede the subscription, which starts the timeout's timer.
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(withInterceptorsFromDi()),
      provideHttpClientTesting(),
      { provide: HTTP_INTERCEPTORS, useClass: SilenceInterceptor, multi: true },
    ],
  });
  const requests = TestBed.inject(RequestService);
  const ended = vi.fn();
  const answer =
    body === undefined
      ? requests.read('/a')
      : typeof body === 'string'
        ? requests.new_post('/a', body)
        : requests.new_postForm('/a', body);
  answer.subscribe({ error: ended });
  const sent = TestBed.inject(HttpTestingController).expectOne('/a');
  for (let part = 0; part < parts; part++) {
    // One millisecond short of the read limit, so the part arrives in time and restarts it.
    vi.advanceTimersByTime(minute - 1);
    sent.event({ type: HttpEventType.DownloadProgress, loaded: part });
  }
  // Stops just before the limit, counted from the last part; the upload has then waited 803,900
  // ms.
  vi.advanceTimersByTime((minutes - parts) * minute - 100);
  expect(ended).not.toHaveBeenCalled();
  vi.advanceTimersByTime(10_000);
  expect(ended).toHaveBeenCalledWith(expect.any(RequestError));
  expect((ended.mock.lastCall![0] as RequestError).status).toBe(0);
  // The timeout also unsubscribes, which aborts the request.
  expect(sent.cancelled).toBe(true);
  vi.useRealTimers();
});
