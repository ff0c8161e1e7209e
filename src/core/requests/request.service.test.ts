import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import type { RequestError } from './request-error';
import { RequestService } from './request.service';

it.each([
  ['a record that somebody else has deleted meanwhile', 404, '', 'deleted'],
  ['a series whose first item has gone', 404, 'scope=following', 404],
  ['a record that stays', 403, '', 403],
])('answers for the deletion of %s', async (_, status, query, outcome) => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const deleted = firstValueFrom(TestBed.inject(RequestService).new_delete('/record/1', query)).then(
    () => 'deleted',
    (error: RequestError) => error.status,
  );
  TestBed.inject(HttpTestingController)
    .expectOne(() => true)
    .flush('{"message": "Not found"}', { status, statusText: '' });
  expect(await deleted).toBe(outcome);
});
