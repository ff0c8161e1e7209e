/*
 * Runs the lease notices on a test server at chosen hours after one fixed start, and reads through
 * the notifications route what a user was told. Each test shapes a lease with `leaseWith`, moves
 * the clock forward and compares the result. The sender looks only at the time since its last run,
 * so the order and spacing of the runs decide what is sent.
 */
import { addDays } from '#core/dates/day';
import { startTestServer, type TestServer } from '#local/test-client';
import type { Notification } from '#notifications/notification';
import { sendLeaseNotices } from './lease-notices.ts';
import { leaseRecords, type StoredLease } from './lease-records.ts';

const AGENCY = 'serra-azul';
const START = new Date('2031-05-10T15:00:00.000Z');
const after = (hours: number): Date => new Date(START.getTime() + hours * 3_600_000);

let server: TestServer;
beforeEach(async () => {
  server = await startTestServer();
  // An agency without a stored last run gets no notices, so this run gives the later ones a time
  // to measure from.
  sendLeaseNotices(server.services, START);
});
afterEach(() => server.close());

/**
 * Changes the first active lease that matches `like`, and throws if there is none.
 */
const leaseWith = (like: object, changes: Partial<StoredLease>): StoredLease => {
  const records = leaseRecords(server.services);
  return records.update(AGENCY, records.all(AGENCY, { status: 'active', ...like })[0]!.db_id, changes)!;
};
/**
 * System notices share one type, so their title tells them apart. The newest come first.
 */
const toldOf = async (who: string, lease: StoredLease): Promise<string[]> => {
  const { notifications } = (await server.as(who).get<{ notifications: Notification[] }>('/notifications')).body;
  return notifications
    .filter(({ link, date }) => link?.lease_code === lease.code && date)
    .flatMap(({ type, title }) => (type === 'system' ? title : type));
};

it('notifies the responsible user once of guarantees and insurances that will end', async () => {
  const { rental } = server.services.documents.get<{ rental: object }>('parameters', AGENCY)!;
  const days = { guarantee_expiring_notify_days: 20, insurance_expiring_notify_days: 45 };
  server.services.documents.update('parameters', AGENCY, { rental: { ...rental, ...days } });
  const [first] = leaseRecords(server.services).all(AGENCY, { status: 'active', stay: false });
  const guarantee = { ...first!.guarantee, guarantee_type: 'bail', end_at: '2031-05-31' } as const;
  const lease = leaseWith({ db_id: first!.db_id }, { guarantee, insurances: [] });
  const before = await toldOf('leticia', lease);
  // Still the same agency day, on which expiry notices aren't looked for again.
  sendLeaseNotices(server.services, after(2));
  expect(await toldOf('leticia', lease)).toEqual(before);
  // The last run was on May 10 and this one is on May 11. The window goes from May 10 + 21 days to
  // May 11 + 20 days, which is just May 31, when the guarantee ends.
  sendLeaseNotices(server.services, after(24));
  sendLeaseNotices(server.services, after(25));
  expect(await toldOf('leticia', lease)).toEqual(['lease_guarantee_to_expire', ...before]);
  expect(addDays('2031-05-11', 20)).toBe(guarantee.end_at);
});

it('notifies once of a guarantee that was already about to end when its lease was entered', async () => {
  const [first] = leaseRecords(server.services).all(AGENCY, { status: 'active', stay: false });
  const guarantee = { ...first!.guarantee, guarantee_type: 'bail', end_at: '2031-05-20' } as const;
  // Entered on the day of the last run, so the first run on May 11 counts the lease as late. By
  // the run at 48 hours the last run was on May 11, after the lease was entered, and it isn't told
  // again.
  const entered = { guarantee, insurances: [], created_at: after(1).toISOString() };
  const lease = leaseWith({ db_id: first!.db_id }, entered);
  const before = await toldOf('leticia', lease);
  for (const hours of [24, 25, 48]) sendLeaseNotices(server.services, after(hours));
  expect(await toldOf('leticia', lease)).toEqual(['lease_guarantee_to_expire', ...before]);
});

it('notifies a month before the last day that is billed, and on that day, unless the lease continues', async () => {
  const fixed = { indeterminate: false, end_at: '2031-06-20', insurances: [] };
  const [first, second, third] = leaseRecords(server.services).all(AGENCY, { status: 'active', stay: false });
  const ending = leaseWith({ db_id: first!.db_id }, fixed);
  // An indeterminate lease has an empty `billed_until`, which no range of days finds.
  const continuing = leaseWith({ db_id: second!.db_id }, { ...fixed, indeterminate: true });
  const ended = leaseWith({ db_id: third!.db_id }, { ...fixed, status: 'ended' });
  const countFor = async (lease: StoredLease): Promise<number> =>
    (await toldOf('leticia', lease)).filter((title) => title === 'lease_to_end').length;
  const counts: number[] = [];
  // Day 10 is May 20, whose window for 30 days' notice reaches only June 19. Day 11 reaches June
  // 20 and gives the first notice. Day 41 is June 20 itself and gives the second.
  for (const days of [10, 11, 40, 41, 45]) {
    sendLeaseNotices(server.services, after(24 * days));
    counts.push(await countFor(ending));
  }
  expect([counts, await countFor(continuing), await countFor(ended)]).toEqual([[0, 1, 1, 2, 2], 0, 0]);
});

it('notifies the chosen users of arriving and leaving guests', async () => {
  const stay = leaseWith({ stay: true }, { start_at: after(26).toISOString(), end_at: after(200).toISOString() });
  sendLeaseNotices(server.services, after(1.5));
  expect(await toldOf('leticia', stay)).toEqual([]);
  // The arrival is at hour 26, so its notices fall due at hours 2, 25 and 26. Each of these runs
  // comes less than an hour after one of them, as later notices are skipped.
  sendLeaseNotices(server.services, after(2.1));
  sendLeaseNotices(server.services, after(25.2));
  sendLeaseNotices(server.services, after(26));
  const announced = ['start_vacation_rental', 'start_vacation_rental_shortly', 'start_vacation_rental_tomorrow'];
  expect(await toldOf('leticia', stay)).toEqual(announced);
  // Sofia may not read leases.
  expect(await toldOf('sofia', stay)).toEqual([]);
});
