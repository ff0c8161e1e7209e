/*
 * Plans appointments through the HTTP interface of a test server, changes, deletes or restores
 * them, and checks which contacts and users get which kind of message. The news is measured by
 * difference: newsOf notes the newest message key of each reader, runs one act, and turns the
 * newer messages into short strings such as "guest: left". Acts are therefore passed as functions,
 * and whatever is set up outside newsOf doesn't count. The tests share one server, its contacts
 * and its homes, while the clock is set anew in each test.
 */
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import type { CalendarItem } from '#calendar/calendar-item';
import { contactRecords } from '#local/contacts/contact-records';
import { propertyRecords } from '#local/properties/property-records';
import { historyOf } from '#local/timeline/history';
import { revisionRecords } from '#local/timeline/revisions';
import { type Answer, startTestServer } from '#local/test-client';
import type { NotificationListReply } from '#notifications/notification';

const AGENCY = 'serra-azul';
/**
 * Started while the module loads, not in a hook, because the homes and contacts below are read
 * from its services and the it.each tables use them as soon as they are built.
 */
const server = await startTestServer();
const { services } = server;
afterAll(() => server.close());
afterEach(() => void vi.useRealTimers());

/**
 * Next year, so that March lies ahead of the real date whenever the tests run.
 */
const year = new Date().getUTCFullYear() + 1;
/**
 * Days count from March 1, and zero or less reaches back into February: at(0) is its last day,
 * at(-3) three days before that. The default of 13:00 UTC is 10:00 in the items' time zone of -3.
 */
const at = (day: number, hour = 13): string => new Date(Date.UTC(year, 2, day, hour)).toISOString();
/**
 * Only Date is faked. Timers stay real, so that requests which wait for them still finish.
 */
const setClock = (instant: string): void => void vi.useFakeTimers({ toFake: ['Date'], now: Date.parse(instant) });
// Tokens expire while the clock runs, so sign in for each request.
const post = <T = object>(path: string, body: object): Promise<Answer<T>> => server.as('ana').post<T>(path, body);

/**
 * The tests divide these homes by index: 0 is the usual one, 1 the replacement, and 2, 3 and 4
 * belong to the tests that rewrite addresses. A new test that changes an address would disturb
 * others if it used 0 or 1.
 */
const homes = propertyRecords(services).all(AGENCY, { status: 'available', active: true, building: false }).slice(0, 5);
const contacts = contactRecords(services)
  .all(AGENCY, { type: 'person' })
  .filter(({ values }) => (values['phone'] as object[] | undefined)?.length)
  .slice(0, 3);
/**
 * These contacts were filtered for a phone, because channelsTo drops WhatsApp for anyone without a
 * number and they would then get no message.
 */
const [customer, guest, other] = contacts.map(({ db_id }) => db_id) as [number, number, number];

/**
 * A number is the key of a contact, a string the uid of a user, and lettersTo chooses its source
 * by that. The order here is also the order of the strings that newsOf returns, so expected lists
 * must follow it.
 */
const READERS = { customer, guest, other, sofia: 'sofia-camargo', bruno: 'bruno-nakamura' };
/**
 * The first match wins. "convite" has to come before "foi cancelado", since a withdrawn invitation
 * contains both. Users get the type appointment_moved for a new place too, so "place" only occurs
 * with contacts.
 */
const NEWS: [RegExp, string][] = [
  [/está marcad[ao] para|^(visit|task|call|whatsapp)$/, 'planned'],
  [/mudou para .*Local:|appointment_moved/, 'moved'],
  [/O local .* mudou\. Loca(l|is):/, 'place'],
  [/convite|appointment_passed_on/, 'left'],
  [/foi cancelad[ao]|called_off/, 'called off'],
];

/**
 * Contacts are read from their WhatsApp history, so e-mails don't show up here. Users are read
 * from their notifications, where the title stands in for the type "system".
 */
async function lettersTo(reader: number | string): Promise<[key: number, text: string][]> {
  if (typeof reader === 'number')
    return historyOf(services, AGENCY, 'person', reader)
      .filter(({ type }) => type === 'whatsapp_message')
      .map(({ db_id, details }) => [db_id, String(details['message'])]);
  // The sign-in name is the part of the uid before the first hyphen: "sofia-camargo" signs in as
  // "sofia".
  const client = server.as(reader.split('-')[0]!);
  return (await client.get<NotificationListReply>('/notifications')).body.notifications.map(
    ({ db_id, type, title }) => [Number(db_id), type === 'system' ? title : type],
  );
}

/** What each reader gets while `act` runs, such as "sofia: moved". */
async function newsOf(act: () => Promise<unknown>): Promise<string[]> {
  // The highest key that each reader has so far, or 0 without messages. Keys are compared instead
  // of counts, so the result holds even if the act removes earlier messages.
  const last = new Map<string, number>();
  for (const [name, reader] of Object.entries(READERS))
    last.set(name, Math.max(0, ...(await lettersTo(reader)).map(([key]) => key)));
  await act();
  const news: string[] = [];
  // Two messages to one reader give two strings, which is how the tests notice that somebody is
  // told twice. A text that no pattern matches is returned whole and so appears in the failed
  // comparison.
  for (const [name, reader] of Object.entries(READERS))
    for (const [key, text] of await lettersTo(reader))
      if (key > last.get(name)!) news.push(`${name}: ${NEWS.find(([words]) => words.test(text))?.[1] ?? text}`);
  return news;
}

const asGuest = (contact_id: number): object => ({ contact_id: String(contact_id), name: 'x', type: 'Person' });
const property = (index: number): object => ({ db_id: String(homes[index]!.db_id), code: '', address: '' });

/** Ana plans a visit for Sofia on March 2. */
async function plan(item: object = {}, item_type: CalendarItemTypeEnum = CalendarItemTypeEnum.visit): Promise<number> {
  // Fields of `item` replace these as a whole: `guests: []` leaves no guest instead of adding
  // none.
  const calendar_item = {
    title: 'Visita',
    initial_date: at(2),
    final_date: at(2, 14),
    timezone: -3,
    parent: { db_id: String(customer), type: 'person' },
    guests: [asGuest(guest)],
    properties: [property(0)],
    notification_by: ['whatsapp'],
    user: { uid: READERS.sofia },
    ...item,
  };
  return (await post<CalendarItem>('/calendar-items', { calendar_item, item_type })).body.db_id as number;
}
/**
 * Takes the id last, so that the tables can describe a change before the item exists. Without
 * `resend`, contacts hear nothing of plans and moves, but still learn that they needn't come.
 */
const change =
  (item: object, resend = false) =>
  (id: number) =>
    post(`/calendar-item/${id}`, { calendar_item: { ...item, ...(resend && { resend_notification: true }) } });
const remove = (id: number): Promise<unknown> => server.as('ana').delete(`/calendar-item/${id}`);
/** Restores the item as it was after its first change, or before its deletion. */
const restore =
  (action: 'created' | 'deleted') =>
  async (id: number): Promise<unknown> => {
    const [revision] = revisionRecords(services).all(AGENCY, { kind: 'calendar', record: String(id), action });
    return post(`/revision/calendar/${revision!.db_id}`, {});
  };
const later = { initial_date: at(3), final_date: at(3, 14) };

/**
 * In the order of READERS. `slice(0, 2)` keeps the two contacts and drops Sofia, whose news often
 * differs.
 */
const all = (news: string): string[] => [`customer: ${news}`, `guest: ${news}`, `sofia: ${news}`];
type Step = (id: number) => Promise<unknown>;
/**
 * March 5 is after the visit on March 2 and also after its later date on March 3.
 */
const pass: Step = () => Promise.resolve(setClock(at(5)));

// The steps lead to the state, and only the act after them is measured. What counts is the
// difference from what each person last learned. After a silent move contacts still know March 2,
// so a cancellation reaches them too. A note changes neither time nor place, so with `resend` the
// contacts get the plan again and Sofia gets nothing. A visit that moves into the past is news for
// Sofia alone, because contacts aren't told of what is over.
it.each<[state: string, act: string, Step[], Step, string[]]>([
  ['planned', 'is renamed', [], change({ title: 'y' }), []],
  ['planned', 'moves', [], change(later, true), all('moved')],
  ['planned', 'moves, and contacts are not to be told', [], change(later), ['sofia: moved']],
  [
    'planned',
    'gets another home',
    [],
    change({ properties: [property(1)] }, true),
    [...all('place').slice(0, 2), 'sofia: moved'],
  ],
  [
    'planned',
    'is given to another user',
    [],
    change({ user: { uid: READERS.bruno } }),
    ['sofia: left', 'bruno: planned'],
  ],
  ['planned', 'gets another guest', [], change({ guests: [asGuest(guest), asGuest(other)] }, true), ['other: planned']],
  ['planned', 'loses a guest', [], change({ guests: [] }), ['guest: left']],
  ['planned', 'gets a note', [], change({ description: 'y' }, true), all('planned').slice(0, 2)],
  ['planned', 'is canceled', [], change({ status: 'canceled' }), all('called off')],
  ['planned', 'is deleted', [], remove, all('called off')],
  ['planned', 'is done', [], change({ done: true }), []],
  [
    'planned',
    'turns out to be past',
    [],
    change({ initial_date: at(-3), final_date: at(-3, 14) }, true),
    ['sofia: moved'],
  ],
  ['moved', 'is restored to its first hour', [change(later, true)], restore('created'), all('moved')],
  ['moved in silence', 'is canceled', [change(later)], change({ status: 'canceled' }), all('called off')],
  ['done', 'gets a note', [change({ done: true })], change({ description: 'y' }, true), []],
  ['done', 'is reopened', [change({ done: true })], change({ done: false }), []],
  ['done', 'is deleted', [change({ done: true })], remove, []],
  ['done, then moved', 'is reopened', [change({ done: true }), change(later)], change({ done: false }), all('moved')],
  ['canceled', 'gets a note', [change({ status: 'canceled' })], change({ description: 'y' }, true), []],
  [
    'canceled',
    'is moved by a form that shows it as planned',
    [change({ status: 'canceled' })],
    change(later, true),
    [],
  ],
  [
    'canceled',
    'is planned again',
    [change({ status: 'canceled' })],
    change({ ...later, status: 'active' }, true),
    all('planned'),
  ],
  ['canceled', 'is deleted', [change({ status: 'canceled' })], remove, []],
  ['deleted', 'is restored', [remove], restore('deleted'), all('planned')],
  ['deleted and over', 'is restored', [remove, pass], restore('deleted'), []],
  ['over', 'gets a note', [pass], change({ description: 'y' }, true), []],
  ['over', 'is deleted', [pass], remove, []],
  ['over', 'is planned again', [pass], change({ initial_date: at(9), final_date: at(9, 14) }, true), all('moved')],
])('tells everyone once what is true when a visit that is %s %s', async (_, __, steps, act, expected) => {
  setClock(at(1));
  const id = await plan();
  for (const step of steps) await step(id);
  // Compares order and number as well, so a repeated message fails the test.
  expect(await newsOf(() => act(id))).toEqual(expected);
});

const weekly = { recurring: { freq: 'weekly', until: '', count: 4, by_day: [] } };
/**
 * Without a channel no contact can be told, but the responsible user still is.
 */
const unticked = { notification_by: [] };
it.each<[what: string, item: object, type: CalendarItemTypeEnum, told: boolean]>([
  ['a task', {}, CalendarItemTypeEnum.task, true],
  ['a task without a channel', unticked, CalendarItemTypeEnum.task, false],
  ['a weekly task', weekly, CalendarItemTypeEnum.task, true],
  ['a weekly task without a channel', { ...weekly, ...unticked }, CalendarItemTypeEnum.task, false],
  ['a visit without a channel', unticked, CalendarItemTypeEnum.visit, false],
  ['a call', {}, CalendarItemTypeEnum.call, false],
  ['a WhatsApp conversation', {}, CalendarItemTypeEnum.whatsapp, false],
])('tells contacts what becomes of %s only if they know of it', async (_, item, type, told) => {
  setClock(at(1));
  const to = (news: string): string[] => (told ? all(news) : [`sofia: ${news}`]);
  // newsOf returns only the news, so the id is carried out through this array.
  const plans: number[] = [];
  expect(await newsOf(async () => plans.push(await plan(item, type)))).toEqual(to('planned'));
  const [id] = plans as [number];
  // Contacts keep the old date in mind here, whether they knew of the item or not.
  expect(await newsOf(() => change(later)(id))).toEqual(['sofia: moved']);
  // `scope=all` deletes the weekly series at once. Its cancellations share one key per person in
  // `announce`, so each person gets a single message.
  expect(await newsOf(() => server.as('ana').delete(`/calendar-item/${id}?scope=all`))).toEqual(to('called off'));
});

it('tells the contacts of a call if the user asks for it, and then also that it is canceled', async () => {
  setClock(at(1));
  const id = await plan({}, CalendarItemTypeEnum.call);
  // The contacts never heard of the call, so its new hour is a plan to them, while Sofia sees a
  // move. From then on they count as told, which is why the deletion reaches them.
  expect(await newsOf(() => change(later, true)(id))).toEqual([...all('planned').slice(0, 2), 'sofia: moved']);
  expect(await newsOf(() => remove(id))).toEqual(all('called off'));
});

it('tells the responsible user that an invitation went to a dead address', async () => {
  setClock(at(1));
  const { values, name } = contactRecords(services).get(AGENCY, guest)!;
  // Only the guest's address is replaced, so the notification must name the guest and nobody else.
  // The values read above are put back at the end, because other tests use the same contact.
  contactRecords(services).update(AGENCY, guest, { values: { ...values, email: ['inexistente@correio.exemplo'] } });
  await plan({ notification_by: ['email'] });
  const { notifications } = (await server.as('sofia').get<NotificationListReply>('/notifications')).body;
  const lost = notifications.filter(({ title }) => title === 'email_not_delivered');
  expect(lost.map(({ description }) => description?.split('\n')[0])).toEqual([name]);
  contactRecords(services).update(AGENCY, guest, { values });
});

it('invites only to what is still to come, and tells nobody what they have done themselves', async () => {
  setClock(at(1));
  expect(await newsOf(() => plan())).toEqual(all('planned'));
  // The form proposes the hour that has begun.
  expect(await newsOf(() => plan({ initial_date: at(0), final_date: at(1, 14) }))).toEqual(all('planned'));
  // Began an hour before the clock and ends an hour after it. Only the end decides whether an item
  // is over, so its first date is still announced: 12:00 UTC, written as 09:00.
  await plan({ ...weekly, initial_date: at(1, 12), final_date: at(1, 14) }, CalendarItemTypeEnum.task);
  const [, text] = (await lettersTo(customer)).toSorted(([one], [other]) => other - one)[0]!;
  expect(text).toContain('01/03, às 09:00. ');
  const past = { initial_date: at(-3), final_date: at(-3, 14) };
  // Contacts are left out because the visit is over, and Ana because she is both the user and the
  // one who acts.
  expect(await newsOf(() => plan({ ...past, user: { uid: 'ana-martins' } }))).toEqual([]);
});

it('tells everyone once of a series, also if it is given away from an item that is done', async () => {
  setClock(at(1));
  const plans: number[] = [];
  const recurring = { freq: 'daily', until: '', count: 3, by_day: [] };
  expect(await newsOf(async () => plans.push(await plan({ recurring })))).toEqual(all('planned'));
  const [id] = plans as [number];
  // A done item is skipped by `announce`, so the news below comes from the two later dates, merged
  // into one message per person.
  await change({ done: true })(id);
  const give = { calendar_item: { user: { uid: READERS.bruno } }, scope: 'following' };
  expect(await newsOf(() => post(`/calendar-item/${id}`, give))).toEqual(['sofia: left', 'bruno: planned']);
});

it('tells also of the dates that move when a canceled one of their series is planned again', async () => {
  setClock(at(1));
  const id = await plan({ recurring: { freq: 'daily', until: '', count: 3, by_day: [] } });
  await change({ status: 'canceled' })(id);
  const calendar_item = { initial_date: at(2, 15), final_date: at(2, 16), status: 'active', resend_notification: true };
  // The first date was canceled, so nobody was expected and it is news as a plan. The other two
  // were known and count as one move. Each reader gets both kinds, hence the comparison without
  // order.
  const news = await newsOf(() => post(`/calendar-item/${id}`, { calendar_item, scope: 'following' }));
  expect(news.toSorted()).toEqual([...all('moved'), ...all('planned')].toSorted());
});

it('tells those who are expected at a property that its address was corrected', async () => {
  setClock(at(1));
  const save = (changes: object) => () => post(`/property/${homes[2]!.db_id}`, { property: changes });
  await plan({ properties: [property(2)] });
  const elsewhere = [...all('place').slice(0, 2), 'sofia: moved'];
  expect(await newsOf(save({ address: 'Rua Nova, 7' }))).toEqual(elsewhere);
  // Differs from the address before only in capitals and a comma, which doesn't lead anyone
  // elsewhere.
  expect(await newsOf(save({ address: 'rua nova 7' }))).toEqual([]);
  expect(await newsOf(save({ address_complement: 'Apto. 18' }))).toEqual(elsewhere);
  // The address of a unit is corrected with that of its building.
  const building = { building: true, building_name: 'Edifício Novo', address: 'rua nova 7' };
  const { db_id } = (await post<{ db_id: number }>('/properties', { property: building })).body;
  propertyRecords(services).update(AGENCY, homes[2]!.db_id, { building_id: db_id, building_name: 'Edifício Novo' });
  const move = (address: string) => () => post(`/property/${db_id}`, { property: { address } });
  expect(await newsOf(move('Rua Nova, 70'))).toEqual(elsewhere);
  // The customer wasn't to be told of this move.
  const id = await plan({ properties: [property(2)] });
  await change(later)(id);
  // Contacts still know the old date of the second visit. Saving something other than the address
  // must not reveal that difference to them.
  expect(await newsOf(save({ rental_value: 1234 }))).toEqual([]);
  // Both visits are over.
  setClock(at(5));
  expect(await newsOf(move('Rua Velha, 9'))).toEqual([]);
});

it('names every home of a visit, and tells once of the new address of a building with several', async () => {
  setClock(at(1));
  const building = { building: true, building_name: 'Edifício Único', address: 'Rua Alta, 1' };
  const { db_id: building_id } = (await post<{ db_id: number }>('/properties', { property: building })).body;
  // The index gives homes 3 and 4 the complements "Apto. 0" and "Apto. 1", which alone tell them
  // apart in the message.
  for (const [index, { db_id }] of homes.slice(3).entries()) {
    const unit = { building_id, address: 'Rua Alta, 1', address_complement: `Apto. ${index}`, neighborhood: 'Lapa' };
    propertyRecords(services).update(AGENCY, db_id, unit);
  }
  await plan({ properties: [property(3), property(4)] });
  // The highest key belongs to the newest message, the invitation just sent.
  const [, invitation] = (await lettersTo(customer)).toSorted(([a], [b]) => a - b).at(-1)!;
  expect(invitation).toContain('Locais: Rua Alta, 1 - Apto. 0, Lapa; Rua Alta, 1 - Apto. 1, Lapa.');
  await plan({ properties: [property(4)], parent: { db_id: String(other), type: 'person' }, guests: [] });
  const move = (): Promise<unknown> => post(`/property/${building_id}`, { property: { address: 'Rua Baixa, 2' } });
  // The first visit has two homes in the building, yet its contacts hear of it once. Sofia is
  // responsible for both visits and gets one message, since a user's moves are merged whatever the
  // place.
  expect(await newsOf(move)).toEqual(['customer: place', 'guest: place', 'other: place', 'sofia: moved']);
});
