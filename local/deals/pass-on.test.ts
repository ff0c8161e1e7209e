/*
 * Starts one test server and runs the same scenario for each entry in `roads`: a deal of Bruno's
 * reaches Sofia, and its reserves, proposals and activities have to follow. A case first books and
 * plans as Bruno and Thiago, then calls the entry's function, then compares the holders in the
 * records and the notifications both users got. The cases share the server and its data, so each
 * picks a fresh deal, ignores notifications that were already there and ends by setting its deal
 * to lost.
 */
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { calendarRecords } from '#local/calendar/calendar-records';
import { propertyRecords } from '#local/properties/property-records';
import { startTestServer, type TestServer } from '#local/test-client';
import { revisionRecords } from '#local/timeline/revisions';
import type { Notification, NotificationListReply } from '#notifications/notification';
import { dealRecords, type StoredDeal } from './deal-records.ts';
import { reserveRecords } from './reserves/reserve-records.ts';
import { enterRotation } from './rotations/rotate.ts';
import { dealRotations } from './rotations/rotation-records.ts';

const AGENCY = 'serra-azul';
const DAY = 86_400_000;
const [BRUNO, SOFIA, THIAGO] = ['bruno-nakamura', 'sofia-camargo', 'thiago-barreto'];
let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

/**
 * Saves over the route instead of writing to the records, so that whatever a save sets off runs as
 * well. The status check makes a refused change fail here and not in a later expectation.
 */
const change = async (deal: StoredDeal, content: object): Promise<void> => {
  expect((await server.as('ana').post(`/deal/${deal.db_id}`, { deal: content })).status).toBe(200);
};

/** Ways in which a deal gets another user, with the titles of the notifications of the new and the former one. */
const roads: [string, (deal: StoredDeal) => unknown, received: string, passedOn: string][] = [
  ['by hand', (deal) => change(deal, { user: { db_id: SOFIA } }), 'deal_received', 'deal_passed_on'],
  [
    'by a rotation',
    ({ contact_id, group }) => {
      const { services } = server;
      // The first rotation found is rewritten for the deal's group with Sofia as its only user, so
      // the result doesn't depend on whose turn it is.
      const [rule] = dealRotations(services).all(AGENCY, { type: 'rotation' });
      const users = [{ db_id: SOFIA, created_at: '' }];
      dealRotations(services).update(AGENCY, rule!.db_id, { group, users, active: true });
      expect(enterRotation(services, AGENCY, contact_id!, rule!.db_id)).toBeDefined();
    },
    'deal_received',
    'deal_passed_on',
  ],
  [
    'by restoring an earlier state',
    async (deal) => {
      const { services } = server;
      dealRecords(services).update(AGENCY, deal.db_id, { user: SOFIA });
      await change(deal, { title: 'Casa' });
      dealRecords(services).update(AGENCY, deal.db_id, { user: BRUNO });
      // The deal was saved over the route while Sofia held it, then put back to Bruno in the
      // records. Sorted by `at` and reversed, the list starts with the newest state, and restoring
      // that one has to bring Sofia back.
      const [state] = revisionRecords(services)
        .all(AGENCY, { kind: 'deal', record: String(deal.db_id) }, ['at'])
        .toReversed();
      expect((await server.as('ana').post(`/revision/deal/${state!.db_id}`)).status).toBe(200);
    },
    'deal_received',
    'deal_passed_on',
  ],
  [
    'with all records',
    () => server.as('ana').post('/user/migration-data', { user_from: BRUNO, user_to: SOFIA }),
    'records_received',
    'records_passed_on',
  ],
];

it.each(roads)('gives open proposals, reserves and activities away with their deal: %s', async (_, give, ...titles) => {
  const { services } = server;
  const [bruno, sofia, thiago] = [server.as('bruno'), server.as('sofia'), server.as('thiago')];
  // A deal used by an earlier case no longer fits this filter, because it went to Sofia and was
  // set to lost.
  const deal = dealRecords(services).all(AGENCY, { user: BRUNO, status: 'in progress', interest: 'buy' })[0]!;
  const homes = propertyRecords(services).all(AGENCY, { status: 'available', building: false, for_sale: true });
  const end = new Date(Date.now() + DAY).toISOString();
  const reserve = async (by: typeof bruno, home: number, more: object = {}): Promise<number> => {
    const times = { start: new Date().toISOString(), end };
    const sent = { property_id: homes[home]!.db_id, deal_id: String(deal.db_id), value: 100, ...times, ...more };
    const { status, body } = await by.post<{ db_id: number }>('/property-reserves', { reserve: sent });
    // Comparing status and body together shows the server's reply in the failure message when a
    // reserve is refused.
    expect([status, body]).toMatchObject([200, {}]);
    return body.db_id;
  };
  // One reserve for each outcome, on three different homes: Bruno's open proposal must move, the
  // colleague's reserve must stay with Thiago, and the canceled one must stay with Bruno.
  const proposal = await reserve(bruno, 0, { proposal: true });
  const ofColleague = await reserve(thiago, 1);
  const ended = await reserve(bruno, 2);
  reserveRecords(services).update(AGENCY, ended, { status: 'canceled' });
  const links_timeline = [{ link_id: String(deal.db_id), title: 'deal', type: 'Deal' }];
  const calendar_item = { title: 'Ligar e visitar', initial_date: end, links_timeline };
  const plan = async (item_type: number): Promise<number> =>
    (await bruno.post<{ db_id: number }>('/calendar-items', { calendar_item, item_type })).body.db_id;
  const [call, visit] = [await plan(CalendarItemTypeEnum.call), await plan(CalendarItemTypeEnum.visit)];
  // Sofia comes first and Bruno second, in the same order as the two titles of each case.
  const notices = async (): Promise<Notification[][]> =>
    Promise.all(
      [sofia, bruno].map(async (user) => (await user.get<NotificationListReply>('/notifications')).body.notifications),
    );
  // Read after the setup and just before the handover, so that nothing sent earlier counts as
  // news.
  const known = (await notices()).flat().map(({ db_id }) => db_id);

  await give(deal);
  const holders = [proposal, ofColleague, ended].map((id) => reserveRecords(services).get(AGENCY, id)!.user);
  expect(holders).toEqual([SOFIA, THIAGO, BRUNO]);
  expect([call, visit].map((id) => calendarRecords(services).get(AGENCY, id)!.user)).toEqual([SOFIA, SOFIA]);
  // The new holder must also be able to edit the proposal, not just be named on it.
  expect((await sofia.post(`/property-reserve/${proposal}`, { reserve: { value: 90 } })).status).toBe(200);
  const news = (await notices()).map((list) =>
    list.filter(({ db_id }) => !known.includes(db_id)).map(({ title }) => title),
  );
  // Expects exactly one new notification for each user, for example `[['deal_received'],
  // ['deal_passed_on']]`. A second one, say for a reserve that moved along, would fail.
  expect(news).toEqual(titles.map((title) => [title]));
  // Release the properties for the next case.
  await change(deal, { status: 'lost' });
});
