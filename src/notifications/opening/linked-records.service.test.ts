/*
 * Checks that each kind of linked record is requested from its own path. A test backend answers
 * for key 7, so the calls through the calendar, reserve and invoice services are covered too.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { NotificationRecords } from './linked-records.service';

it.each(['nota-fiscal', 'calendar-item', 'property-reserve'] as const)(
  'asks the owner of a %s for it',
  async (kind) => {
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
    const record = firstValueFrom(TestBed.inject(NotificationRecords).read(kind, 7));
    TestBed.inject(HttpTestingController)
      .expectOne(({ url }) => url.endsWith(`/v1/${kind}/7`))
      .flush('{"db_id":7}');
    expect(await record).toMatchObject({ db_id: 7 });
  },
);
