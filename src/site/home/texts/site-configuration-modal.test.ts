/*
 * Tests the modal that edits a site's texts and layout against a fake HTTP backend. The submit
 * helper opens the modal, saves, and answers the requests for the texts; each test goes on from
 * there, with the layout's parameters or with a user who lacks the right to them. The helper's
 * double click and its changed server answer check that one merged write is sent.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, type TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { UserRules } from '#core/user/user-rules';
import type { SiteTexts } from '../site-configuration';
import { SiteConfigurationModalComponent } from './site-configuration-modal.component';

const closed = vi.fn();
/**
 * A timer fires after the pending promise callbacks, so the modal's code can go on after an
 * answered request.
 */
const settle = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));
/**
 * Fails unless exactly one open request matches, so a second write caused by the double click
 * would show here.
 */
const request = (method: string, path: string): TestRequest =>
  TestBed.inject(HttpTestingController).expectOne((sent) => sent.method === method && sent.url.endsWith(path));

const textsOf = (...values: string[]): SiteTexts => ({
  main_title: values.map((value, index) => ({ field_id: `text-${index}`, title: 'title', type: '', value })),
});

/**
 * Opens the modal, changes the first text, and clicks the main button twice. A colleague has changed the second text.
 */
async function submit(rules?: UserRules): Promise<HTMLElement> {
  const screen = new Screen('modal', 'texts', {}, closed);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideTranslateService(),
      { provide: Screen, useValue: screen },
    ],
  });
  if (rules) TestBed.inject(PermissionStoreService).learnRules(rules);
  const fixture = TestBed.createComponent(SiteConfigurationModalComponent);
  fixture.componentRef.setInput('siteConfiguration', textsOf('old', 'old'));
  fixture.componentRef.setInput('site_params', { site_layout: 'Largo', site_url_addition: 'old' });
  await fixture.whenStable();
  const modal = fixture.nativeElement as HTMLElement;
  const field = modal.querySelector('input')!;
  field.value = 'ours';
  field.dispatchEvent(new Event('input'));
  modal.querySelector<HTMLElement>('.button.main')!.click();
  // This click arrives while the first save is still waiting for its answer.
  modal.querySelector<HTMLElement>('.button.main')!.click();
  // The server's second text is no longer the "old" that the modal was given. The write must keep
  // it and change only the first.
  request('GET', '/site-configuration/texts').flush(textsOf('old', 'theirs'));
  const write = request('POST', '/site-configuration');
  expect(JSON.parse(write.request.body as string)).toEqual(textsOf('ours', 'theirs'));
  write.flush({});
  await settle();
  return modal;
}

afterEach(() => {
  // Fails on requests that no test expected. In the test without the right to the settings, this
  // shows that no parameters were requested.
  TestBed.inject(HttpTestingController).verify();
  closed.mockClear();
});

it('closes once the texts are saved, and tells later that the layout was not', async () => {
  await submit();
  // The parameters haven't been answered yet, so closing doesn't wait for the layout.
  expect(closed).toHaveBeenCalledWith(true);
  request('GET', '/parameters').flush({ codes: [], site_params: { site_url_addition: 'new' } });
  await settle();
  const write = request('POST', '/parameters');
  // The layout comes from the modal, but the address addition from the answer just given, not the
  // "old" one that the modal was opened with.
  expect(JSON.parse(write.request.body as string)).toEqual({
    site_params: { site_layout: 'Largo', site_url_addition: 'new' },
  });
  write.flush({}, { status: 500, statusText: 'Failed' });
  await vi.waitFor(() =>
    expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ text: 'parameters_update_error' }]),
  );
});

it("saves only the texts, and shows no layout, without the right to the site's settings", async () => {
  const modal = await submit({ site: { pages: 'read_write_delete', settings: 'without_permission' } });
  expect(modal.querySelector('drawn-select')).toBeNull();
  await vi.waitFor(() => expect(closed).toHaveBeenCalledWith(true));
});
