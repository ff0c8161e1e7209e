/*
 * Tests the redistribution of idle deals against a running test server that all cases share. Each
 * case builds its own overdue deal of Bruno with a rule whose only user is Sofia, so the deal's
 * user afterwards tells whether it was passed on. Activities are added through the API or the
 * history, then the redistribution is run directly. Changes to rules and stages stay in the server
 * for the cases that follow.
 */
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import type { UserRules } from '#core/user/user-rules';
import { contactRecords } from '#local/contacts/contact-records';
import { tellHistory } from '#local/timeline/history';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { Contact } from '#contacts/contact';
import { dealRecords, type StoredDeal } from '../deal-records.ts';
import { pipelineStages, stagesOf } from '../pipelines/pipeline-records.ts';
import { redistribute } from './rotate.ts';
import { dealRotations, type StoredRotation } from './rotation-records.ts';

const AGENCY = 'serra-azul';
const DAY = 86_400_000;
const [BRUNO, SOFIA] = ['bruno-nakamura', 'sofia-camargo'];
let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.close());

const daysAgo = (days: number): string => new Date(Date.now() - days * DAY).toISOString();

/** A deal of Bruno that hasn't been saved for 30 days, with a contact of its own that only its manager may see. */
function idleDeal(): StoredDeal {
  const { services } = server;
  // Resets the rule each time, because a run moves next_schedule into the future and a second case
  // would otherwise find nothing due.
  const [rule] = dealRotations(services).all(AGENCY, { type: 'redistribution' });
  dealRotations(services).update(AGENCY, rule!.db_id, {
    users: [{ db_id: SOFIA, created_at: '' }],
    active: true,
    next_schedule: daysAgo(1),
  });
  const stage = pipelineStages(services).get(AGENCY, rule!.stage ?? 0)!;
  // With a limit of 10 days, a deal last saved 30 days ago is well overdue.
  pipelineStages(services).update(AGENCY, stage.db_id, { stagnant_after: 10 });
  // Copies an existing deal and person without their ids and codes, so that the inserts create
  // separate records and the work of one case doesn't count for another's deal.
  const { db_id: _id, code: _code, ...deal } = dealRecords(services).all(AGENCY, { interest: 'buy' })[0]!;
  const { db_id: _contact, code: _number, ...contact } = contactRecords(services).all(AGENCY, { type: 'person' })[0]!;
  const { db_id: contact_id } = contactRecords(services).insert(AGENCY, { ...contact, manager: BRUNO, shared: [] });
  const open = { status: 'in progress' as const, group: rule!.group, stage: stage.db_id, user: BRUNO };
  return dealRecords(services).insert(AGENCY, { ...deal, ...open, contact_id, updated_at: daysAgo(30) });
}

/**
 * Posts a finished call on the deal's contact, linked to the deal as well. Fields in more replace
 * the defaults, which is how a case drops the link.
 */
const call = (bruno: TestClient, { db_id, contact_id }: StoredDeal, days: number, more = {}): Promise<unknown> =>
  bruno.post('/calendar-items', {
    calendar_item: {
      title: 'Ligar',
      initial_date: daysAgo(days),
      final_date: daysAgo(days),
      done: true,
      parent: { db_id: contact_id, type: 'person' },
      links_timeline: [{ link_id: String(db_id), title: 'deal', type: 'Deal' }],
      ...more,
    },
    item_type: CalendarItemTypeEnum.call,
  });
const note = (bruno: TestClient, parent_type: string, parent_id: number): Promise<unknown> =>
  bruno.post('/timeline', {
    timeline: { parent_type, parent_id: String(parent_id), content: 'Quer visitar no sábado' },
  });
/**
 * Writes to the history directly, with the status deciding whether the mail counts as activity.
 */
const mail = ({ db_id }: StoredDeal, email_status: string): unknown =>
  tellHistory(server.services, AGENCY, {
    of: [['deal', db_id]],
    type: 'email',
    details: { email_status, email_delivered: false },
  });

// The user in each row is who should have the deal after the run: Bruno if the activity counts,
// Sofia if it doesn't. The call dated 25 days ago lies outside the 10 days, yet marking it as done
// today keeps the deal with Bruno. A bounced automatic mail and a colleague's note on the contact
// don't.
it.each<[string, (bruno: TestClient, deal: StoredDeal) => unknown, user: string]>([
  ['nobody has worked on', () => undefined, SOFIA],
  ['whose customer was called today', (bruno, deal) => call(bruno, deal, 0), BRUNO],
  ['whose old call was marked as done today', (bruno, deal) => call(bruno, deal, 25), BRUNO],
  ['whose contact was called without the deal', (bruno, deal) => call(bruno, deal, 0, { links_timeline: [] }), BRUNO],
  ['with a new note', (bruno, deal) => note(bruno, 'deal', deal.db_id), BRUNO],
  ['whose customer has written', (_bruno, deal) => mail(deal, 'received'), BRUNO],
  ['whose automatic e-mail came back', (_bruno, deal) => mail(deal, 'failed_permanent'), SOFIA],
  ["whose contact has a colleague's note", (_bruno, deal) => note(server.as('ana'), 'person', deal.contact_id!), SOFIA],
])('redistributes only deals without activity: one %s', async (_, work, user) => {
  const deal = idleDeal();
  await work(server.as('bruno'), deal);
  redistribute(server.services, AGENCY);
  expect(dealRecords(server.services).get(AGENCY, deal.db_id)!.user).toBe(user);
});

it('lets the next user see whom to call', async () => {
  const { documents } = server.services;
  const key = `${AGENCY}:${SOFIA}`;
  const rules = documents.get<UserRules>('rules', key)!;
  // Takes away Sofia's right to other people's contacts, so the change from 403 to 200 can only
  // come from the contact being shared with her.
  documents.set('rules', key, { ...rules, contact: { ...rules.contact, other: 'without_permission' } });
  const { contact_id } = idleDeal();
  const sofia = server.as('sofia');
  const read = async (): Promise<number> => (await sofia.get<Contact>(`/person/${contact_id}`)).status;
  expect(await read()).toBe(403);
  redistribute(server.services, AGENCY);
  expect(await read()).toBe(200);
});

it('goes on redistributing the deals of a deleted stage, and no others', async () => {
  const { services } = server;
  // Reads the rule anew at each call, because deleting a stage changes it.
  const ruleNow = (): StoredRotation => dealRotations(services).all(AGENCY, { type: 'redistribution' })[0]!;
  const deal = idleDeal();
  const { group, stage } = ruleNow();
  const next = stagesOf(services, AGENCY, group).find(({ db_id }) => db_id !== stage)!.db_id;
  const remove = (id: number | null, how: string): Promise<unknown> =>
    server.as('ana').delete(`/pipeline/${id}?${how}`);
  // Deleting the stage while naming a successor should move both the deal and the rule there.
  await remove(stage, `pipeline_to_id=${next}`);
  // The limit is read from the stage the deal is in now, so the successor needs its own. The deal
  // also has to keep its old updated_at through the move, or it wouldn't be idle.
  pipelineStages(services).update(AGENCY, next, { stagnant_after: 10 });
  redistribute(services, AGENCY);
  expect(dealRecords(services).get(AGENCY, deal.db_id)).toMatchObject({ stage: next, user: SOFIA });
  // Without a successor the rule must be switched off: a null stage on an active rule would match
  // the deals of every stage in the group.
  await remove(next, 'exclude_all_deals=true');
  expect(ruleNow()).toMatchObject({ stage: null, active: false });
});
