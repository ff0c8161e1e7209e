/*
 * Runs the calendar through its HTTP routes against one test server and checks what reaches items,
 * series, histories, notifications, contact messages and revisions. The server and its data are
 * set up once and shared by the tests, so items made earlier stay unless a test deletes them, and
 * tests that change rules or the WhatsApp settings put them back at the end. `make` and `read` go
 * through the API, while some tests also use the records directly to check or prepare data.
 * Reminders are tested by passing a later time to `remind` rather than by waiting.
 */
import type { CalendarEvents, CalendarItem } from '#calendar/calendar-item';
import { addDays, addMonths } from '#core/dates/day';
import { today } from '#core/dates/instant';
import type { UserRules } from '#core/user/user-rules';
import type { DealDetails } from '#deals/deal';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import { saveIntegration } from '#local/integrations/entries';
import { propertyRecords } from '#local/properties/property-records';
import { historyOf, historyRecords } from '#local/timeline/history';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { NotificationListReply } from '#notifications/notification';
import type { Revisions } from '#timeline/revision';
import type { Timeline } from '#timeline/timeline-item';
import { vacationStays } from './calendar-lists.ts';
import { calendarRecords, calendarSeries } from './calendar-records.ts';
import { remind } from './reminders.ts';

const AGENCY = 'serra-azul';
const HOUR = 3_600_000;
/**
 * Fixed dates such as 1 March lie in next year, so they are still ahead on whatever day the tests
 * run.
 */
const next = new Date().getUTCFullYear() + 1;
let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
/** André's deal, which has a visit. */
let deal: StoredDeal;
beforeAll(async () => {
  server = await startTestServer();
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
  deal = dealRecords(server.services)
    .all(AGENCY)
    .find((one) => one.title === 'Casa para a família')!;
});
afterAll(() => server.close());

/**
 * Negative hours give a time in the past, and fractions work too: `later(-0.1)` is six minutes
 * ago.
 */
const later = (hours: number): string => new Date(Date.now() + hours * HOUR).toISOString();
/**
 * Saves an item that starts in 30 hours unless the test says otherwise, and returns its id. As the
 * checks below show, kind 1 is a call, 2 a task and 3 a visit. The status of the reply isn't
 * returned, so tests of refusals post for themselves.
 */
const make = async (item: Partial<CalendarItem> & object, kind = 2, client = ana): Promise<number> =>
  (
    await client.post<{ db_id: number }>('/calendar-items', {
      calendar_item: { title: 'x', initial_date: later(30), ...item },
      item_type: kind,
    })
  ).body.db_id;
const read = async (id: number | string): Promise<CalendarItem> =>
  (await ana.get<CalendarItem>(`/calendar-item/${id}`)).body;
const future = async (): Promise<Timeline['timeline_items']> =>
  (
    await ana.get<Timeline>(
      `/timeline?parent_id=${deal.contact_id}&parent_type=person&filter=visit&deal_id=${deal.db_id}`,
    )
  ).body.timeline_items;

it('keeps a visit as its form sends it, and tells everybody concerned', async () => {
  const [home] = propertyRecords(server.services).all(AGENCY, { status: 'available', active: true, building: false });
  const sent = {
    title: 'Visita',
    description: '<p>Levar <b>a planta</b></p>',
    initial_date: `${next}-03-01T13:00:00.000Z`,
    final_date: `${next}-03-01T14:00:00.000Z`,
    timezone: -3,
    parent: { db_id: String(deal.contact_id), type: 'person', name: 'André' },
    links_timeline: [
      { link_id: String(deal.db_id), title: 'deal', type: 'Deal' as const },
      { link_id: '', title: 'lease', type: 'Lease' as const },
    ],
    properties: [{ db_id: String(home!.db_id), code: home!.code, address: home!.address }],
    guests: [{ action: 'CREATE' as const, contact_id: '1', name: 'Helena', type: 'Person' }],
    notification_by: ['whatsapp'],
    location: {},
    recurring: {},
    user: { uid: 'bruno-nakamura', fullname: '' },
    done: false,
  };
  // Saved by one user for the calendar of another, which is why the other user is notified below.
  const id = await make(sent, 3);
  const item = await read(id);
  expect(item).toMatchObject({
    type: 'visit',
    title: 'Visita',
    parent: { name: 'André Kawasaki' },
    user: { fullname: 'Bruno Nakamura' },
    done: false,
  });
  // The link with an empty id is dropped, and the title comes from the deal, not from the `deal`
  // that was sent.
  expect(item.links).toEqual([{ type: 'Deal', link_id: String(deal.db_id), title: deal.title }]);

  // The timeline strips the tags from the description. The cancellation below sends this shortened
  // entry back.
  const planned = (await future()).future.find((entry) => entry.details['calendar_id'] === String(id))!;
  expect(planned.details).toMatchObject({
    description: 'Levar a planta',
    date_status: 'scheduled',
    properties: [{ code: home!.code }],
  });
  expect(historyOf(server.services, AGENCY, 'property', home!.db_id)[0]).toMatchObject({
    type: 'property_visit',
    links: { title: 'André Kawasaki' },
    future: true,
  });
  expect(
    (await ana.get<DealDetails>(`/deal/${deal.db_id}`)).body.deal.visits.some(
      (visit) => visit.calendar_item_db_id === String(id),
    ),
  ).toBe(true);
  expect((await ana.delete<{ message: string }>(`/property/${home!.db_id}`)).body.message).toBe(
    'property_has_visits_error',
  );
  // 13:00 UTC is 10:00 at the offset of -3 hours.
  const [told] = (await bruno.get<NotificationListReply>('/notifications')).body.notifications;
  expect(told).toMatchObject({ type: 'visit', hour: '10:00', link: { db_id: id, calendar_type: 'visit' } });

  // Timeline cards send their shortened copy with the new state.
  await ana.post(`/calendar-item/${id}`, { calendar_item: { ...planned.details, status: 'canceled' }, item_type: 3 });
  // The tags are still there: the card's entry has a `calendar_id`, so changeItem took only the
  // state from it.
  expect(await read(id)).toMatchObject({ description: sent.description, status: 'canceled' });
  expect((await ana.post(`/calendar-item/${id}`, { calendar_item: { done: true } })).status).toBe(409);
  const { history } = await future();
  expect(history.find((entry) => entry.details['calendar_id'] === String(id))!.details).toMatchObject({
    status: 'canceled',
    date_status: 'canceled',
  });
  expect(
    (await ana.get<DealDetails>(`/deal/${deal.db_id}`)).body.deal.visits.some(
      (visit) => visit.calendar_item_db_id === String(id),
    ),
  ).toBe(false);
});

it('changes only the fields that a request has', async () => {
  const id = await make({ title: 'Conferir', final_date: later(31), notification_by: ['email'] });
  const before = await read(id);
  await ana.post(`/calendar-item/${id}`, { calendar_item: { done: true }, item_type: 2 });
  expect(await read(id)).toEqual({ ...before, done: true });
  await ana.post(`/calendar-item/${id}`, { calendar_item: { initial_date: `${next}-03-01T13:00:00.000Z` } });
  // Only the start was sent, so the end has to move along and keep the length of one hour. The
  // first two times came from separate clock readings, hence the tolerance of 50 milliseconds.
  expect(Date.parse((await read(id)).final_date) - Date.parse(`${next}-03-01T13:00:00.000Z`)).toBeCloseTo(HOUR, -2);
});

// Each row changes one field of an otherwise valid item that starts in 30 hours, so an end in 2
// hours lies before the start. Malformed input gives 400, and a contact or user that can't be
// found in this agency gives 404.
it.each<[string, object, number]>([
  ['an item without a time', { initial_date: '' }, 400],
  ['an end before the start', { final_date: later(2) }, 400],
  ['a guest without a type', { guests: [{ contact_id: '1', name: 'Helena' }] }, 400],
  ['a contact that is gone', { parent: { db_id: '99999', type: 'person' } }, 404],
  ['a user of another agency', { user: { uid: 'diego-vale', fullname: '' } }, 404],
])('refuses %s', async (_, item, status) => {
  expect(
    (
      await ana.post('/calendar-items', {
        calendar_item: { title: 'x', initial_date: later(30), ...item },
        item_type: 2,
      })
    ).status,
  ).toBe(status);
});

// The second user may read the item, but changing it, deleting it and planning in its owner's
// calendar each give 400.
it("limits other users' calendars by the rules, without the status that means a lost Google account", async () => {
  const id = await make({ title: 'Minha' });
  expect((await bruno.get(`/calendar-item/${id}`)).status).toBe(200);
  expect(await bruno.post(`/calendar-item/${id}`, { calendar_item: { done: true } })).toMatchObject({
    status: 400,
    body: { message: 'User has no permission' },
  });
  expect((await bruno.delete(`/calendar-item/${id}`)).status).toBe(400);
  expect(
    (
      await bruno.post('/calendar-items', {
        calendar_item: { initial_date: later(1), user: { uid: 'ana-martins' } },
        item_type: 1,
      })
    ).status,
  ).toBe(400);
});

it('puts nothing into the history of a deal or contact that the user may not see', async () => {
  const { documents, db } = server.services;
  const place = ['rules', `${AGENCY}:bruno-nakamura`] as const;
  const rules = documents.get<UserRules>(...place)!;
  const links_timeline = [{ type: 'Deal', link_id: String(deal.db_id), title: deal.title }];
  const guests = [{ contact_id: String(deal.contact_id), name: 'x', type: 'Person' }];
  // Made before the rules are narrowed, by a user who may link the deal and the contact.
  const id = await make({ user: { uid: 'bruno-nakamura', fullname: '' }, links_timeline, guests } as never);
  const plan = (item: object) =>
    bruno.post('/calendar-items', { calendar_item: { initial_date: later(1), ...item }, item_type: 1 });
  // If the contact were this user's own, the narrowed rules would still show it and the refusal of
  // the guest would prove nothing.
  expect(contactRecords({ db }).get(AGENCY, deal.contact_id!)!.manager).not.toBe('bruno-nakamura');
  documents.set(...place, { ...rules, deal: { own: 'read_write' }, contact: { own: 'read_write' }, lease: {} });
  const lease = { links_timeline: [{ type: 'Lease', link_id: '1', title: '' }] };
  // The last plan names no record and succeeds, so the refusals come from the links and the guest,
  // not from the right to plan.
  const plans = [await plan({ links_timeline }), await plan(lease), await plan({ guests }), await plan({})];
  expect(plans.map(({ status }) => status)).toEqual([403, 403, 403, 200]);
  // The link stays, though Bruno may not see its title.
  const { links } = (await bruno.get<CalendarItem>(`/calendar-item/${id}`)).body;
  expect(links).toEqual([{ ...links_timeline[0], title: '...' }]);
  // Sends the item back as the user sees it, with the hidden title and a contact out of sight.
  // Records that were already linked must not block the save.
  const kept = { title: 'y', links_timeline: links, guests };
  expect((await bruno.post(`/calendar-item/${id}`, { calendar_item: kept, item_type: 2 })).status).toBe(200);
  // The placeholder must not replace the stored title.
  expect(calendarRecords({ db }).get(AGENCY, id)!.links).toEqual(links_timeline);
  documents.set(...place, rules);
});

it('keeps a visitor only until the visit is over, even if nobody marked it as done', async () => {
  const { db_id } = (await ana.post<{ db_id: number }>('/persons', { person: { firstname: 'Lia' } })).body;
  const parent = { db_id: String(db_id), type: 'person', name: 'Lia' };
  const [soon, before] = [later(60), new Date(Date.now() - 3_600_000).toISOString()];
  const id = await make({ title: 'Visita', initial_date: soon, final_date: soon, parent }, 3);
  const remove = async (): Promise<number> => (await ana.delete(`/person/${db_id}`)).status;
  expect(await remove()).toBe(400);
  // Moves the visit into the past without marking it as done, which is enough to free the contact.
  await ana.post(`/calendar-item/${id}`, { calendar_item: { initial_date: before, final_date: before } });
  expect(await remove()).toBe(200);
  // The contact is gone now, and the last test expects each item's contact to exist.
  await ana.delete(`/calendar-item/${id}`);
});

it('changes or deletes a series within the requested scope', async () => {
  const day = addMonths(new Date().toISOString().slice(0, 10), 3);
  const first = await make({
    title: 'Plantão',
    initial_date: `${day}T12:00:00.000Z`,
    final_date: `${day}T13:00:00.000Z`,
    timezone: -3,
    recurring: { freq: 'daily', until: '', count: 5, by_day: [] },
  });
  const { series } = calendarRecords(server.services).get(AGENCY, first)!;
  // One short line for each item: the day and hour in UTC, the title, and an `x` if it is done.
  const items = (): string[] =>
    calendarRecords(server.services)
      .all(AGENCY, { series }, ['start'])
      .map(({ initial_date, title, done }) => `${initial_date.slice(0, 13)} ${title}${done ? ' x' : ''}`);
  const on = (days: number, rest: string): string => `${addDays(day, days)}T${rest}`;
  // Looks up the id by its place anew at each call, so places shift after a deletion.
  const key = (place: number): number =>
    calendarRecords(server.services).all(AGENCY, { series }, ['start'])[place]!.db_id;
  expect(items()).toEqual([0, 1, 2, 3, 4].map((days) => on(days, '12 Plantão')));
  expect((await read(first)).recurring_details).toMatchObject({ freq: 'daily' });

  // Even with scope `all`, the done state applies to the edited item alone.
  await ana.post(`/calendar-item/${key(0)}`, { calendar_item: { done: true }, scope: 'all' });
  // Days 2 to 4 move from 12:00 to 18:00 and get the new title, while days 0 and 1 stay.
  await ana.post(`/calendar-item/${key(2)}`, {
    calendar_item: { title: 'Tarde', initial_date: on(2, '18:00:00.000Z'), final_date: on(2, '19:00:00.000Z') },
    scope: 'following',
  });
  expect(items()).toEqual([
    on(0, '12 Plantão x'),
    on(1, '12 Plantão'),
    ...[2, 3, 4].map((days) => on(days, '18 Tarde')),
  ]);
  await ana.delete(`/calendar-item/${key(1)}`);
  // Without day 1 the places are days 0, 2, 3 and 4, so place 2 is now day 3. Deleting from there
  // on leaves days 0 and 2.
  await ana.delete(`/calendar-item/${key(2)}?scope=following`);
  expect(items()).toEqual([on(0, '12 Plantão x'), on(2, '18 Tarde')]);
});

it('changes only the edited fields of a series, and keeps what a single item has of its own', async () => {
  const first = await make({ title: 'Ronda', recurring: { freq: 'weekly', until: '', count: 3, by_day: [] } });
  // The items of a series get ids in a row, so `first + 1` is the second one. It gets a
  // description of its own.
  await ana.post(`/calendar-item/${first + 1}`, { calendar_item: { description: 'Levar as chaves' } });
  await ana.post(`/calendar-item/${first}`, { calendar_item: { title: 'Vistoria' }, scope: 'all' });
  expect(await read(first + 1)).toMatchObject({ title: 'Vistoria', description: 'Levar as chaves' });
});

it('shows only the next open item of a series in histories', async () => {
  const parent = { db_id: String(deal.contact_id), type: 'person' };
  // Without `until` or `count` the series has no set end, yet just its first item may stand in the
  // contact's history.
  const first = await make({ parent, recurring: { freq: 'weekly', until: '', by_day: [] } }, 1);
  const planned = (): string[] =>
    historyRecords(server.services)
      .all(AGENCY, { future: true, type: 'call', of: { has: `person:${deal.contact_id}` } })
      .map((entry) => String(entry.details['calendar_id']));
  expect(planned()).toEqual([String(first)]);
  await ana.post(`/calendar-item/${first}`, { calendar_item: { done: true } });
  expect(planned()).toEqual([String(first + 1)]);
  await ana.delete(`/calendar-item/${first + 1}?scope=all`);
  expect(planned()).toEqual([]);
});

it('reads a month with the days around it, and the agenda both ways to its ends', async () => {
  const at = (day: string): Promise<number> => make({ title: day, initial_date: `${day}T15:00:00.000Z` }, 1, bruno);
  const days = ['2061-04-20', '2061-04-28', '2061-05-31', '2061-06-05', '2061-06-20'];
  for (const day of days) await at(day);
  const ask = async (query: string): Promise<CalendarEvents> =>
    (await bruno.get<CalendarEvents>(`/calendar-items?${query}`)).body;
  const month = await ask('holiday_year=2061&year=2061&month=5&user_id=bruno-nakamura&calendar_type=normal');
  // The view for May runs over its edges: 28 April and 5 June belong to it, 20 April and 20 June
  // don't.
  expect(month.calendar_items.map((item) => item.title)).toEqual(days.slice(1, 4));
  expect(month.holidays.every((holiday) => holiday.initial_date.startsWith('2061'))).toBe(true);

  const agenda = 'schedule=true&holiday_year=2061&year=2061&month=5&day=1&user_id=bruno-nakamura';
  const start = await ask(`${agenda}&cursor_fw=&cursor_rw=`);
  expect(start.calendar_items.map((item) => item.title)).toEqual(days.slice(2));
  // Starts on 30 April at 20:00 and ends on 1 May at 22:00, counted at -3 hours. It is still going
  // on when 1 May begins, so the agenda has to open with it.
  const trip = { initial_date: '2061-04-30T23:00:00.000Z', final_date: '2061-05-02T01:00:00.000Z' };
  const away = await make({ title: 'Feira', ...trip }, 2, bruno);
  expect((await ask(`${agenda}&cursor_fw=&cursor_rw=`)).calendar_items[0]!.title).toBe('Feira');
  // Removed again, so that it doesn't turn up in the pages and the count below.
  await bruno.delete(`/calendar-item/${away}`);
  expect((await ask(`${agenda}&cursor_fw=${start.cursor_fw}&cursor_rw=`)).calendar_items).toEqual([]);
  const seen: string[] = [];
  // Goes back page by page until there is no cursor or a page is empty, which is the end of the
  // past.
  for (let page = start; page.cursor_rw;) {
    page = await ask(`${agenda}&cursor_fw=&cursor_rw=${page.cursor_rw}`);
    if (!page.calendar_items.length) break;
    seen.push(...page.calendar_items.map((item) => item.initial_date));
  }
  expect(seen.slice(0, 2)).toEqual(['2061-04-28T15:00:00.000Z', '2061-04-20T15:00:00.000Z']);
  expect(seen).toEqual(seen.toSorted().toReversed());
  // Counts the user's items up to the last moment of 30 April at -3 hours. An item lost or
  // repeated between two pages would make the lengths differ.
  expect(seen).toHaveLength(
    calendarRecords(server.services).count(AGENCY, {
      user: 'bruno-nakamura',
      start: { to: '2061-05-01T02:59:59.999Z' },
    }),
  );
});

it('shows the stays of guests in the vacation calendar, of one status when it is named', async () => {
  // Stands in for the source of the stays and echoes its arguments, so the reply shows which range
  // and status were asked for. The title `any` means that no status was passed.
  vacationStays.set(server.services, (_, initial_date, final_date, status = 'any') => [
    { title: status, initial_date, final_date, all_day: false, code: '12', status: 'active' },
  ]);
  const ask = async (lease_status: string): Promise<unknown> =>
    (
      await ana.get<CalendarEvents>(
        `/calendar-items?year=2061&month=5&calendar_type=vacation&lease_status=${lease_status}`,
      )
    ).body.calendar_items[0];
  expect(await ask('all_status')).toEqual({
    title: 'any',
    initial_date: '2061-04-24T03:00:00.000Z',
    final_date: '2061-06-08T03:00:00.000Z',
    all_day: false,
    code: '12',
    status: 'active',
  });
  expect(await ask('active')).toMatchObject({ title: 'active' });
});

it('reminds the day before, the hour before and in time, each once', async () => {
  const leticia = server.as('leticia');
  const id = await make({ title: 'Lembrar', initial_date: later(48) }, 1, leticia);
  const told = async (hours: number): Promise<string[]> => {
    // The same moment is run twice, so a reminder given twice would show up in the list.
    remind(server.services, Date.now() + hours * HOUR);
    remind(server.services, Date.now() + hours * HOUR);
    const { notifications } = (await leticia.get<NotificationListReply>('/notifications')).body;
    return notifications.filter((one) => one.link?.db_id === id).map((one) => one.type);
  };
  // The item starts 48 hours from now. At 20 hours it is 28 hours away and nothing is due; at 25
  // it is 23 hours away, at 47.5 half an hour, and at 48.1 it has begun. The newest notification
  // comes first.
  expect(await told(20)).toEqual([]);
  expect(await told(25)).toEqual(['reminder_tomorrow']);
  expect(await told(47.5)).toEqual(['reminder_shortly', 'reminder_tomorrow']);
  expect((await told(48.1))[0]).toBe('call');
  // Four hours after the start it is too late, and none of the reminders is made up for.
  const missed = await make({ title: 'Tarde demais', initial_date: later(48) }, 1, leticia);
  remind(server.services, Date.now() + 52 * HOUR);
  expect(
    (await leticia.get<NotificationListReply>('/notifications')).body.notifications.some(
      (one) => one.link?.db_id === missed,
    ),
  ).toBe(false);
});

it('reminds of a visit without the street that the rules keep back', async () => {
  const { documents } = server.services;
  const place = `${AGENCY}:bruno-nakamura`;
  const rules = documents.get<UserRules>('rules', place)!;
  // Takes a property that has a street and whose links don't name the user, which keeps the user's
  // own properties out of the check.
  const home = propertyRecords(server.services)
    .all(AGENCY)
    .find(({ address, links }) => address && !JSON.stringify(links).includes('bruno-nakamura'))!;
  // Each call makes a new visit, since a visit is reminded of once. It starts in 20 hours and
  // `remind` runs at 19.5, so the hour-before reminder is due.
  const told = async (hide_property_address: boolean): Promise<string | undefined> => {
    documents.set('rules', place, { ...rules, property: { ...rules.property, hide_property_address } });
    const properties = [{ db_id: String(home.db_id), code: home.code, address: '' }];
    const id = await make({ initial_date: later(20), properties }, 3, bruno);
    remind(server.services, Date.now() + 19.5 * HOUR);
    const { notifications } = (await bruno.get<NotificationListReply>('/notifications')).body;
    return notifications.find((one) => one.link?.db_id === id)?.description;
  };
  expect(await told(false)).toContain(home.address);
  expect(await told(true)).toBe(`${home.property_type} ${home.code} · ${home.neighborhood}`);
  documents.set('rules', place, rules);
});

it('tells a contact and the guests the hour at the place, and when the visit is called off', async () => {
  const parent = { db_id: String(deal.contact_id), type: 'person' };
  const times = { initial_date: `${next}-03-02T20:00:00.000Z`, final_date: `${next}-03-02T21:00:00.000Z` };
  const guests = [{ action: 'CREATE' as const, contact_id: '1', name: 'Helena', type: 'Person' }];
  const messages = (id: number): string[] =>
    historyOf(server.services, AGENCY, 'person', id)
      .filter((entry) => entry.type === 'whatsapp_message')
      .map((entry) => String(entry.details['message']));
  // The author's device is in London.
  const visit = { ...times, timezone: 0, parent, guests, notification_by: ['whatsapp'] };
  // 20:00 UTC is 17:00 where the visit takes place. The item is sent with offset 0, so 17:00 in
  // the message shows that the device's offset isn't used.
  const id = await make(visit, 3);
  for (const contact of [deal.contact_id!, 1]) expect(messages(contact)[0]).toContain('02/03, às 17:00');
  await ana.delete(`/calendar-item/${id}`);
  for (const contact of [deal.contact_id!, 1]) expect(messages(contact)[0]).toContain('às 17:00 foi cancelada');
  const manaus = propertyRecords(server.services).all(AGENCY, { active: true })[0]!;
  // Puts the property into a state that is one hour further behind, so the same visit is told as
  // 16:00.
  propertyRecords(server.services).update(AGENCY, manaus.db_id, { state: 'AM' });
  await make({ ...visit, properties: [{ db_id: String(manaus.db_id), code: manaus.code, address: '' }] }, 3);
  expect(messages(1)[0]).toContain('às 16:00');
  // The agency lets only Ana's visits be told by WhatsApp.
  saveIntegration(server.services, AGENCY, 'whatsapp', { users_allowed_send_notification_visit: ['ana-martins'] });
  const before = messages(1).length;
  // Two visits are made, one for the allowed user and one for another, and just one message may go
  // out.
  for (const uid of ['ana-martins', 'bruno-nakamura']) await make({ ...visit, user: { uid, fullname: '' } }, 3);
  expect(messages(1)).toHaveLength(before + 1);
  saveIntegration(server.services, AGENCY, 'whatsapp', { users_allowed_send_notification_visit: ['all'] });
});

it('tells the responsible user once that an appointment has moved or was called off', async () => {
  const times = (hour: number): object => ({
    initial_date: `${next}-03-02T${hour}:00:00.000Z`,
    final_date: `${next}-03-02T${hour + 1}:00:00.000Z`,
  });
  const id = await make({ ...times(13), title: 'Vistoria', user: { uid: 'sofia-camargo' } as never }, 1);
  // After a change the title is the kind of news and the item's own name stands in the
  // description, so both are searched.
  const told = async (): Promise<string[]> =>
    (await server.as('sofia').get<NotificationListReply>('/notifications')).body.notifications
      .filter(({ title, description = '' }) => `${title} ${description}`.includes('Vistoria'))
      .map(({ title, hour = '' }) => `${title} ${hour}`.trim());
  expect(await told()).toEqual(['Vistoria 10:00']);
  await ana.post(`/calendar-item/${id}`, { calendar_item: times(18), item_type: 1 });
  expect(await told()).toEqual(['appointment_moved']);
  await ana.delete(`/calendar-item/${id}`);
  expect(await told()).toEqual(['appointment_called_off']);
});

it('takes back the reminders of a whole series that has moved or was deleted', async () => {
  const times = (hours: number): object => ({ initial_date: later(hours), final_date: later(hours + 1) });
  const recurring = { freq: 'daily' as const, until: '', count: 3, by_day: [] };
  const id = await make({ ...times(26), title: 'Plantão', recurring, user: { uid: 'sofia-camargo' } as never }, 1);
  const reminders = async (): Promise<number> =>
    (await server.as('sofia').get<NotificationListReply>('/notifications')).body.notifications.filter(
      ({ type, title }) => type.startsWith('reminder') && title === 'Plantão',
    ).length;
  // At that time the second item is less than a day away.
  remind(server.services, Date.now() + 26.5 * HOUR);
  // At 26.5 hours the second item is 23.5 hours away, so its day-before reminder is the one
  // counted. The notice that the first has begun isn't of a `reminder` type.
  expect(await reminders()).toBe(1);
  // The whole series now starts two hours later, so the reminder names a wrong time and has to go.
  await ana.post(`/calendar-item/${id}`, { calendar_item: times(28), item_type: 1, scope: 'all' });
  expect(await reminders()).toBe(0);
  // The second item is again 23.5 hours away, now by its new start, so the reminder may be given
  // anew.
  remind(server.services, Date.now() + 28.5 * HOUR);
  expect(await reminders()).toBe(1);
  await ana.delete(`/calendar-item/${id}?scope=all`);
  expect(await reminders()).toBe(0);
});

it('tells a contact when a series is deleted from an item that is done', async () => {
  const parent = { db_id: String(deal.contact_id), type: 'person' };
  const times = { initial_date: `${next}-06-01T13:00:00.000Z`, final_date: `${next}-06-01T14:00:00.000Z` };
  const recurring = { freq: 'daily' as const, until: '' as const, count: 3, by_day: [] };
  const id = await make({ ...times, timezone: -3, parent, recurring, notification_by: ['whatsapp'] }, 3);
  await ana.post(`/calendar-item/${id}`, { calendar_item: { done: true }, item_type: 3 });
  await ana.delete(`/calendar-item/${id}?scope=all`);
  const [latest] = historyOf(server.services, AGENCY, 'person', deal.contact_id!).filter(
    (entry) => entry.type === 'whatsapp_message',
  );
  // The first item, on 1 June, is done, so the message names 2 June, the first that is really
  // called off.
  expect(latest!.details['message']).toContain('02/06, às 10:00 foi cancelada');
});

it('reminds nobody again of an item that comes back', async () => {
  const leticia = server.as('leticia');
  const id = await make({ title: 'De volta', initial_date: later(48) }, 1, leticia);
  remind(server.services, Date.now() + 25 * HOUR);
  // Only the last reminder is still to come.
  calendarRecords(server.services).update(AGENCY, id, { initial_date: later(0.5), final_date: later(1) });
  // The direct update passes by changeItem, so the reminders aren't worked out anew before the
  // deletion.
  await leticia.delete(`/calendar-item/${id}`);
  const [deleted] = (
    await ana.get<Revisions>('/revision/calendar?start_at=2020-1-1&end_at=2099-12-31&order_date=DESC&action=deleted')
  ).body.revisions;
  await ana.post(`/revision/calendar/${deleted!.revision_key}`);
  const told = async (): Promise<number> =>
    (await leticia.get<NotificationListReply>('/notifications')).body.notifications.filter(
      (one) => one.link?.db_id === id,
    ).length;
  const before = await told();
  // The start is about half an hour away. If the restore didn't set `reminded` from the present
  // time, the hour-before reminder would be given here.
  remind(server.services);
  expect(await told()).toBe(before);
});

it('brings a deleted series back whole, and lets it go on', async () => {
  const id = await make({ title: 'Ronda', recurring: { freq: 'weekly', until: '', by_day: [] } });
  // The ids and the series are part of each line, so the comparison below fails if the items come
  // back as new ones.
  const items = (): string[] =>
    calendarRecords(server.services)
      .all(AGENCY, {}, ['series', 'start'])
      .filter(({ title }) => title === 'Ronda')
      .map(({ db_id, initial_date, series }) => `${db_id} ${initial_date} ${series}`);
  const all = items();
  await ana.delete(`/calendar-item/${id}?scope=all`);
  expect([all.length > 50, items()]).toEqual([true, []]);
  const { revisions } = (
    await ana.get<Revisions>('/revision/calendar?start_at=2020-1-1&end_at=2099-12-31&order_date=DESC&action=deleted')
  ).body;
  // The second restore finds the items there already and must not add copies.
  for (let twice = 0; twice < 2; twice++) await ana.post(`/revision/calendar/${revisions[0]!.revision_key}`);
  expect(items()).toEqual(all);
  const { series } = calendarRecords(server.services).get(AGENCY, id)!;
  expect(calendarSeries(server.services).get(AGENCY, series!)).toMatchObject({ ended: false, told: id });
});

it('calls nothing overdue that is still going on', async () => {
  const parent = { db_id: String(deal.contact_id), type: 'person' };
  // One item began six minutes ago and runs for half an hour more, the other ended six minutes
  // ago.
  for (const [title, from, to] of [
    ['Em curso', -0.1, 0.5],
    ['Passou', -1, -0.1],
  ] as const)
    await make({ title, parent, initial_date: later(from), final_date: later(to) });
  const { body } = await ana.get<Timeline>(`/timeline?parent_id=${deal.contact_id}&parent_type=person&filter=task`);
  const stateOf = (title: string): unknown =>
    body.timeline_items.future.find(({ details }) => details['title'] === title)?.details['date_status'];
  expect([stateOf('Em curso') === 'overdue', stateOf('Passou')]).toEqual([false, 'overdue']);
});

it('lets whole days be the same days everywhere, and overdue only when they are over', async () => {
  const day = today('America/Sao_Paulo');
  const parent = { db_id: String(deal.contact_id), type: 'person' };
  // Midnight to 23:59 at -3 hours is 03:00 UTC to 02:59 UTC on the next day. In UTC such an item
  // touches two days, yet `days` has to name just one.
  const whole = (first: string): object => ({
    ...{ title: `Dia ${first}`, all_day: true, timezone: -3, parent },
    initial_date: `${first}T03:00:00.000Z`,
    final_date: `${addDays(first, 1)}T02:59:00.000Z`,
  });
  for (const first of [addDays(day, -1), day, addDays(day, 1)]) await make(whole(first));
  const { body } = await ana.get<Timeline>(`/timeline?parent_id=${deal.contact_id}&parent_type=person&filter=task`);
  const planned = body.timeline_items.future.filter((entry) => String(entry.details['title']).startsWith('Dia '));
  expect(planned.map(({ details }) => [details['days'], details['date_status']])).toEqual([
    [[addDays(day, -1), addDays(day, -1)], 'overdue'],
    [[day, day], 'today'],
    [[addDays(day, 1), addDays(day, 1)], 'scheduled'],
  ]);
});

it('refuses one save after Google has ended the access', async () => {
  const month = async (): Promise<string | undefined> =>
    (await ana.get<CalendarEvents>(`/calendar-items?year=${next}&month=1`)).body.google_authorize_url;
  // The month's reply has an authorize address while no account is linked. Its path, without the
  // version prefix, is the page on the test server that sets the link.
  const page = new URL((await month())!).pathname.replace('/v1', '');
  await ana.post(page, { linked: true });
  expect(await month()).toBeUndefined();
  await ana.post(page, { linked: false });
  const save = async (): Promise<number> =>
    (await ana.post('/calendar-items', { calendar_item: { initial_date: later(30) }, item_type: 2 })).status;
  // The first save gives 403 so that the client learns of the lost access, and the second goes
  // through.
  expect([await save(), await save()]).toEqual([403, 200]);
});

it('links demo items only to records that exist', () => {
  const { services } = server;
  const items = calendarRecords(services).all(AGENCY);
  // Without enough items the loop would check next to nothing. Those left by earlier tests are
  // checked too.
  expect(items.length).toBeGreaterThan(400);
  for (const { contact_id, properties, links, user } of items) {
    if (contact_id) expect(contactRecords(services).get(AGENCY, contact_id)).toBeDefined();
    for (const { id } of properties) expect(propertyRecords(services).get(AGENCY, id)).toBeDefined();
    for (const { link_id } of links) expect(dealRecords(services).get(AGENCY, link_id)).toBeDefined();
    expect(services.documents.get('usersProfile', user)).toBeDefined();
  }
  expect(historyRecords(services).all(AGENCY, { future: true, activity: '' })).toEqual([]);
});
