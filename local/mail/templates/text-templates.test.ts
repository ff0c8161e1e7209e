/*
 * Tests text templates through the REST API of a test server, and the filling functions and
 * default texts directly. The cases cover who sees which texts, how a product text is changed and
 * restored, and which linked records may supply values. One server runs for the whole file, so
 * what a test changes stays for those after it, such as a contact made private. Records are mostly
 * picked from the demo data by name or by a condition, so the tests depend on that data.
 */
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords } from '#local/deals/deal-records';
import { documentRecords } from '#local/documents/document-records';
import { propertyRecords } from '#local/properties/property-records';
import { type Answer, startTestServer, type TestServer } from '#local/test-client';
import type {
  TextTemplate,
  TextTemplateFieldGroups,
  TextTemplateListReply,
  TextTemplateSearchReply,
} from '#mail/text-template';
import { defaultTemplates } from './default-templates.ts';
import { englishTemplates } from './english-templates.ts';
import { fieldsFor, fillText, valuesFor } from './template-fields.ts';
import { textTemplate } from './text-templates.ts';

const AGENCY = 'serra-azul';
let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

/**
 * Reads the groups as the given user. The third argument switches to another agency, which some
 * tests need because the agency's account type also decides what is shown.
 */
const groups = async (
  who: string,
  group: string,
  database = AGENCY,
): Promise<TextTemplateListReply['text_templates']> =>
  (await server.as(who, database).get<TextTemplateListReply>(`/text-templates?group=${group}`)).body.text_templates;
const read = async (who: string, id: string): Promise<TextTemplate> =>
  (await server.as(who).get<TextTemplate>(`/text-template/${id}`)).body;

// Values are escaped for HTML here. A blank value takes the comma next to it along: with no
// district, "em {{imovel.bairro}}, {{imovel.cidade}}." becomes "em Santos.", and with no city "em
// Gonzaga.". After a label such as "Valor:" the field stays visible instead, so that the gap is
// noticed. The last row checks that a name which every object inherits, such as `constructor`,
// isn't taken for a value.
it.each([
  ['Olá, {{cliente.nome}}!', { 'cliente.nome': 'Ana & Bia' }, 'Olá, Ana &amp; Bia!'],
  ['em {{imovel.bairro}}, {{imovel.cidade}}.', { 'imovel.bairro': '', 'imovel.cidade': 'Santos' }, 'em Santos.'],
  ['em {{imovel.bairro}}, {{imovel.cidade}}.', { 'imovel.bairro': 'Gonzaga', 'imovel.cidade': '' }, 'em Gonzaga.'],
  ['Ana<br>{{ corretor.telefone }}</p>', { 'corretor.telefone': '' }, 'Ana<br></p>'],
  [
    'Valor: {{imovel.valor_aluguel}} por mês',
    { 'imovel.valor_aluguel': '' },
    'Valor: {{imovel.valor_aluguel}} por mês',
  ],
  ['{{constructor}}', {}, '{{constructor}}'],
])('fills %s', (text, values, filled) => expect(fillText(text, values, true)).toBe(filled));

// In emails an empty address is replaced by the district, so the text reads "em Gonzaga, Santos.".
// In `digital_real_estate` the field stays in the text, so the missing address can't be overlooked
// before signing.
it.each([
  ['emails', 'em Gonzaga, Santos.'],
  ['digital_real_estate', 'em {{imovel.endereco}}, Santos.'],
] as const)('shows each blank in what is signed: %s', (group, filled) => {
  const values = valuesFor(group, { 'imovel.endereco': '', 'imovel.bairro': 'Gonzaga', 'imovel.cidade': '' });
  expect(fillText('em {{imovel.endereco}}, Santos.', values, true)).toBe(filled);
});

// Collects the parameters that `fieldsFor` offers for a template's group and looks for each
// `{{…}}` of the Portuguese and English texts among them. The match is exact, braces included, so
// a misspelt field or one of another group fails. The title is passed as the message, to show
// which text is wrong.
it("uses only fields of their group in the product's texts", () => {
  for (const { key, group_name, ...texts } of defaultTemplates) {
    const english = englishTemplates[key]!;
    // `fieldsFor` returns the fields in named sections, which are flattened into one list of
    // parameters.
    const offered = Object.values<TextTemplateFieldGroups[string]>(fieldsFor(group_name)).flatMap((fields) =>
      fields.map((field) => field.text_template_parameter),
    );
    for (const { title, body } of [texts, english])
      for (const [parameter] of `${title} ${body}`.matchAll(/\{\{[^}]*\}\}/g))
        expect(offered, title).toContain(parameter);
  }
});

it('returns the groups that the user may see, and always the requested one', async () => {
  expect(Object.keys(await groups('ana', 'system'))).toEqual(
    expect.arrayContaining(['system', 'emails', 'lease', 'digital_real_estate']),
  );
  // The broker isn't an administrator, so the requested `system` group comes back with empty
  // lists, while `lease`, which was not requested, is left out.
  const ofBruno = await groups('bruno', 'system');
  expect(ofBruno.system).toEqual({ templates: [], shared_templates: [] });
  expect(Object.keys(ofBruno)).not.toContain('lease');
  expect(Object.keys(await groups('ana', 'emails', 'porto-servicos'))).not.toContain('property');
  // Hiding whole groups isn't enough for an agency without properties: groups it does see, such as
  // `emails`, also contain texts about homes, and these must be missing too.
  expect(JSON.stringify(await groups('ana', 'emails', 'porto-servicos'))).not.toMatch(/visita|imóvel/i);
});

// The private text is in its owner's list. The broker's shared list must equal a single other
// title, so a private text that leaked into it would fail the test.
it('shows private texts only to their owner', async () => {
  const titles = async (who: string): Promise<string[][]> => {
    const { templates, shared_templates } = (await groups(who, 'emails')).emails!;
    return [templates, shared_templates].map((list) => list.map((template) => template.title));
  };
  const [[own], [_, shared]] = [await titles('ana'), await titles('bruno')];
  expect(own).toContain('Rendimento para investidores');
  expect(shared).toEqual(['Avaliação gratuita do seu imóvel']);
  // The search is in capitals and without accents, yet must find "Avaliação gratuita", as both
  // sides are folded before they are compared.
  const found = await server
    .as('bruno')
    .get<TextTemplateSearchReply>('/text-templates/search?search_text=AVALIACAO%20gratuita');
  expect(found.body.text_templates.map((template) => template.group_name)).toEqual(['emails']);
});

it("changes and restores the product's texts, but doesn't delete them", async () => {
  const ana = server.as('ana');
  const before = await read('ana', 'retorno-visita');
  expect(before).toMatchObject({ user: { name: 'Kavori' }, template_default_id: 'retorno-visita' });
  // Sends the whole template back as a client would. Its user has an empty id, which isn't the
  // administrator's uid, so the text remains the product's, as the next check shows.
  await ana.post('/text-template/retorno-visita', { text_template: { ...before, title: 'E então?' } });
  expect(await read('bruno', 'retorno-visita')).toMatchObject({ title: 'E então?', user: { name: 'Kavori' } });
  expect((await ana.delete('/text-template/retorno-visita')).status).toBe(403);
  await ana.post('/text-template/retorno-visita/restore');
  // After restoring, the answer must equal the first one in full, not just in its title.
  expect(await read('ana', 'retorno-visita')).toEqual(before);

  // The copy still carries `template_default_id`, but creating ignores it. That is why its owner
  // can delete it with 200, while the product's text answered 403.
  const made = { ...before, title: 'Meu', user: { db_id: 'bruno-nakamura', name: '' }, private: true };
  const { body } = await server.as('bruno').post<{ db_id: string }>('/text-templates', { text_template: made });
  // Even an administrator gets 404 for another user's private text.
  expect((await ana.get(`/text-template/${body.db_id}`)).status).toBe(404);
  expect((await server.as('bruno').delete(`/text-template/${body.db_id}`)).status).toBe(200);
  expect(
    (await server.as('bruno').post('/text-templates', { text_template: { ...made, group_name: 'system' } })).status,
  ).toBe(403);
});

it('fills in texts only from records that the user may read', async () => {
  const helena = contactRecords(server.services).page(AGENCY, { search: 'Helena Prado' }).rows[0]!;
  const home = propertyRecords(server.services).page(AGENCY, { search: 'Capote Valente 432' }).rows[0]!;
  const transform = (who: string, link: object): Promise<Answer<TextTemplate>> =>
    server.as(who).post('/text-template/apresentacao-imovel/transformed', { transform_link: link, group: 'emails' });
  const link = { contacts: [{ type: 'person', db_id: String(helena.db_id) }], property: { db_id: String(home.db_id) } };
  // The broker may read both the contact and the home at this point, so the greeting and the
  // description are filled in.
  expect((await transform('bruno', link)).body.body).toContain(
    'Olá, Helena!</p><p>Encontrei um imóvel com o que você procura: Apartamento em Pinheiros, São Paulo.',
  );
  // Has to follow the first request: the same link is sent again, and now that the contact is
  // private the broker gets the field itself instead of the name.
  contactRecords(server.services).update(AGENCY, helena.db_id, { private: true });
  expect((await transform('bruno', link)).body.body).toContain('{{cliente.primeiro_nome}}');
});

// Clients may link several contacts at once, among them the owner of the home. The text must greet
// the customer, whichever comes first in the list.
it('greets the customer of the deal or of the home, not its owner', async () => {
  const { services } = server;
  const deal = dealRecords(services)
    .all(AGENCY)
    .find(({ contact_id }) => contact_id && contactRecords(services).get(AGENCY, contact_id)?.type === 'person')!;
  // The home's owners must not include the deal's contact, or the expected names couldn't be told
  // apart. `owners.length` is needed because `every` is also true for an empty list.
  const home = propertyRecords(services)
    .all(AGENCY)
    .find(({ owners }) => owners.length && owners.every(({ id }) => id !== deal.contact_id))!;
  const person = (id: number | null): object => ({ type: 'person', db_id: String(id) });
  const owner = home.owners[0]!.id;
  const greeted = async (link: object): Promise<string> => {
    const transform_link = { property: { db_id: String(home.db_id) }, ...link };
    const { body } = await server
      .as('ana')
      .post<TextTemplate>('/text-template/negocio-proposta-aceita/transformed', { transform_link });
    // Takes the name between "Olá, " and the next exclamation mark. A text without such a greeting
    // makes the test fail here.
    return /Olá, ([^!]*)!/.exec(body.body)![1]!;
  };
  const nameOf = (id: number | null): string => {
    const { firstname, name } = contactRecords(services).get(AGENCY, id!)!;
    return firstname || name;
  };
  const [customer, other] = [nameOf(deal.contact_id), nameOf(owner)];
  const contacts = [person(owner), person(deal.contact_id)];
  const about = { deal: { deal_key: String(deal.db_id) } };
  // With the deal linked, its contact is greeted. Without the deal, the home's owner is passed
  // over for the other contact. If only the owner is linked, the owner is greeted even though the
  // deal has another contact, so the deal doesn't add a contact that wasn't linked.
  expect([
    await greeted({ contacts, ...about }),
    await greeted({ contacts }),
    await greeted({ contacts: [person(owner)], ...about }),
  ]).toEqual([customer, customer, other]);
});

// The same link gives two results: the administrator gets the document's name, and the broker, who
// may not read it, sees the unfilled field.
it("fills in a document's name for those who may read it", async () => {
  const document = documentRecords(server.services).all(AGENCY, { user: 'ana-martins' })[0]!;
  const transform_link = { document: { db_id: String(document.db_id) }, properties: [] };
  const filled = async (who: string): Promise<string> =>
    (
      await server
        .as(who)
        .post<TextTemplate>('/text-template/whatsapp-documento-solicitado/transformed', { transform_link })
    ).body.body;
  expect(await filled('ana')).toContain(`*${document.name}*`);
  expect(await filled('bruno')).toContain('{{documento.nome}}');
});

it("fills in the data of a tenant's lease", async () => {
  const caio = contactRecords(server.services).page(AGENCY, { search: 'Caio Ferreira' }).rows[0]!;
  const filled = async (who: string, id: string): Promise<string> => {
    // Links only the contact and no property, so the rent and due day must be found through the
    // tenant's lease.
    const link = { contact: { contact_id: String(caio.db_id), contact_type: 'person' }, properties: [] };
    return (
      await server
        .as(who)
        .post<TextTemplate>(`/text-template/${id}/transformed`, { transform_link: link, group: 'lease' })
    ).body.body;
  };
  // Currency formatting puts a no-break space between "R$" and the amount, which is replaced so
  // that the expected text can use a normal space.
  expect((await filled('leticia', 'locacao-boas-vindas')).replaceAll('\u00a0', ' ')).toContain(
    'O aluguel de R$ 4.200,00 vence no dia 5 de cada mês.',
  );
});

it('restores a deleted text from its revisions', async () => {
  const leticia = server.as('leticia');
  const template = (await groups('leticia', 'lease')).lease!.templates.find(
    ({ title }) => title === 'Autorização para pintura',
  )!;
  await leticia.delete(`/text-template/${template.db_id}`);
  // Gives the UTC date that many days from now. The range from two days ago to tomorrow includes
  // the deletion even if the date changes during the test.
  const day = (days: number): string => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10);
  const ana = server.as('ana');
  const { body } = await ana.get<{ revisions: { revision_key: string }[] }>(
    `/revision/text_template?start_at=${day(-2)}&end_at=${day(1)}&action=deleted`,
  );
  expect((await ana.post(`/revision/text_template/${body.revisions[0]!.revision_key}`)).body).toMatchObject({
    details: { db_key: template.db_id },
  });
  // The whole template is compared, so the restored text must also have its old code and owner.
  expect(await read('leticia', template.db_id)).toEqual(template);
});

it('has all texts that the settings refer to', () => {
  const { digital_real_estate = {} } =
    server.services.documents.get<{ digital_real_estate?: object }>('parameters', AGENCY) ?? {};
  // Choices without a template key yield an empty list, which `flatMap` drops. The count of three
  // then keeps the loop below from passing with nothing to check.
  const keys = Object.values(digital_real_estate as Record<string, { text_template_key?: string }>).flatMap(
    (choice) => choice?.text_template_key ?? [],
  );
  expect(keys).toHaveLength(3);
  for (const key of keys) expect(textTemplate(server.services, AGENCY, key)?.group_name).toBe('digital_real_estate');
});

it("lists and starts a contact's support conversations", async () => {
  const ana = server.as('ana');
  const id = (name: string): number => contactRecords(server.services).page(AGENCY, { search: name }).rows[0]!.db_id;
  const conversations = async (): Promise<object[]> =>
    (
      await ana.get<{ conversations: object[] }>(
        `/chat-conversations?contact_id=${id('Tatiana Moreira')}&contact_type=person`,
      )
    ).body.conversations;
  // Matching against an array also checks its length, so the contact must start with exactly two
  // conversations.
  expect(await conversations()).toMatchObject([
    { state: 'resolved', last_message: 'Obrigada, já enviei os documentos.' },
    { state: 'resolved' },
  ]);
  const { body } = await ana.post<{ session_id: string }>('/chat-conversations', {
    contact_id: id('Tatiana Moreira'),
    contact_type: 'person',
  });
  // The new conversation must come first in the list, ahead of the two resolved ones.
  expect((await conversations())[0]).toMatchObject({ session_id: body.session_id, state: 'pending' });
  // Emptying the contact's values removes the email, without which no conversation can be started.
  // The contact can still be found by name.
  contactRecords(server.services).update(AGENCY, id('Paulo Teixeira'), { values: {} });
  expect((await ana.post('/chat-conversations', { contact_id: id('Paulo Teixeira') })).body).toEqual({
    message: 'Contact has no email',
  });
});
