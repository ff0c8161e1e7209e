/*
 * Checks the sentences that people get to read when the server fills in templates for leases,
 * sales, visits, invoices and proposals. Tests write records straight into the store, then ask for
 * the text over HTTP through `filled` and compare its plain words. They share one server and
 * mostly one `lease`, so they run in order on what earlier tests left behind. A `{{…}}` in an
 * expected text is a field that has to stay open because its value isn't known.
 */
import { wordsOf } from '#core/markup/words-of';
import { calendarRecords } from '#local/calendar/calendar-records';
import { contactLinks, contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { newContact } from '#local/contacts/new-contact';
import { contractRecords } from '#local/contracts/contract-records';
import { reserveRecords } from '#local/deals/reserves/reserve-records';
import { documentRecords } from '#local/documents/document-records';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { agencyDay } from '#local/settings/agency-day';
import { agreementTemplates } from './agreement-templates.ts';
import { startTestServer, type TestServer } from '#local/test-client';

const AGENCY = 'serra-azul';
let server: TestServer;
/**
 * Read once, before the first test. Tests take its ids from here, and also the old values that
 * they put back.
 */
let lease: StoredLease;
let id: Record<'rita' | 'joao' | 'firm' | 'bia' | 'blank', number>;

beforeAll(async () => {
  server = await startTestServer();
  const { services } = server;
  const add = (type: StoredContact['type'], name: string, values: StoredContact['values']): number =>
    contactRecords(services).insert(AGENCY, { ...newContact({}, type, ''), name, values }).db_id;
  const city = { address: 'Rua A, 1', city: 'Santos' };
  // The contacts differ where the wording does: women and a man for the gender of the nouns, a
  // firm with a CNPJ instead of a CPF, and `blank`, who has no gender, document or address, so
  // that those gaps show. The apostrophes and the "&" show whether names come through the HTML
  // unharmed.
  id = {
    rita: add('person', "Rita D'Ávila", { gender: 'Feminino', cpf: '11122233344', ...city }),
    joao: add('person', 'João Sá', { gender: 'Masculino', cpf: '55566677788', ...city }),
    firm: add('organization', 'Sá & Filhos Ltda.', { cnpj: '12345678000195', ...city }),
    bia: add('person', 'Bia Sá', { gender: 'Feminino', cpf: '99988877766', ...city }),
    blank: add('person', "Zé D'Arc", {}),
  };
  // Makes Bia the firm's representative, which the first contract below has to mention after the
  // firm's address.
  contactLinks(services).insert(AGENCY, { from: id.firm, to: id.bia, associate_type: 'representative' });
  lease = leaseRecords(services).all(AGENCY, { status: 'active', stay: false })[0]!;
});
afterAll(() => server.close());

/** Changes the agency's language while `write` runs. */
async function writtenIn<T>(language: string, write: () => Promise<T>, more: object = {}): Promise<T> {
  const { documents } = server.services;
  const { real_estate_data } = documents.get<{ real_estate_data: object }>('parameters', AGENCY)!;
  const regional_settings = { language, currency: 'BRL', country: 'BR' };
  // `more` can replace what the agency has stored, such as its legal information, but not the
  // language, which comes after it.
  documents.update('parameters', AGENCY, { real_estate_data: { ...real_estate_data, ...more, regional_settings } });
  try {
    // The `await` matters: without it, `finally` would put the old language back before the text
    // is written.
    return await write();
  } finally {
    // Runs even if `write` fails, so one failing test doesn't leave the others with a foreign
    // language.
    documents.update('parameters', AGENCY, { real_estate_data });
  }
}

/**
 * Always asks as Ana, so her rights apply and she is the broker of new texts. The answer is HTML;
 * only its words are kept, so a change in markup alone doesn't fail a test.
 */
const filled = async (template: string, transform_link: object): Promise<string> => {
  const { body } = await server.as('ana').post<{ body: string }>(`/text-template/${template}/transformed`, {
    transform_link,
  });
  return wordsOf(body.body);
};

const term = { start_at: '2026-03-01', end_at: '2029-02-28', duration: 3, duration_type: 'year' };
/**
 * Keeps the other fields of the guarantee but empties `details`. It reads `lease`, so call it only
 * once `beforeAll` has run.
 */
const guarantee = (sponsors: number[]): Partial<StoredLease> => ({
  guarantee: { ...lease.guarantee, guarantee_type: 'guarantor', sponsors, details: {} },
});

// The changes are functions because this table is built before `beforeAll` has set `id` and
// `lease`. In the first case, two women give the feminine plural "Locadoras", while João and the
// firm give "Locatários". In the second, a duration of 1 gives the singular "mês", and a tenant of
// unknown gender gives "Locatário(a)".
it.each<[name: string, template: string, () => Partial<StoredLease>, says: string[]]>([
  [
    'two of each, for years, due on the last day',
    agreementTemplates.residential_guarantor,
    () => ({
      ...term,
      due_day: 'last_day_of_the_month',
      owners: [id.rita, id.bia].map((one) => ({ id: one, percentage: 50 })),
      tenants: [id.joao, id.firm].map((one, i) => ({ id: one, payer: !i })),
      ...guarantee([id.bia]),
    }),
    [
      "Locadoras: Rita D'Ávila, CPF 111.222.333-44, residente em Rua A, 1, Santos; Bia Sá, CPF 999.888.777-66, residente em Rua A, 1, Santos.",
      'Locatários: João Sá, CPF 555.666.777-88, residente em Rua A, 1, Santos; Sá & Filhos Ltda., CNPJ 12.345.678/0001-95, com sede em Rua A, 1, Santos, representada por Bia Sá, CPF 999.888.777-66.',
      'Fiadora: Bia Sá, CPF 999.888.777-66, residente em Rua A, 1, Santos.',
      'A locação é feita por 3 anos, de 01/03/2026 a 28/02/2029.',
      'vence no dia último de cada mês.',
      'A fiança é prestada por Bia Sá.',
      'Serra Azul Negócios Imobiliários Ltda., CNPJ 12.345.678/0001-95, administra esta locação.',
    ],
  ],
  [
    'nothing filled in',
    agreementTemplates.residential,
    () => ({
      ...term,
      duration: 1,
      duration_type: 'month',
      owners: [{ id: id.joao, percentage: 100 }],
      tenants: [{ id: id.blank, payer: true }],
      ...guarantee([]),
    }),
    [
      'Locador: João Sá, ',
      "Locatário(a): Zé D'Arc, CPF {{CPF de Zé D'Arc}}, residente em {{endereço de Zé D'Arc}}.",
      'Fiador(a): {{Fiador(a)}}.',
      'por 1 mês, de',
    ],
  ],
])('writes a contract for %s', async (_, template, changes, says) => {
  // Nothing undoes this update: the tests that follow find the lease as the last case left it,
  // with João as landlord and `blank` as tenant.
  const stored = leaseRecords(server.services).update(AGENCY, lease.db_id, changes())!;
  const text = await filled(template, {
    lease: { db_id: String(stored.db_id) },
    property: { db_id: stored.property_id },
  });
  for (const words of says) expect(text).toContain(words);
});

// The expected words reach from "por mês" to "e vence", so a leftover comma or half a clause
// between them would fail too.
it.each([
  [{ name: 'IPCA', db_id: '2' }, 'por mês, com reajuste a cada doze meses pelo IPCA, e vence'],
  [{ name: 'without_readjustment', db_id: null }, 'por mês, sem reajuste anual, e vence'],
])('promises only the readjustment that was agreed: %j', async (annual_readjustment, says) => {
  leaseRecords(server.services).update(AGENCY, lease.db_id, { annual_readjustment });
  expect(await filled(agreementTemplates.residential, { lease: { db_id: String(lease.db_id) } })).toContain(says);
});

it.each([
  [{ fine_charge: true, interest_charge: true }, 'são cobrados com multa de 10% e juros de 0,033% ao dia.'],
  [{ fine_charge: false, interest_charge: true }, 'são cobrados com juros de 0,033% ao dia.'],
  [{ fine_charge: false, interest_charge: false }, 'são cobrados sem multa nem juros.'],
])('agrees on what late payments are charged: %j', async (changes, says) => {
  // Both percentages are stored in each case, so only the two flags decide. With both off, neither
  // 10% nor 0,033% may appear.
  const percents = { fine_percent_late_payment: 10, interest_percent_late_payment: 0.033 };
  leaseRecords(server.services).update(AGENCY, lease.db_id, { ...percents, ...changes });
  expect(await filled(agreementTemplates.residential, { lease: { db_id: String(lease.db_id) } })).toContain(says);
});

it('gives a stay one price, and no due day in each month', async () => {
  const stay = leaseRecords(server.services).all(AGENCY, { stay: true })[0]!;
  const link = { lease: { db_id: String(stay.db_id) } };
  // The same `value` that is a monthly rent in other leases is here the price of the whole stay:
  // 1550 becomes "R$ 1.550,00 por toda a estadia".
  leaseRecords(server.services).update(AGENCY, stay.db_id, { value: 1550 });
  expect(await filled(agreementTemplates.residential, link)).toContain(
    'O aluguel é de R$ 1.550,00 por toda a estadia.',
  );
  // This text speaks of a due day in each month, which a stay doesn't have, so the field has to
  // stay open.
  expect(await filled('locacao-boas-vindas', link)).toContain('vence no dia {{locacao.vencimento}}');
  // A rent of 0 counts as not filled in; the text must not promise "R$ 0,00".
  leaseRecords(server.services).update(AGENCY, stay.db_id, { value: 0 });
  expect(await filled(agreementTemplates.residential, link)).toContain('O aluguel é de {{locacao.aluguel}} por toda');
});

it('fills in the price of a sale, not an installment', async () => {
  const sale = contractRecords(server.services)
    .all(AGENCY)
    .find(({ contract_type }) => contract_type === 'sale')!;
  // Both amounts are set, so the test fails if the text takes the monthly 56,200 instead of the
  // full 2,248,000.
  contractRecords(server.services).update(AGENCY, sale.db_id, { value: 2_248_000, monthly_value: 56_200 });
  expect(await filled('contrato-renovacao', { contract: { db_id: String(sale.db_id) } })).toContain('R$ 2.248.000,00');
});

it('fills in only a real CNPJ as such, and fills in English texts in English', async () => {
  // Chosen for their English forms: 9000 has to become "R$9,000.00", and the day "22" has to
  // become "22nd", not "22th".
  leaseRecords(server.services).update(AGENCY, lease.db_id, {
    guarantee: { ...lease.guarantee, guarantee_type: 'bail', details: { value: 9000 } },
    due_day: '22',
  });
  const link = { lease: { db_id: String(lease.db_id) }, property: { db_id: lease.property_id } };
  // Replaces the agency's legal information with a CRECI number alone. That isn't a CNPJ, so
  // `{{imobiliaria.documento}}` stays open instead of showing the wrong number.
  const text = await writtenIn('en', () => filled(agreementTemplates.residential, link), {
    legal_information: [{ name: 'CRECI', value: '28.114-J', company_type: 'all' }],
  });
  expect(text).toContain('The lease is made with a deposit of R$9,000.00.');
  expect(text).toContain('is due on the 22nd of each month');
  // The day isn't fixed by the test, so only its English form is checked, as in ", March 1, 2026."
  expect(text).toMatch(/, [A-Z][a-z]+ \d+, \d{4}\./);
  expect(text).toContain('Ltda., {{imobiliaria.documento}}, manages');
});

it('names the landlords of a lease that is over, not those who have bought the home since', async () => {
  const link = { lease: { db_id: String(lease.db_id) }, property: { db_id: String(lease.property_id) } };
  const { status, owners } = lease;
  const former = [{ id: id.rita, percentage: 100 }];
  // Only the lease gets Rita as its landlord; the property keeps its owners. A greeting to her
  // therefore shows that an ended lease goes by its own list.
  leaseRecords(server.services).update(AGENCY, lease.db_id, { status: 'ended', owners: former });
  expect(await filled('imovel-atualizacao-proprietario', link)).toContain("Olá, Rita D'Ávila!");
  // The lease has to be active again, since the last test finds its leases by that status and
  // skips the first.
  leaseRecords(server.services).update(AGENCY, lease.db_id, { status, owners });
});

it("names all owners and tenants in a document's own words, and the day on which the lease ended", async () => {
  const { services } = server;
  // The sentence has its own "CPF" before the landlords' numbers and none before the tenants', so
  // the values have to come without a label.
  const body = [
    'Eu, {{proprietario.nome}}, CPF {{proprietario.documento}}, recebo as chaves de {{cliente.nome}}',
    '({{cliente.documento}}) em {{locacao.fim}}.',
  ].join(' ');
  const text_template = { title: 'Entrega', body, group_name: 'lease' };
  const { db_id } = (await server.as('ana').post<{ db_id: string }>('/text-templates', { text_template })).body;
  const { termination } = lease;
  // By its term the lease would run until 28/02/2029, but it was canceled and the tenants moved
  // out on 31/08/2027, so `locacao.fim` has to give the earlier day.
  leaseRecords(services).update(AGENCY, lease.db_id, {
    ...term,
    status: 'canceled',
    termination: { ...termination, move_out_date: '2027-08-31' },
    owners: [id.rita, id.bia].map((one) => ({ id: one, percentage: 50 })),
    tenants: [id.joao, id.blank].map((one, i) => ({ id: one, payer: !i })),
  });
  const link = { lease: { db_id: String(lease.db_id) } };
  expect(await filled(db_id, { ...link, document: { db_id: '', name: 'Entrega' } })).toBe(
    "Eu, Rita D'Ávila e Bia Sá, CPF 111.222.333-44 e 999.888.777-66, recebo as chaves de João Sá e Zé D'Arc (555.666.777-88 e {{CPF de Zé D'Arc}}) em 31/08/2027.",
  );
  // The same template without `document` in the link is a message, not a document: it names just
  // the first landlord and the first tenant.
  expect(await filled(db_id, link)).toContain("Eu, Rita D'Ávila, CPF 111.222.333-44, recebo as chaves de João Sá (");
  leaseRecords(services).update(AGENCY, lease.db_id, { status: 'active', termination, owners: null });
});

it("keeps the broker of a colleague's draft", async () => {
  const { services } = server;
  const text_template = { title: 'Visita', body: 'Corretor: {{corretor.nome}}', group_name: 'lease' };
  const { db_id } = (await server.as('ana').post<{ db_id: string }>('/text-templates', { text_template })).body;
  // Takes a document that belongs to Bruno, while Ana is the one who asks for the text.
  const [draft] = documentRecords(services)
    .all(AGENCY)
    .filter(({ user }) => user === 'bruno-nakamura');
  // Bruno stays the broker of his own draft, whoever opens it. The second link doesn't point to
  // that draft, so Ana is named.
  expect(await filled(db_id, { document: { db_id: String(draft!.db_id), name: 'Visita' } })).toMatch(/: Bruno/);
  expect(await filled(db_id, { document: { db_id: '', name: 'Visita' } })).toMatch(/: Ana/);
});

it('fills in a known new rent, both prices, and the first day of a stay in local time', async () => {
  const { services } = server;
  const link = { lease: { db_id: String(lease.db_id) }, property: { db_id: String(lease.property_id) } };
  const readjusted = async (changes: Partial<StoredLease>): Promise<string> => {
    // Clears the agreed index, so that the new rent can come only from `readjustments`. With none,
    // the field stays open; with 5% on 2000, dated today, the text says "R$ 2.100,00".
    leaseRecords(services).update(AGENCY, lease.db_id, { annual_readjustment: { name: '', db_id: null }, ...changes });
    return filled('locacao-reajuste', link);
  };
  expect(await readjusted({ readjustments: [] })).toContain('passa a {{locacao.novo_aluguel}}');
  const change = { day: agencyDay(), index: 'IPCA', percent: 5, from: 2000, to: 2100 };
  expect(await readjusted({ readjustments: [change] })).toContain('passa a R$ 2.100,00');

  const prices = { sale_value: 1_690_000, rental_value: 7800, vacation_rental: false };
  // The prices stay the same and only the status changes: a home that is already rented is offered
  // for sale alone.
  for (const [status, says] of [
    ['available', 'por R$ 1.690.000,00 ou R$ 7.800,00 por mês.'],
    ['rented', 'por R$ 1.690.000,00.'],
  ] as const) {
    propertyRecords(services).update(AGENCY, lease.property_id!, { ...prices, status });
    expect(await filled('imovel-atualizacao-proprietario', link)).toContain(says);
  }

  // Any pending invoice with a payer will do, so amount and due day are matched by their form, not
  // their value.
  const owed = invoiceRecords(services)
    .all(AGENCY, { status: 'pending' })
    .find(({ payer }) => payer)!;
  const contacts = [{ type: 'person', db_id: String(owed.payer) }];
  const invoice = await filled('fatura-disponivel', { contacts });
  expect(invoice).toMatch(/A fatura de R\$ [\d.]+,\d\d vence em \d\d\/\d\d\/\d{4}/);
  // Keeps only the path of the link and opens it without a login, as the reader of the message
  // would. It has to lead straight to the PDF.
  const [, address] = /por aqui: https?:\/\/[^/]+(\S+)/.exec(invoice)!;
  expect((await server.app.inject(address!)).headers['content-type']).toBe('application/pdf');
  const visit = calendarRecords(services)
    .all(AGENCY, { kind: 'visit' })
    .find(({ properties }) => properties.length)!;
  const home = propertyRecords(services).get(AGENCY, visit.properties[0]!.id)!;
  // The state decides the time zone. Amazonas is four hours behind UTC, so 20:00 UTC is 16:00
  // there, while São Paulo's time would give 17:00.
  propertyRecords(services).update(AGENCY, home.db_id, { state: 'AM' });
  calendarRecords(services).update(AGENCY, visit.db_id, { initial_date: '2026-03-02T20:00:00.000Z' });
  const reminder = await filled('whatsapp-visita', { visit: { db_id: String(visit.db_id) } });
  expect(reminder).toContain(`*Endereço:* ${home.address}`);
  expect(reminder).toContain('16:00');

  const offer = reserveRecords(services)
    .all(AGENCY)
    .find(({ proposal, deal_id }) => proposal && deal_id)!;
  const accepted = (): Promise<string> =>
    filled('negocio-proposta-aceita', { deal: { deal_key: String(offer.deal_id) } });
  // Two active proposals for one deal: the newer one, of 1300, counts. Once the older one has won
  // the deal, its 1234 counts instead, whatever its age.
  reserveRecords(services).update(AGENCY, offer.db_id, { status: 'active', value: 1234 });
  const now = new Date().toISOString();
  const { code: _, ...content } = offer;
  reserveRecords(services).insert(AGENCY, { ...content, status: 'active', value: 1300, created_at: now });
  expect(await accepted()).toContain('a proposta de R$ 1.300,00 foi aceita');
  reserveRecords(services).update(AGENCY, offer.db_id, { status: 'deal_win' });
  expect(await accepted()).toContain('a proposta de R$ 1.234,00 foi aceita');

  // 01:00 UTC on March 11 is still 22:00 on March 10 in São Paulo, so the text has to give the
  // earlier day.
  leaseRecords(services).update(AGENCY, lease.db_id, { start_at: '2026-03-11T01:00:00.000Z' });
  expect(await filled('locacao-boas-vindas', link)).toContain('começou em 10/03/2026');
});

// These compare the whole text, so stray spaces, commas or empty brackets fail as well. Without a
// neighborhood, the first text falls back to "Apartamento em Santos". A missing rental value and a
// rent of 0 leave their fields open instead of showing a price of zero.
it.each<[language: string, template: string, changes: Partial<StoredProperty>, text: string]>([
  [
    'pt-BR',
    'apresentacao-imovel',
    { neighborhood: '' },
    "Olá, Zé D'Arc! Encontrei um imóvel com o que você procura: Apartamento em Santos. Quer visitar nesta semana? Responda com o melhor dia e horário. Ana Martins (11) 98114-2050",
  ],
  [
    'pt-BR',
    'whatsapp-locacao-online',
    { rental_value: null },
    "Olá, Zé D'Arc! O imóvel em *Gonzaga* está liberado para você alugar pela internet. Valor: {{imovel.valor_aluguel}} por mês.",
  ],
  [
    'en',
    'whatsapp-imoveis',
    {},
    "Hello, Zé D'Arc! I picked these properties for you: Apartment · Gonzaga, Santos · R$1,690,000.00 · R$7,800.00 a month (code 1) https://www.serraazul.exemplo/compartilhado/1 Which one would you like to visit?",
  ],
  [
    'en',
    'locacao-boas-vindas',
    {},
    "Hello, Zé D'Arc! Your lease 1 began on March 1, 2026. The rent of {{locacao.aluguel}} is due on the last day of each month. For repairs, call (11) 3062-9000.",
  ],
])('reads well in %s: %s', async (language, template, changes, text) => {
  const { services } = server;
  const place = { address: 'Rua A, 1', neighborhood: 'Gonzaga', city: 'Santos', property_type: 'Apartamento' };
  const prices = { sale_value: 1_690_000, rental_value: 7800, vacation_rental: false, status: 'available' } as const;
  // `changes` comes last, so a case can empty a field that `place` or `prices` has just filled.
  propertyRecords(services).update(AGENCY, lease.property_id!, { ...place, ...prices, ...changes });
  // The firm comes first and pays, but the link names `blank`, so the greeting must go to the
  // contact in the link and not to the first tenant.
  const tenants = [id.firm, id.blank].map((one, i) => ({ id: one, payer: !i }));
  leaseRecords(services).update(AGENCY, lease.db_id, {
    ...term,
    ...{ tenants, value: 0, due_day: 'last_day_of_the_month' },
  });
  const link = {
    // The second tenant, who doesn't pay.
    contacts: [{ type: 'person', db_id: String(id.blank) }],
    lease: { db_id: String(lease.db_id) },
    property: { db_id: String(lease.property_id) },
  };
  expect(await writtenIn(language, () => filled(template, link))).toBe(text);
});

it('waits for the home before it writes to a tenant of several', async () => {
  const records = leaseRecords(server.services);
  // Skips the first lease, which the other tests share, and needs at least two more that are
  // active.
  const [, one, other] = records.all(AGENCY, { status: 'active', stay: false });
  const tenants = [{ id: id.bia, payer: true }];
  records.update(AGENCY, one!.db_id, { tenants, due_day: '7' });
  const link = { contact: { contact_id: String(id.bia), contact_type: 'person' } };
  expect(await filled('locacao-boas-vindas', link)).toContain('vence no dia 7 de');
  // Bia now rents two homes, with rent due on the 7th and the 21st. The contact alone no longer
  // tells which lease is meant, so the day stays open until the link names a property.
  records.update(AGENCY, other!.db_id, { tenants, due_day: '21' });
  expect(await filled('locacao-boas-vindas', link)).toContain('vence no dia {{locacao.vencimento}} de');
  const properties = [{ db_id: String(other!.property_id) }];
  expect(await filled('locacao-boas-vindas', { ...link, properties })).toContain('vence no dia 21 de');
});
