import type { CalendarEvents, VacationStay } from '#calendar/calendar-item';
import { levelOnCalendar } from '#calendar/calendar-levels';
import { addDays, addMonths, dayOf } from '#core/dates/day';
import { instantOf } from '#core/dates/instant';
import { refuse } from '#local/refusal';
import { inLanguage } from '#local/reports/files/report-words';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { Hook } from '#local/store/hook';
import { calendarRecords, type StoredItem } from './calendar-records.ts';
import { CalendarView } from './calendar-view.ts';
import { zoneOf } from './clocks.ts';
import { authorizeUrl } from './google-account.ts';
import { holidaysOf } from './holidays.ts';
import { continueSeries } from './series.ts';

/** The stays of vacation leases between two instants, optionally of one status. Set by the leases area. */
export const vacationStays = new Hook<
  (database: string, from: string, to: string, status?: string) => VacationStay[]
>();

const PAGE = 40;
/** Days to add on both sides: the first and last week of a month show days of other months. */
const AROUND = 7;

/** A month of a user's calendar, or a page of their agenda. */
export function readCalendar(services: Services, call: Call): CalendarEvents {
  const { database, user, query } = call;
  const { holiday_year, year = '', month = '', calendar_type, lease_status = '' } = query;
  const uid = query['user_id'] || user.uid;
  if (!allows(levelOnCalendar(call, uid), 'read')) refuse(403, 'notPermitted');
  continueSeries(services, database);
  const view = new CalendarView(services, call);
  const zone = zoneOf(services, user.uid);
  const day = dayOf(Number(year), Number(month), Number(query['day'] ?? 1)) ?? refuse(400, 'Invalid date');
  const { language } = inLanguage(call, call.request).user.regional_settings ?? {};
  const others = { holidays: holidaysOf(Number(holiday_year || year), language), ...authorizeUrl(services, call) };
  if (query['schedule'] === 'true') {
    const { rows, ...cursors } = agendaPage(
      services,
      database,
      uid,
      instantOf(day, '00:00', zone).toISOString(),
      query,
    );
    return { calendar_items: rows.map((item) => view.item(item)), ...others, ...cursors };
  }
  const [from, to] = [addDays(day, -AROUND), addDays(addMonths(day, 1), AROUND)].map((one) =>
    instantOf(one, '00:00', zone).toISOString(),
  ) as [string, string];
  // The weeks of January and December may show holidays of another year.
  const nearby = [-1, 1].flatMap((years) => holidaysOf(Number(year) + years, language));
  others.holidays.push(...nearby.filter(({ initial_date }) => initial_date >= from && initial_date < to));
  if (calendar_type === 'vacation') {
    const status = lease_status && lease_status !== 'all_status' ? lease_status : undefined;
    return { calendar_items: vacationStays.get(services)?.(database, from, to, status) ?? [], ...others };
  }
  const items = calendarRecords(services).all(database, { user: uid, start: { to }, end: { from } }, ['start']);
  return { calendar_items: items.map((item) => view.item(item)), ...others };
}

type AgendaPage = Required<Pick<CalendarEvents, 'cursor_fw' | 'cursor_rw'>> & { rows: StoredItem[] };

/**
 * Reads a page of the agenda. Its cursor is the instant up to which items have been read, so that an empty page has one
 * too. Pages of earlier items begin with the latest.
 */
function agendaPage(
  services: Services,
  database: string,
  user: string,
  anchor: string,
  { cursor_fw, cursor_rw }: Record<string, string>,
): AgendaPage {
  const records = calendarRecords(services);
  const back = !cursor_fw && !!cursor_rw;
  const edge = cursor_fw || cursor_rw || anchor;
  const start = back ? { to: shifted(edge, -1) } : { from: cursor_fw ? shifted(edge, 1) : edge };
  const { rows } = records.page(database, { where: { user, start }, order: ['start'], descending: back, limit: PAGE });
  const last = rows.at(-1)?.initial_date;
  // The next page starts after the last item's instant, so add the others that begin at that instant.
  if (last && rows.length === PAGE) {
    const seen = new Set(rows.map((item) => item.db_id));
    rows.push(...records.all(database, { user, start: last }).filter((item) => !seen.has(item.db_id)));
  }
  // The first page also has the items that began earlier and are still going on.
  if (!cursor_fw && !cursor_rw)
    rows.unshift(
      ...records.all(database, { user, start: { to: shifted(edge, -1) }, end: { from: shifted(edge, 1) } }, ['start']),
    );
  return { rows, cursor_fw: back ? '' : (last ?? edge), cursor_rw: back ? (last ?? edge) : cursor_fw ? '' : edge };
}

/** The instant moved by some milliseconds. */
function shifted(instant: string, by: number): string {
  const time = Date.parse(instant);
  return Number.isNaN(time) ? refuse(400, 'Invalid cursor') : new Date(time + by).toISOString();
}
