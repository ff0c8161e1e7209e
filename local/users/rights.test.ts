/*
 * Tests that each access rule decides what a user may read, change and delete. Sofia makes all the
 * requests: before each round her stored rules are replaced with full rights except for the one
 * rule under test, and the answers are compared with the table of levels. Rules about single
 * records get a fresh copy of a demo record with a chosen owner, while rules about a whole area
 * are tried on its list and on an id that need not exist. The last test covers contact searches by
 * a user who may see leads only.
 */
import type { RuleLevel, UserRules } from '#core/user/user-rules';
import { calendarRecords } from '#local/calendar/calendar-records';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords } from '#local/deals/deal-records';
import { documentRecords } from '#local/documents/document-records';
import { analysisRecords } from '#local/leases/analyses/analysis-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { Collection, Stored } from '#local/store/collection';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { rulePresets } from './rule-presets.ts';

const AGENCY = 'serra-azul';
const SOFIA = 'sofia-camargo';
const THIAGO = 'thiago-barreto';

let server: TestServer;
let sofia: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  sofia = server.as('sofia');
});
afterAll(() => server.close());

/** Whether a user may read, change and delete at each level. */
const ALLOWED: [RuleLevel, boolean[]][] = [
  ['without_permission', [false, false, false]],
  ['read', [true, false, false]],
  ['read_write', [true, true, false]],
  ['read_write_delete', [true, true, true]],
];

/** Gives Sofia this level for one rule and every other right. */
function giveSofia(area: keyof UserRules, rule: string, level: RuleLevel): void {
  // Starts from the manager's full rights, so a refusal can only come from the rule under test.
  // The preset is copied and not changed, and the stored rules are replaced as a whole, which also
  // removes the level from the previous round.
  const all = rulePresets['manager']!;
  const rules = { ...all, [area]: { ...(all[area] as object), [rule]: level } };
  server.services.documents.set('rules', `${AGENCY}:${SOFIA}`, rules);
}

/**
 * The requests run one after another with the deletion last, as the record must still exist for
 * the other two. Only a refusal counts as false, found by status 403 or by the message in the
 * body. Other failures count as allowed, such as a 404 for an id that does not exist.
 */
async function mayDo(read: string, write: string, remove: string, body: object): Promise<boolean[]> {
  const answers = [await sofia.get(read), await sofia.post(write, body), await sofia.delete(remove)];
  return answers.map(({ status, body }) => status !== 403 && !JSON.stringify(body).includes('User has no permission'));
}

/** Stores a changed copy of a demo record. */
function copy<T extends Stored>(records: Collection<T>, like: object, changes: object): string | number {
  // The copy must not carry over the id and the code of the original. At least one demo record has
  // to match, or the test fails here.
  const { db_id: _id, code: _code, ...record } = records.all(AGENCY, like as never)[0]!;
  return records.insert(AGENCY, { ...record, values: {}, ...changes } as never).db_id;
}

/**
 * Stores a record that belongs to the given owner and returns its id. An empty owner stands for a
 * record without anyone in charge.
 */
type Put = (services: Services, owner: string) => string | number;
/**
 * The list of people it is shared with is emptied, so that Sofia gets no access besides the one
 * her rule gives.
 */
const contact =
  (type: string, isPrivate = false): Put =>
  (services, manager) =>
    copy(contactRecords(services), { type: 'person' }, { type, manager, shared: [], private: isPrivate });
/**
 * Without an owner there must be no link at all, because a link with an empty id would still be a
 * link.
 */
const property: Put = (services, owner) => {
  const links = owner ? [{ contact_id: owner, contact_type: 'user', link_type: 'listing broker' }] : [];
  return copy(propertyRecords(services), {}, { links });
};
/**
 * Commissions and presented properties are emptied, since they could tie other users to the deal
 * than the one given.
 */
const deal: Put = (services, user) =>
  copy(dealRecords(services), { status: 'in progress' }, { user, commissions: [], properties_presented: [] });
const document: Put = (services, user) => copy(documentRecords(services), {}, { user, status: 'draft' });
/**
 * The creator is replaced as well, or the appointment would still be tied to whoever made the demo
 * record.
 */
const appointment: Put = (services, user) => copy(calendarRecords(services), {}, { user, created_by: user });
const analysis: Put = (services, user) => copy(analysisRecords(services), {}, { user, status: 'draft' });

// Sofia is the one who asks, so the owner picks the rule: SOFIA tests 'own', THIAGO tests 'other',
// and an empty owner tests 'without_link'.
it.each<[area: keyof UserRules, rule: string, path: string, put: Put, owner: string, change: object]>([
  ['contact', 'own', 'person', contact('person'), SOFIA, { person: { firstname: 'Lia' } }],
  ['contact', 'other', 'person', contact('person'), THIAGO, { person: { firstname: 'Lia' } }],
  ['contact', 'without_link', 'person', contact('person'), '', { person: { firstname: 'Lia' } }],
  ['contact', 'other_private', 'person', contact('person', true), THIAGO, { person: { firstname: 'Lia' } }],
  ['lead', 'own', 'lead', contact('lead'), SOFIA, { lead: { firstname: 'Lia' } }],
  ['lead', 'other', 'lead', contact('lead'), THIAGO, { lead: { firstname: 'Lia' } }],
  ['lead', 'without_link', 'lead', contact('lead'), '', { lead: { firstname: 'Lia' } }],
  ['property', 'own', 'property', property, SOFIA, { property: { description: 'Sol' } }],
  ['property', 'other', 'property', property, THIAGO, { property: { description: 'Sol' } }],
  ['property', 'without_link', 'property', property, '', { property: { description: 'Sol' } }],
  ['deal', 'own', 'deal', deal, SOFIA, { deal: { title: 'Casa' } }],
  ['deal', 'other', 'deal', deal, THIAGO, { deal: { title: 'Casa' } }],
  ['document', 'own', 'document', document, SOFIA, { name: 'Recibo' }],
  ['document', 'other', 'document', document, THIAGO, { name: 'Recibo' }],
  ['calendar', 'own', 'calendar-item', appointment, SOFIA, { calendar_item: { title: 'Visita' } }],
  ['calendar', 'other', 'calendar-item', appointment, THIAGO, { calendar_item: { title: 'Visita' } }],
  ['analysis', 'own', 'cf-analysis', analysis, SOFIA, { name: 'Casa' }],
  ['analysis', 'other', 'cf-analysis', analysis, THIAGO, { name: 'Casa' }],
])('%s.%s decides what becomes of such a record', async (area, rule, path, put, owner, change) => {
  for (const [level, allowed] of ALLOWED) {
    // Each level needs a new record, because the round with the right to delete removes its own.
    // At 'read', for instance, the answers must be [true, false, false].
    const place = `/${path}/${put(server.services, owner)}`;
    giveSofia(area, rule, level);
    expect(await mayDo(place, place, place, change), level).toEqual(allowed);
  }
});

// These rules hold for a whole area, whoever owns a record. The id 0 is enough, as only a refusal
// counts and not whether something was found.
it.each<[area: keyof UserRules, rule: string, list: string, one: string]>([
  ['lease', 'lease_management', '/leases', '/lease/0'],
  ['lease', 'lease_management', '/contracts', '/contract/0'],
  ['lease', 'lease_management', '/invoices', '/invoice/0'],
  ['finances', 'finances', '/financial/transactions', '/financial/transaction/0'],
  ['finances', 'accounts_and_banks', '/financial/accounts?financial_account_page=true', '/financial/account/0'],
  ['deal_rotation', 'other', '/deal-rotation/0', '/deal-rotation/0'],
])('%s.%s decides about all of %s', async (area, rule, list, one) => {
  for (const [level, allowed] of ALLOWED) {
    giveSofia(area, rule, level);
    // At 'read_write' the usual result is [true, true, false], but for contracts it is [true,
    // true, true].
    const [reads, writes] = allowed;
    // Whoever may edit contracts may also delete them.
    const expected = list === '/contracts' ? [reads, writes, writes] : allowed;
    // The query belongs to reading alone. For writing,
    // '/financial/accounts?financial_account_page=true' becomes '/financial/accounts'.
    expect(await mayDo(list, list.replace(/\?.*/, ''), one, {}), level).toEqual(expected);
  }
});

it('lets users without access to contacts search for leads', async () => {
  const rules = rulePresets['manager']!;
  // Turns off each contact rule by name and leaves the lead rules at full rights.
  const none = Object.fromEntries(Object.keys(rules.contact!).map((rule) => [rule, 'without_permission']));
  server.services.documents.set('rules', `${AGENCY}:${SOFIA}`, { ...rules, contact: none });
  // Gives the distinct types among the contacts found, or the status if the search was refused.
  const kindsFor = async (asked: string): Promise<unknown> => {
    const { status, body } = await sofia.get<{ contacts: { contact_type: string }[] }>(
      `/contacts/search?search_type=name_begins_with&search_text=a${asked}`,
    );
    return status === 200 ? [...new Set(body.contacts.map((contact) => contact.contact_type))] : status;
  };
  // A search without a type is narrowed to leads instead of being refused. Asking for persons
  // outright gives 403.
  expect([await kindsFor('&contact_type=lead'), await kindsFor(''), await kindsFor('&contact_type=person')]).toEqual([
    ['lead'],
    ['lead'],
    403,
  ]);
  // Colleagues can still be found without access to contacts, but nothing other than users may
  // come back.
  const { body } = await sofia.get<{ contacts: { type: string }[] }>(
    '/realtors?search_type=name_begins_with&search_text=a',
  );
  expect(new Set(body.contacts.map(({ type }) => type))).toEqual(new Set(['user']));
  // The check for a known phone number may say that a contact exists and of which type, but must
  // not give away its name or other details.
  const known = await sofia.get<{ contact: object }>('/contacts/exists?field=phone_number&value=11984221706');
  expect(Object.keys(known.body.contact)).toEqual(['db_id', 'type']);
});
