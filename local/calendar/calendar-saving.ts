/*
 * Saves, changes and deletes calendar items, alone or as part of a series. The entry points check
 * the rights first and then work in one transaction, so that the items, their histories and the
 * revision of the item the user acted on change together, and the news goes out from there too. A
 * scope other than `this` widens a change or deletion to other items of the series, and then the
 * series record is updated as well.
 */
import type { CalendarItemKind, RecurrenceScope } from '#calendar/calendar-enums';
import { levelOnCalendar, levelOnItem } from '#calendar/calendar-levels';
import { addDays, daysBetween } from '#core/dates/day';
import { clockAt, type ClockTime } from '#core/dates/instant';
import { differ } from '#core/utils/differ';
import { pick } from '#core/utils/pick';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { keepRevision } from '#local/timeline/revisions';
import { contentOf, emptyContent, opinionOf, recurringOf, type SentItem, timesOf } from './calendar-changes.ts';
import {
  calendarRecords,
  calendarSeries,
  type DeletedItem,
  type ItemContent,
  type StoredItem,
  type StoredSeries,
} from './calendar-records.ts';
import { requireToWrite } from './calendar-rights.ts';
import { requireGoogleAccount } from './google-account.ts';
import { remindersBehind } from './reminders.ts';
import { newItem, startSeries, timesOn } from './series.ts';
import { announce, knownOf } from './calendar-news.ts';
import { removeFromHistories, updateHistories } from './calendar-histories.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

export function createItem(services: Services, call: Caller, kind: CalendarItemKind, sent: SentItem): StoredItem {
  const { database, user } = call;
  // The owner of the calendar is known only once the sent fields are laid over the empty content,
  // so the rights check has to come after this line.
  const content = contentOf(services, call, sent, emptyContent(kind));
  requireToWrite(levelOnCalendar(call, content.user), 'read_write');
  requireGoogleAccount(services, call);
  const times = timesOf(sent);
  const recurring = recurringOf(sent);
  return services.db.transaction(() => {
    // When startSeries gives nothing, the save is refused. The sent done state and opinion count
    // only for a single item, not for a new series.
    const item = recurring
      ? (startSeries(services, database, recurring, content, times, user.uid) ?? refuse(400, 'The series has no items'))
      : calendarRecords(services).insert(
          database,
          newItem(content, times, user.uid, {
            done: sent.done === true,
            visit_liked: opinionOf(sent.visit_liked),
            told: [],
          }),
        );
    updateHistories(services, database, item);
    keepRevision(services, database, { kind: 'calendar', id: item.db_id, after: item, by: user.uid });
    // Of a series, the message names the next item, and says whether there are more.
    const coming = item.series
      ? calendarRecords(services)
          .page(database, {
            where: { series: item.series, end: { from: new Date().toISOString() } },
            order: ['start'],
            limit: 2,
          })
          .rows.map((one) => ({ ...one, told: [] }))
      : [item];
    announce(services, database, coming, { by: user.uid, invites: true });
    return item;
  });
}

export function changeItem(
  services: Services,
  call: Caller,
  before: StoredItem,
  sent: SentItem,
  scope: RecurrenceScope = 'this',
): StoredItem {
  const { database, user } = call;
  requireToWrite(levelOnItem(call, before), 'read_write');
  requireGoogleAccount(services, call);
  const { done = before.done, status = before.status, visit_liked } = sent;
  // Done, status and opinion belong to the one item that was edited. They stay apart from content
  // and times so that changeSeries can give them to that item alone.
  const own = {
    done: done === true,
    status: status === 'canceled' ? status : ('active' as const),
    visit_liked: opinionOf(visit_liked, before.visit_liked),
  };
  if (before.done && before.status !== own.status) refuse(409, 'visitIsDone');
  // Timeline cards send a shortened copy of the item. Only its state and opinion count.
  const whole = sent.calendar_id === undefined;
  // A shortened copy has a `calendar_id`. Content and times then come from the stored item, so the
  // copy's texts can't overwrite it and `isMoved` is false.
  const content = whole ? contentOf(services, call, sent, before) : before;
  const times = whole ? timesOf(sent, before) : before;
  // A canceled visit is planned again with a new date. A form that sends only the date doesn't know that it is canceled.
  const isMoved = times.initial_date !== before.initial_date;
  // Traced for a canceled item: a new date with status `active` passes, and so does an edit that
  // leaves both date and status alone. A new date without a status keeps `canceled` and is
  // refused, as are `active` with the old date and `done`.
  if (before.status === 'canceled' && (own.done || isMoved !== (own.status === 'active')))
    refuse(409, 'visitIsCanceled');
  if (content.user !== before.user) requireToWrite(levelOnCalendar(call, content.user), 'read_write');
  return services.db.transaction(() => {
    const series =
      before.series && scope !== 'this' ? calendarSeries(services).get(database, before.series) : undefined;
    const changed = series
      ? changeSeries(services, database, series, { ...before, ...content, ...times }, before, scope, own)
      : [change(services, database, before, { ...content, ...times, ...own })];
    const after = changed.find(({ db_id }) => db_id === before.db_id)!;
    updateHistories(services, database, after);
    keepRevision(services, database, { kind: 'calendar', id: after.db_id, before, after, by: user.uid });
    const again = sent.resend_notification === true;
    // Forms don't ask about changes of a done item, so tell contacts when it is open again.
    const isReopened = before.done && !own.done;
    announce(services, database, changed, { by: user.uid, invites: again || isReopened, again });
    return after;
  });
}

export function removeItem(services: Services, call: Caller, item: StoredItem, scope: RecurrenceScope = 'this'): void {
  const { database, user } = call;
  requireToWrite(levelOnItem(call, item), 'read_write_delete');
  const records = calendarRecords(services);
  services.db.transaction(() => {
    const removed = itemsInScope(services, database, item, scope);
    for (const { db_id } of removed) {
      records.remove(database, db_id);
      removeFromHistories(services, database, db_id);
    }
    announce(services, database, removed, { by: user.uid, invites: false, deleted: true });
    // Everyone knows now that it doesn't take place.
    let before: DeletedItem = { ...item, told: [] };
    if (item.series && scope !== 'this') {
      // Remembers whether the series was still running, so that a restore reopens only a series
      // that this deletion stopped. A series that had ended, or is gone, gives false.
      const went_on = calendarSeries(services).get(database, item.series)?.ended === false;
      const rest = removed.filter(({ db_id }) => db_id !== item.db_id).map((one) => ({ ...one, told: [] }));
      before = { ...before, went_on, rest };
      calendarSeries(services).update(database, item.series, { ended: true });
    }
    // Histories show the next open item of a series, so when this one goes, the earliest open item
    // left takes its place.
    const [next] = item.series
      ? records.page(database, { where: { series: item.series, open: true }, order: ['start'], limit: 1 }).rows
      : [];
    if (next) updateHistories(services, database, next);
    keepRevision(services, database, { kind: 'calendar', id: item.db_id, before, by: user.uid });
  });
}

/** The items that a change or deletion with this scope affects. */
function itemsInScope(services: Services, database: string, item: StoredItem, scope: RecurrenceScope): StoredItem[] {
  if (!item.series || scope === 'this') return [item];
  // The bound is inclusive: with `following` on the third of five items, the third to fifth are
  // returned. It goes by the present start, so items that were moved to an earlier time are left
  // out.
  return calendarRecords(services).all(
    database,
    { series: item.series, ...(scope === 'following' && { start: { from: item.initial_date } }) },
    ['start'],
  );
}

type Changes = Partial<StoredItem> & Pick<StoredItem, 'initial_date' | 'final_date'>;

/**
 * A new start, or a switch to or from whole days, works out the reminders anew, while a new end
 * alone keeps them. `told` is taken from the item as it was, so it holds what people knew before
 * this change.
 */
function change(services: Services, database: string, before: StoredItem, changes: Changes): StoredItem {
  const { initial_date, all_day } = { ...before, ...changes };
  const moved = initial_date !== before.initial_date || all_day !== before.all_day;
  return calendarRecords(services).update(database, before.db_id, {
    ...changes,
    reminded: moved ? remindersBehind({ initial_date, all_day }) : before.reminded,
    told: knownOf(services, database, before),
    updated_at: new Date().toISOString(),
  })!;
}

/** Moves and changes the items in the scope and returns them. Each keeps its own state and its visitors' opinions. */
function changeSeries(
  services: Services,
  database: string,
  series: StoredSeries,
  to: StoredItem,
  before: StoredItem,
  scope: RecurrenceScope,
  own: Partial<StoredItem>,
): StoredItem[] {
  const clock = (instant: string): ClockTime => clockAt(new Date(instant), series.zone);
  const [start, end] = [clock(to.initial_date), clock(to.final_date)];
  // Other items of the series may differ from this one, so change only the fields that this edit changes.
  const content = Object.fromEntries(
    Object.entries(contentOnly(to)).filter(([name, value]) => differ(value, before[name as keyof ItemContent])),
  ) as Partial<ItemContent>;
  const homes = content.properties;
  // Items that were moved on their own stay there, unless this edit moves the series.
  const moves = to.initial_date !== before.initial_date || to.final_date !== before.final_date;
  // `moved` adds up over edits: a series already moved by 2 days, whose item goes from the 10th to
  // the 13th, gets 5. `days` is 0 when an item ends on the day it starts.
  const changed = calendarSeries(services).update(database, series.db_id, {
    ...(moves && {
      moved: series.moved + daysBetween(clock(before.initial_date).day, start.day),
      start: start.time,
      end: end.time,
      days: daysBetween(start.day, end.day),
    }),
    content: {
      ...series.content,
      ...content,
      ...(homes && { properties: homes.map(({ id }) => ({ id, visit_liked: null })) }),
    },
  })!;
  return itemsInScope(services, database, before, scope).map((item) => {
    // Takes the old shift off the item's day, and lets timesOn work with the changed series, which
    // has the new one. With an old shift of 2 days, an item on the 12th passes the 10th. Taking
    // off `changed.moved` instead would lose the move.
    const { initial_date, final_date, timezone } = moves
      ? timesOn(changed, addDays(clock(item.initial_date).day, -series.moved))
      : item;
    const properties = homes?.map(
      ({ id }) => item.properties.find((one) => one.id === id) ?? { id, visit_liked: null },
    );
    return change(services, database, item, {
      ...content,
      ...(properties && { properties }),
      initial_date,
      final_date,
      timezone,
      ...(item.db_id === before.db_id && own),
    });
  });
}

/**
 * The keys of the empty content decide what counts as content. A changed field that emptyContent
 * doesn't name isn't passed on to the series this way.
 */
function contentOnly(item: StoredItem): ItemContent {
  const names = Object.keys(emptyContent(item.kind)) as (keyof ItemContent)[];
  return pick(item, names);
}
