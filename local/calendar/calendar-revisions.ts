/*
 * Plugs calendar items into the common revisions: how a kept item is listed, shown, logged and
 * brought back. Restoring works on what removeItem keeps, which is the item, the items deleted
 * with it in `rest`, and `went_on` for a series that was still running. The items go back first,
 * then a stopped series is opened again, and at last the histories, a new revision and the news
 * follow from the restored state.
 */
import { spanOf } from '#calendar/item-days';
import { formatDate } from '#core/dates/date-format';
import { contactRecords } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import { keepRevision, registerRevisedRecords } from '#local/timeline/revisions';
import { successorOf } from '#local/users/hand-over';
import {
  calendarRecords,
  calendarSeries,
  type DeletedItem,
  isOpen,
  isOver,
  type StoredItem,
} from './calendar-records.ts';
import { announce, knownOf } from './calendar-news.ts';
import { CalendarView } from './calendar-view.ts';
import { remindersBehind } from './reminders.ts';
import { detailsOf, updateHistories, linkOf } from './calendar-histories.ts';

export function registerCalendarRevisions(services: Services): void {
  const records = calendarRecords(services);
  registerRevisedRecords<DeletedItem>(services, 'calendar', {
    title: (item) => item.title,
    code: (item) => String(item.db_id),
    columns: (item, _, timeZone) => ({
      type: `calendar_kind_${item.kind}`,
      name: item.title,
      start: item.all_day
        ? formatDate(spanOf(item, 'UTC').first, 'dd/MM/yyyy')
        : formatDate(item.initial_date, 'dd/MM/yyyy HH:mm', { timeZone }),
      status: item.status === 'canceled' ? 'canceled' : item.done ? 'activity_done' : 'active',
    }),
    show: (call, item) => new CalendarView(services, call).item(item),
    restore: ({ database, user }, { rest = [], went_on, ...state }) => {
      // Read before anything is put back. Undefined means that the item is gone, and then the new
      // revision has no earlier state and `told` is worked out without one.
      const before = records.get(database, state.db_id);
      // If the series itself no longer exists, the items come back as single ones, with `series`
      // null.
      const series = state.series && calendarSeries(services).get(database, state.series) ? state.series : null;
      const putBack = (item: StoredItem, there?: StoredItem): StoredItem =>
        records.putBack(database, {
          ...item,
          series,
          // Nobody needs to hear that a past item is back.
          told: there ? knownOf(services, database, there) : isOver(item) ? undefined : [],
          user: successorOf(services, database, item.user),
          // Don't send past reminders again.
          reminded: remindersBehind(item),
          updated_at: new Date().toISOString(),
        });
      // Restore the items of its series that were deleted with it, except for those that are back already.
      const others = rest.filter(({ db_id }) => !records.get(database, db_id)).map((item) => putBack(item));
      for (const one of others) if (!isOpen(one)) updateHistories(services, database, one);
      const after = putBack(state, before);
      // Deleting a single item of a series leaves `went_on` unset, so the series stays as it is.
      // If removeItem stopped a running series, `went_on` is true and `ended` goes back to false
      // here.
      const went = series && went_on ? calendarSeries(services).get(database, series) : undefined;
      if (went)
        calendarSeries(services).update(database, went.db_id, {
          ended: false,
          content: { ...went.content, user: successorOf(services, database, went.content.user) },
        });
      updateHistories(services, database, after);
      keepRevision(services, database, { kind: 'calendar', id: after.db_id, before, after, by: user.uid });
      announce(services, database, [after, ...others], { by: user.uid, invites: true });
      return { type: 'calendar', details: {} };
    },
    logged: (item, database) => {
      const contact = item.contact_id ? contactRecords(services).get(database, item.contact_id) : undefined;
      const links = linkOf(services, database, item);
      return {
        log_type: item.kind,
        details: { ...detailsOf(services, database, item), link_name: contact?.name ?? '' },
        ...(links && { links }),
      };
    },
  });
}
