/*
 * Tests the agenda's rows on their own, and the paging service against a fake HTTP backend. Each
 * paging test begins with a first page for "ana" already read, then answers further requests by
 * hand and looks at the order of the keys, the range read and the URL asked for.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Dates } from '#core/dates/dates.service';
import type { CalendarEntry } from '../calendar-entry';
import { fillCalendarItem } from '../calendar-item';
import { AgendaPages } from './agenda-pages.service';
import { agendaRows } from './agenda-rows';

/**
 * A one-day task unless more says otherwise; more is spread last, so it wins over the defaults.
 */
const entry = (key: string, first: string, more: Partial<CalendarEntry> = {}): CalendarEntry => ({
  ...{ key, kind: 'task', title: key, address: '', allDay: false, settled: false },
  ...{ first, last: first, from: '09:00', to: '10:00', ...more },
});

it('lists the days in order, and calls only days and months empty that have been read', () => {
  const entries = [
    entry('late', '2026-03-11', { from: '18:00' }),
    entry('early', '2026-03-11'),
    entry('trip', '2026-03-09', { last: '2026-03-11' }),
    entry('beyond', '2026-06-20'),
  ];
  // "trip" began on 9 March but is cut to the range, and "beyond" lies after it. April is empty
  // and wholly read, so it gets a row; May is read only up to the 15th, so it gets none. Entries
  // of the same day keep the order in which they were given.
  const rows = agendaRows(entries, { from: '2026-03-10', to: '2026-05-15' }, '2026-03-20');
  expect(rows.map(({ day, entry, nothing }) => `${day.slice(5)} ${entry?.key ?? nothing}`)).toEqual([
    '03-10 trip',
    '03-11 late',
    '03-11 early',
    '03-11 trip',
    '03-20 without_events',
    '04-01 month_without_events',
  ]);
});

describe('pages', () => {
  let http: HttpTestingController;
  let pages: AgendaPages;
  // Also an assertion: expectOne throws unless exactly one open request matches.
  const asked = (part: string) => http.expectOne(({ url }) => url.includes(part));
  // The id is the last digit of the date, so 2 falls on 12 March. Only single digits work.
  const page = (keys: number[], more = {}): string =>
    JSON.stringify({
      calendar_items: keys.map((db_id) => fillCalendarItem({ db_id, initial_date: `2026-03-1${db_id}T12:00Z` })),
      ...more,
    });
  const keys = (): string[] | undefined => pages.read()?.entries.map(({ key }) => key);

  beforeEach(() => {
    const dates = { provide: Dates, useValue: { style: () => ({ timeZone: 'UTC' }) } };
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), provideHttpClientTesting(), AgendaPages, dates],
    });
    [http, pages] = [TestBed.inject(HttpTestingController), TestBed.inject(AgendaPages)];
    pages.start('ana', '2026-03-10');
    asked('user_id=ana').flush(page([1], { cursor_fw: 'A', cursor_rw: 'B' }));
  });

  it('shows the user who was chosen last, though a page was on its way', () => {
    pages.more('asc');
    const former = asked('cursor_fw=A');
    pages.start('bruno', '2026-03-10');
    expect([former.cancelled, keys()]).toEqual([true, undefined]);
    asked('user_id=bruno').flush(page([2]));
    expect(keys()).toEqual(['2']);
  });

  it('keeps its cursor after a failed or empty page, and adds no item twice', () => {
    pages.more('asc');
    asked('cursor_fw=A').flush('', { status: 500, statusText: '' });
    pages.retry();
    // Item 1 is already known and is dropped. The reply has no cursor, so "A" stays in use.
    asked('cursor_fw=A').flush(page([1, 2]));
    pages.more('asc');
    asked('cursor_fw=A').flush(page([2]));
    // The last page added nothing, so the range grows by ten months from 12 March 2026, to the end
    // of January 2027.
    expect([keys(), pages.read()?.to]).toEqual([['1', '2'], '2027-01-31']);
  });

  it('puts earlier pages in front, which begin with the latest item', () => {
    pages.more('desc');
    asked('cursor_rw=B').flush(page([3, 2]));
    // Each item goes to the front in turn: 3 gives 3, 1 and then 2 gives 2, 3, 1.
    expect(keys()).toEqual(['2', '3', '1']);
  });

  it('reads the holidays of another year that the list has reached', () => {
    // Asks for nothing, since the first page brought the holidays of 2026, the only year in the
    // list.
    pages.completeHolidays();
    pages.more('asc');
    asked('holiday_year=2027').flush(
      JSON.stringify({ calendar_items: [{ db_id: 2, type: 'task', initial_date: '2028-01-05' }] }),
    );
    // The item moved the end of the list to 2028, while only 2026 and 2027 have holidays.
    pages.completeHolidays();
    asked('holiday_year=2028');
  });
});
