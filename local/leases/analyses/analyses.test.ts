/*
 * Exercises the analysis endpoints through a test server, from refusals and fees to rights and
 * hidden data. The tests share one server and its stored data, and the last one rewrites a user's
 * rules, so their order matters. Time isn't awaited: a stored sending time is moved back, and the
 * next request then finds the report due.
 */
import type { UserRules } from '#core/user/user-rules';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords } from '#local/deals/deal-records';
import { transactionRecords } from '#local/financial/transaction-records';
import { propertyRecords } from '#local/properties/property-records';
import { historyOf } from '#local/timeline/history';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { type AnalysisPage, type CfAnalysis, fillAnalysis } from '#leases/analysis';
import { analysisRecords } from './analysis-records.ts';
import { leaseRecords } from '../lease-records.ts';

const database = 'serra-azul';
let server: TestServer;
let bruno: TestClient;

beforeAll(async () => {
  server = await startTestServer();
  bruno = server.as('bruno');
});
afterAll(() => server.close());

/**
 * Builds an analysis that can be sent, from the first active lease's property and a contact
 * already stored. Each test overrides only the fields that it is about.
 */
function analysisOf(more: Partial<CfAnalysis> = {}): CfAnalysis {
  const { services } = server;
  const lease = leaseRecords(services).all(database, { status: 'active', stay: false })[0]!;
  const { db_id, name, values } = contactRecords(services).page(database, { search: 'caio ferreira' }).rows[0]!;
  const person = {
    db_id: String(db_id),
    contact_type: 'person',
    type: 'person',
    name,
    cpf: String(values['cpf']),
  } as CfAnalysis['suitors'][number]['suitor'];
  return fillAnalysis({
    name: 'Caio',
    lease_value: 3000,
    total_value: 3400,
    property: { db_id: String(lease.property_id), code: '', address: '' },
    suitors: [
      {
        action: 'POST',
        contact_id: String(db_id),
        contact_type: 'person',
        suitor_type: 'tenant',
        suitor: person,
        document_valid: true,
      },
    ],
    ...more,
  });
}

// Each case breaks one requirement, so the message shows which check refused it.
it.each<[string, Partial<CfAnalysis>]>([
  ['It is necessary to add the property', { property: null }],
  ['it is necessary to add at least one applicant', { suitors: [] }],
  ['The rental value must be more than zero', { lease_value: 0 }],
])('refuses to send what the provider would turn down: %s', async (message, more) => {
  expect((await bruno.post('/cf-analysis', analysisOf(more))).body).toEqual({ message });
  // The same incomplete data passes as a draft, because the requirements are checked only when an
  // analysis is sent.
  expect((await bruno.post<CfAnalysis>('/cf-analysis', analysisOf({ ...more, status: 'draft' }))).body.status).toBe(
    'draft',
  );
});

it('sends an analysis, books its fee once, and stores the report', async () => {
  const { services } = server;
  // Reads the booked fees afresh at each call, so that a second booking would show up as a second
  // number.
  const fees = (): number[] =>
    transactionRecords(services)
      .all(database)
      .filter((transaction) => transaction.source?.type === 'CFAnalysis')
      .map((transaction) => transaction.value);
  const { db_id, status } = (await bruno.post<CfAnalysis>('/cf-analysis', analysisOf())).body;
  // One person who hasn't been analyzed costs 29.9. The drafts of the earlier test booked nothing,
  // so this is the only fee.
  expect([status, fees()]).toEqual(['waiting_analysis', [29.9]]);
  expect((await bruno.delete(`/cf-analysis/${db_id}`)).status).toBe(400);
  // An outdated copy is neither charged again nor stored.
  expect((await bruno.post(`/cf-analysis/${db_id}`, analysisOf())).status).toBe(400);
  // Saving a draft over a waiting analysis changes its name only: the empty list of applicants is
  // ignored and the stored tenant stays.
  const stale = await bruno.post(`/cf-analysis/${db_id}`, analysisOf({ status: 'draft', name: 'Novo', suitors: [] }));
  expect(stale.body).toMatchObject({ status: 'waiting_analysis', name: 'Novo', suitors: [{ suitor_type: 'tenant' }] });

  // 61 seconds is just past the provider's delay of 60, so the next read stores the report.
  analysisRecords(services).update(database, db_id!, { sent_at: new Date(Date.now() - 61_000).toISOString() });
  const { body } = await bruno.get<CfAnalysis>(`/cf-analysis/${db_id}`);
  expect(body).toMatchObject({
    status: 'analysis_done',
    report: { simulated: true },
    suitors: [{ status: 'analyzed' }],
    user: { firstname: 'Bruno' },
  });
  expect(body.suitors[0]!.score_fc).toBeGreaterThan(0);
  expect(body.property!.owners).not.toEqual([]);
  // The history is kept per contact, so it is read through the applicant and not through the
  // analysis.
  const titles = historyOf(services, database, 'person', body.suitors[0]!.contact_id).map(
    (entry) => entry.details['title'],
  );
  // Sorted, so the check doesn't depend on which of the two entries is listed first.
  expect(titles.slice(0, 2).sort()).toEqual(['analysis_done', 'analysis_sent']);

  // The applicant comes back as "analyzed" and keeps that status, so sending the analysis again
  // costs nothing.
  await bruno.post(`/cf-analysis/${db_id}`, { ...body, status: 'reanalyze' });
  expect(fees()).toEqual([29.9]);
});

it('shows brokers their own analyses, and all of them to users with that right', async () => {
  // Collects the distinct first names of the creators on the first page of the list.
  const owners = async (person: string): Promise<unknown[]> => [
    ...new Set(
      (await server.as(person).get<AnalysisPage>('/cf-analysis?type=all&status=all')).body.analyses.map(
        (analysis) => analysis.user!.firstname,
      ),
    ),
  ];
  expect(await owners('bruno')).toEqual(['Bruno']);
  expect((await owners('ana')).length).toBeGreaterThan(1);
  // The list already leaves out the analyses of others; opening one directly by its id must fail
  // as well.
  const other = analysisRecords(server.services).all(database, { user: 'leticia-prado' })[0]!;
  expect((await bruno.get(`/cf-analysis/${other.db_id}`)).status).toBe(403);
  const { body } = await server.as('ana').get<AnalysisPage>('/cf-analysis?status=draft&order_by=name&sort_by=asc');
  expect(body.analyses.map(({ name }) => name).slice(0, 2)).toEqual(['André Kawasaki', 'Beatriz Nogueira']);
});

it('hides data of the linked property and deal that the user may not see, and keeps it when the user saves', async () => {
  const { services } = server;
  const place = ['rules', `${database}:bruno-nakamura`] as const;
  const rules = services.documents.get<UserRules>(...place)!;
  const stored = analysisRecords(services)
    .all(database)
    .find(({ deal }) => deal)!;
  // Remembers the real title and address, to compare them with the record after the save.
  const linked = { deal: stored.deal, property: { db_id: stored.property!.db_id, address: stored.property!.address } };
  const draft = analysisRecords(services).insert(database, { ...stored, status: 'draft', user: 'leticia-prado' });
  // Takes the property's links and the deal's user away, so that the rules set below decide what
  // is shown.
  propertyRecords(services).update(database, stored.property!.db_id, { links: [] });
  dealRecords(services).update(database, stored.deal!.deal_key, { user: 'leticia-prado' });
  // The user may still open and save the analyses of others, but not see the deals of others or
  // property addresses.
  services.documents.set(...place, {
    ...rules,
    analysis: { own: 'read_write_delete', other: 'read_write' },
    deal: { ...rules.deal, other: 'without_permission' },
    property: { ...rules.property, hide_property_address: true },
  });
  const { body } = await bruno.get<CfAnalysis>(`/cf-analysis/${draft.db_id}`);
  expect(body).toMatchObject({ deal: { title: '' }, property: { address: '' } });
  // Sends the blanked title and address back, as a client would that saves what it was shown.
  expect((await bruno.post(`/cf-analysis/${draft.db_id}`, { ...body, name: 'Novo' })).status).toBe(200);
  expect(analysisRecords(services).get(database, draft.db_id)).toMatchObject({ name: 'Novo', ...linked });
});
