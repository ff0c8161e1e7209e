/*
 * Measures the calendar with few and with many appointments: how much code it loads, how fast the
 * month and the week show, and how long the agenda blocks the page while it scrolls. `fill` writes
 * the records before the browser opens a page. The helpers build on each other: `inMonth` opens
 * the calendar, `choosePeriod` picks a period in its filter, and `inAgenda` also applies it.
 */
import type { Page } from '@playwright/test';
import { allAppointmentKinds } from '#calendar/appointment-kinds';
import { addDays, addMonths, firstOfMonth } from '#core/dates/day';
import { instantOf, today } from '#core/dates/instant';
import { emptyContent } from '#local/calendar/calendar-changes';
import { calendarRecords } from '#local/calendar/calendar-records';
import { newItem } from '#local/calendar/series';
import type { Services } from '#local/services';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';

const APPLY = 'calendar-filter .button.main';
const ENTRY = 'calendar-grid .entry-task';
const ROW = 'schedule [role=row]';
/**
 * With a fixed zone, "07:00" and the current month don't depend on the zone of the machine.
 */
const ZONE = 'America/Sao_Paulo';
/** The limit for a page with the calendar grid, whose library is large. */
const WITH_GRID = 170;

/** Adds `count` items each to this month, the previous and the next one, from 7:00 to 20:00: a week shows the present hour. */
function fill(services: Services, database: string, count: number): void {
  const kinds = allAppointmentKinds();
  // Spreads a day's items over 13 hours. With a count of 100, a day has up to 4, which start 3.25
  // hours apart, at 7:00, 10:15, 13:30 and 16:45. With 1500 it has up to 54, about 14 minutes
  // apart, so that these half-hour items overlap.
  const apart = (13 * 3_600_000) / Math.ceil(count / 28);
  for (const months of [-1, 0, 1]) {
    const first = addMonths(firstOfMonth(today(ZONE)), months);
    for (let i = 0; i < count; i++) {
      // Every month has at least 28 days, so the remainder never leaves the month. Item 28 is on
      // the first day again, one slot later.
      const start = instantOf(addDays(first, i % 28), '07:00', ZONE).getTime() + Math.floor(i / 28) * apart;
      const times = {
        initial_date: new Date(start).toISOString(),
        final_date: new Date(start + 1_800_000).toISOString(),
      };
      const content = { ...emptyContent(kinds[i % kinds.length]!), title: `Compromisso ${i}`, user: 'diego-vale' };
      calendarRecords(services).insert(database, newItem(content, times, content.user));
    }
  }
}

const inMonth = (page: Page): Promise<void> => openAt(page, 'calendar', ENTRY);

/**
 * Leaves the choice unapplied, so that the row for the week can time the click on the button that
 * applies it.
 */
async function choosePeriod(page: Page, name: string): Promise<void> {
  await inMonth(page);
  await page.getByRole('button', { name: 'Filtrar' }).click();
  await page.locator('calendar-filter').getByText(name, { exact: true }).click();
}

async function inAgenda(page: Page): Promise<void> {
  await choosePeriod(page, 'Agenda');
  await page.locator(APPLY).click();
  await page.locator(ROW).first().waitFor();
}

/** Scrolls until thirty pages have been loaded. */
async function readPages(page: Page, pixels: number): Promise<void> {
  let pages = 0;
  // Counts replies from here on, so a page that had arrived while the agenda opened isn't among
  // the thirty.
  page.on('response', (reply) => (pages += Number(reply.url().includes('schedule=true'))));
  for (let stretch = 0; pages < 30; stretch++) {
    // Without this bound, an agenda that loads nothing more would keep the loop running forever.
    // The error is listed as a failure of this row, and the other rows still run.
    if (stretch > 200) throw new Error(`The agenda stopped after ${pages} pages.`);
    await scrollThrough(page, ROW, 1, pixels);
  }
}

export const bench: Bench = {
  as: { who: 'diego', database: 'vale-grande' },
  crowd: { few: 100, many: 1500, fill },
  rows: [
    pageSize('calendar', ENTRY, { limit: WITH_GRID }),
    time('the month shows', (page) => clickUntil(page, '#menu-calendar', ENTRY), { limit: A_MOMENT }),
    time('the week shows', (page) => clickUntil(page, APPLY, '.entry-column'), {
      before: (page) => choosePeriod(page, 'Semana'),
      limit: A_MOMENT,
    }),
    block('longest block in 30 later pages of the agenda', (page) => readPages(page, 2800), { before: inAgenda }),
    block('longest block in 30 earlier pages', (page) => readPages(page, -2800), { before: inAgenda }),
  ],
};
