/*
 * Connects the calendar's REST routes to the functions that read, create, change and remove items,
 * and supplies the area's minute job and demo data. Routes for a single item load it through
 * `found` first, so an unknown id ends in a 404 before the body or the scope is looked at.
 * Creating and changing answer with just `db_id` and `code`, while reading one item answers with
 * its full view.
 */
import { allAppointmentKinds } from '#calendar/appointment-kinds';
import { CalendarItemTypeEnum, recurrenceScopes, type RecurrenceScope } from '#calendar/calendar-enums';
import { levelOnItem } from '#calendar/calendar-levels';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { LocalArea } from '#local/services';
import type { SentItem } from './calendar-changes.ts';
import { readCalendar } from './calendar-lists.ts';
import { calendarRecords, type StoredItem } from './calendar-records.ts';
import { registerCalendarRevisions } from './calendar-revisions.ts';
import { changeItem, createItem, removeItem } from './calendar-saving.ts';
import { CalendarView } from './calendar-view.ts';
import { writeDemoCalendar } from './demo/demo-calendar.ts';
import { registerGoogleAccounts } from './google-account.ts';
import { remind } from './reminders.ts';
import { registerHookHandlers } from './hook-handlers.ts';

interface Sent {
  calendar_item?: SentItem;
  /** The number of the kind in `CalendarItemTypeEnum`. */
  item_type?: number | string;
  scope?: string;
}

/**
 * An unknown scope becomes undefined instead of a refusal, so the functions that save and remove
 * must cope with a missing scope.
 */
const scopeOf = (scope: string | undefined): RecurrenceScope | undefined =>
  recurrenceScopes.find((one) => one === scope);

export const calendar: LocalArea = {
  register(services) {
    const { api } = services;
    registerGoogleAccounts(services);
    registerCalendarRevisions(services);
    registerHookHandlers(services);

    const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredItem =>
      calendarRecords(services).get(database, params['id'] ?? '') ?? refuse(404, 'calendarItemNotFound');
    const sentOf = ({ calendar_item }: Sent): SentItem => calendar_item ?? refuse(400, 'Invalid request');

    api.get('/calendar-items', {}, (call) => readCalendar(services, call));
    api.get('/calendar-item/:id', {}, (call) => {
      const item = found(call);
      // The level depends on the item itself, so the item has to be loaded first. The refusal
      // comes before the view is built.
      const level = levelOnItem(call, item);
      if (!allows(level, 'read')) refuse(403, 'notPermitted');
      call.answerLevel(level);
      return new CalendarView(services, call).item(item);
    });
    api.post<Sent>('/calendar-items', {}, (call) => {
      const sent = sentOf(call.body);
      // Either the number in `item_type` or the name in `type` is enough. If the two name
      // different kinds, the one that comes first in the list of kinds wins.
      const kind =
        allAppointmentKinds().find((one) => CalendarItemTypeEnum[one] === call.body.item_type || one === sent.type) ??
        refuse(400, 'Invalid type');
      const { db_id, code } = createItem(services, call, kind, sent);
      return { db_id, code };
    });
    api.post<Sent>('/calendar-item/:id', {}, (call) => {
      const { db_id, code } = changeItem(services, call, found(call), sentOf(call.body), scopeOf(call.body.scope));
      return { db_id, code };
    });
    api.delete('/calendar-item/:id', {}, (call) => {
      removeItem(services, call, found(call), scopeOf(call.query['scope']));
      return {};
    });
  },

  everyMinute: (services) => remind(services),

  demo: writeDemoCalendar,
};
