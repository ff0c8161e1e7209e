/*
 * Tests what happens to the work of users who leave an agency: their records, their names in
 * settings, their shared reports, their leads and the teams that boards depend on. The tests share
 * one server, so whatever one of them stores is still there for the next. They change data through
 * HTTP clients where a route's behaviour matters and directly on the record collections where only
 * a starting state is needed. Notifications serve as evidence of who was told what, and how often.
 */
import type { RankedUser } from '#deals/deal-board';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { UserEntry } from '#core/user/users.service';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords } from '#local/deals/deal-records';
import { distributeLead } from '#local/deals/rotations/rotate';
import { dealRotations } from '#local/deals/rotations/rotation-records';
import { pipelineGroups } from '#local/deals/pipelines/pipeline-records';
import { notify } from '#local/notifications/notifications';
import { listedBy, propertyRecords } from '#local/properties/property-records';
import { revisionRecords } from '#local/timeline/revisions';
import { tellOfEndedLinks } from '#local/reports/report-links';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { TableReport } from '#reports/report-view';

const AGENCY = 'serra-azul';
const [BRUNO, SOFIA] = ['bruno-nakamura', 'sofia-camargo'];
let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
});
afterAll(() => server.close());

/**
 * Keeps the order of the reply. The tests count on the newest notice coming first, as they look at
 * index 0 and at the first two titles.
 */
const titlesOf = async (client: TestClient): Promise<string[]> =>
  (await client.get<{ notifications: { title: string }[] }>('/notifications')).body.notifications.map(
    ({ title }) => title,
  );

it('hands over the records of a user who leaves, without showing more in shared reports', async () => {
  const { services } = server;
  // Bruno makes this report himself, so the link depends on a user who is about to leave.
  const report = { title: 'Negócios', source: 'deal', fields: [{ name: 'code', value_type: 'string' }] };
  const { body: made } = await bruno.post<{ db_id: string }>('/reports', { report });
  const { link } = (await bruno.post<{ link: string }>(`/report/${made.db_id}/link`)).body;
  // Opens the link through the bare app instead of a test client, using its last path segment. The
  // result is the number of rows, or undefined for a status other than 200, which keeps an ended
  // link apart from a report with 0 rows. The wide range of dates keeps the count from depending
  // on the day of the test.
  const shared = async (): Promise<number | undefined> => {
    const path = `/v1/reports/${made.db_id}/view/${link.split('/').at(-1)}`;
    const reply = await server.app.inject(`${path}?start_at=2020-01-01&end_at=2099-01-01`);
    return reply.statusCode === 200 ? reply.json<TableReport>().values['items']!.length : undefined;
  };
  // The count before the handover is the upper limit for the count after it. It has to be taken
  // while the deals are still Bruno's.
  const seen = (await shared())!;
  // Both users get a link to the same home, with different link types. After the handover Sofia
  // must hold both: the one taken over from Bruno and her own as realtor, which must not be lost
  // or merged.
  const [home] = propertyRecords(services).all(AGENCY, { users: { has: BRUNO } });
  propertyRecords(services).update(AGENCY, home!.db_id, {
    links: [listedBy(BRUNO), { ...listedBy(SOFIA), link_type: 'realtor' }],
  });
  // The contact and the deal are picked while they still belong to Bruno. Later steps find them by
  // db_id, because a filter on Bruno may no longer match.
  const [contact] = contactRecords(services).all(AGENCY, { manager: BRUNO });
  const [closed] = dealRecords(services).all(AGENCY, { user: BRUNO, status: 'win', interest: 'buy' });
  // The year comes from the agency's own calendar day, since a deal closed around midnight at New
  // Year could fall into another year elsewhere.
  const year = agencyDay(closed!.date_close).slice(0, 4);
  const ranking = async (): Promise<RankedUser | undefined> =>
    (await ana.get<RankedUser[]>(`/users/ranking?deal_interest=buy&year=${year}`)).body.find(
      ({ db_id }) => db_id === BRUNO,
    );
  // Remembered to show that a won deal still counts for Bruno after he has handed over his work
  // and been deactivated.
  const won = await ranking();

  // Puts the default user first and the users of the list after it, so that one comparison covers
  // both settings.
  const namedInSettings = async (): Promise<unknown[]> => {
    const { rental } = (await ana.get<AgencyParameters>('/parameters')).body;
    return [rental?.user_default?.db_id, ...(rental?.users_to_vacation_rental ?? [])];
  };
  // Sofia is already in the list next to Bruno. Replacing Bruno gives her as default and twice in
  // the list, and the duplicate must go: the expected result is [SOFIA, SOFIA], not three entries.
  const rental = { user_default: { db_id: BRUNO, fullname: '' }, users_to_vacation_rental: [BRUNO, SOFIA] };
  await ana.post('/parameters', { rental });

  // The handover comes while Bruno is still active. His account is deactivated in a separate step
  // further down, and the shared link is checked after each of the two.
  expect((await ana.post('/user/migration-data', { user_from: BRUNO, user_to: SOFIA })).status).toBe(200);
  expect(await namedInSettings()).toEqual([SOFIA, SOFIA]);
  // One notice for all records.
  expect((await titlesOf(server.as('sofia')))[0]).toBe('records_received');
  expect(await shared()).toBeLessThanOrEqual(seen);
  expect(propertyRecords(services).get(AGENCY, home!.db_id)!.links).toEqual([
    listedBy(SOFIA),
    { ...listedBy(SOFIA), link_type: 'realtor' },
  ]);

  // Bruno stays in the filter as long as he manages a contact.
  contactRecords(services).update(AGENCY, contact!.db_id, { manager: BRUNO });
  // Deactivating the owner, not the handover, is what ends the link: it still answered just
  // before, and now the result must be undefined.
  await ana.post(`/user/${BRUNO}?set-admin-or-active=true`, { user: { active: false } });
  expect(await shared()).toBeUndefined();
  // Two runs in a row must give one notice. If the second run told Sofia again, the first two
  // titles would both be 'received_report_unshared'.
  for (let minute = 0; minute < 2; minute++) tellOfEndedLinks(services);
  expect((await titlesOf(server.as('sofia'))).slice(0, 2)).toEqual(['received_report_unshared', 'records_received']);
  expect(await ranking()).toEqual(won);
  // A deal that is reopened needs a user who works here.
  await ana.post(`/deal/${closed!.db_id}`, { deal: { status: 'in progress' } });
  // Winning deals stay with Bruno, but reopening this one must pass it to Sofia.
  expect(dealRecords(services).get(AGENCY, closed!.db_id)!.user).toBe(SOFIA);
  // Sorted by time, the last entry is the newest revision of the settings. Restoring it must not
  // bring Bruno's name back.
  const revision = revisionRecords(services).all(AGENCY, { kind: 'parameters' }, ['at']).at(-1);
  expect((await ana.post(`/revision/parameters/${revision!.db_id}`)).status).toBe(200);
  expect(await namedInSettings()).toEqual([SOFIA, SOFIA]);
  const managers = (await ana.get<UserEntry[]>('/users?with_contacts=true')).body.map(({ uid }) => uid);
  expect(managers).toContain(BRUNO);
  // A notice addressed to Bruno after he has left must reach Ana instead.
  notify(services, AGENCY, BRUNO, { type: 'system', title: 'for_bruno' });
  expect(await titlesOf(ana)).toContain('for_bruno');
});

it('gives leads to the next rule when nobody of the first works here anymore, and says so once', async () => {
  const { services } = server;
  const rules = dealRotations(services);
  // This rule takes every lead.
  const any = rules.all(AGENCY, { type: 'rotation', active: true }).find(({ priority }) => priority === 1)!;
  // Copies the rule that takes every lead, so the new rules differ from it only in priority and in
  // their single user.
  const rule = (uid: string, priority: number): unknown =>
    rules.insert(AGENCY, { ...any, priority, users: [{ db_id: uid, created_at: '' }] });
  // Lower numbers go first: -2 is tried before -1, and both before the existing rule with 1. The
  // lead must skip Carla's rule and reach Sofia, not fall through to the old rule.
  rule('carla-siqueira', -2);
  rule(SOFIA, -1);
  const { body } = await ana.post<{ db_id: number }>('/leads', { lead: { firstname: 'Nair' } });
  expect(distributeLead(services, AGENCY, body.db_id)).toMatchObject({ user: SOFIA });
  // Distributing the same lead again meets the rule without users a second time, yet Ana must
  // still have just one notice about it.
  distributeLead(services, AGENCY, body.db_id);
  expect((await titlesOf(ana)).filter((title) => title === 'rotation_without_users')).toHaveLength(1);
});

it('keeps a team that boards are restricted to', async () => {
  // Needs a group that is restricted to at least one team. The refusal has to name this group, so
  // that the administrator learns where the team is in use.
  const restricted = pipelineGroups(server.services)
    .all(AGENCY)
    .find(({ teams }) => teams.length)!;
  expect(await ana.delete(`/user-team/${restricted.teams[0]}`)).toMatchObject({
    status: 409,
    body: { message: 'team_in_use', used_by: expect.arrayContaining([restricted.name]) },
  });
});

it('restores deleted records to the user who took over, also after an invitation was withdrawn', async () => {
  const { services } = server;
  // The invited user has a uid at once and can be put in charge of records before accepting the
  // invitation.
  const { body: invited } = await ana.post<{ uid: string }>('/users', { user: { email: 'nina@agencia.exemplo' } });
  const manager = { id: invited.uid };
  const { body: contact } = await ana.post<{ db_id: number }>('/persons', { person: { firstname: 'Nair', manager } });
  const links = [{ contact_id: invited.uid, contact_type: 'user', link_type: 'listing broker' }];
  const { body: home } = await ana.post<{ db_id: number }>('/properties', {
    property: { property_type: 'Casa', links },
  });
  // The order matters: the records are deleted while they still name the invited user, and the
  // user goes last. The stored revisions therefore point to somebody who no longer exists when
  // they are restored.
  expect((await ana.delete(`/person/${contact.db_id}`)).status).toBe(200);
  expect((await ana.delete(`/property/${home.db_id}`)).status).toBe(200);
  expect((await ana.delete(`/user/${invited.uid}`)).status).toBe(200);
  for (const [kind, { db_id }] of [
    ['contact', contact],
    ['property', home],
  ] as const) {
    // Revisions keep the record's id as text, hence String. Reversing the order by time puts the
    // newest revision first, which is the one from the deletion.
    const [last] = revisionRecords(services)
      .all(AGENCY, { kind, record: String(db_id) }, ['at'])
      .reverse();
    expect(await ana.post(`/revision/${kind}/${last!.db_id}`)).toMatchObject({ status: 200 });
  }
  // Ana withdrew the invitation, and the restored records must name her instead of the missing
  // user.
  expect(contactRecords(services).get(AGENCY, contact.db_id)!.manager).toBe('ana-martins');
  expect(propertyRecords(services).get(AGENCY, home.db_id)!.links).toEqual([listedBy('ana-martins')]);
});
