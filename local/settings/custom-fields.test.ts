/*
 * Tests the field definitions on one running server, partly through requests and partly by calling
 * fieldDefinitions on the server's services. All tests share that server and its data, so a change
 * made in one is still there in the next. The second test removes the contact field it adds, but
 * leaves the phone field required and a field in 'organizations'.
 */
import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { fieldDefinitions } from './custom-fields.ts';

let server: TestServer;
let ana: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
});
afterAll(() => server.close());

/**
 * Holds the properties that a new definition must have: identifier, name, a position other than 0,
 * group name and configuration type. The tests spread it and change one part at a time.
 */
const field: CustomField = {
  field_id: 'apelido',
  name: 'Apelido',
  position: 90,
  group_name: 'group_contact',
  group_position: 1,
  configuration: { type: 'Input', typevalue: 'string' },
};

it('returns all groups in order and without values for a new record', () => {
  const groups = fieldDefinitions(server.services).grouped('serra-azul', 'persons_and_leads', {
    values: { cpf: '529.982.247-25' },
  });
  expect(Object.keys(groups)).toEqual(['group_contact', 'social_network', 'group_personal', 'group_address']);
  // A missing value becomes an empty list for a field with multiple values and null for a plain
  // one, as with 'rg' below.
  expect(groups['group_contact']![0]![0]).toMatchObject({ field_id: 'phone', value: [] });
  // Skips the first row of the group. The second row holds two cells because 'rg' is shown beside
  // 'cpf'.
  const [, numbers] = groups['group_personal']!;
  expect(numbers!.map(({ field_id, value }) => [field_id, value])).toEqual([
    ['cpf', '529.982.247-25'],
    ['rg', null],
  ]);
});

it('refuses taken identifiers and positions within a kind, and keeps how built-in fields are entered', async () => {
  const save = (
    changes: Partial<CustomField>,
    tab = 'persons_and_leads',
  ): Promise<{ status: number; body: { db_id: number; message?: string } }> =>
    ana.post('/custom-fields', { custom_field: { ...field, ...changes }, tab });
  const { db_id } = (await save({})).body;
  // Position 91 is free, so only the identifier can cause this refusal. The next line does the
  // reverse: a new identifier on the taken position 90.
  expect((await save({ position: 91 })).body.message).toBe('Field id already exists');
  expect((await save({ field_id: 'outro' })).body.message).toBe('Field position already exists');
  // The same identifier and position are accepted here, because a definition is compared only with
  // others of its own kind.
  expect((await save({}, 'organizations')).status).toBe(200);

  // The handler puts the stored field_id back, so 'other' is ignored while the name and the
  // inactive state are saved.
  await ana.post(`/custom-field/${db_id}`, {
    custom_field: { ...field, field_id: 'other', name: 'Como prefere ser chamado', active: false },
  });
  // Sends nothing but a configuration key. The stored record fills in the rest, and configurations
  // are merged key by key, so type and typevalue remain next to validate.
  await ana.post(`/custom-field/${db_id}`, { custom_field: { configuration: { validate: 'x' } } });
  const shown = (withInactives: boolean): Promise<{ body: FieldGroups }> =>
    ana.get(`/custom-fields?tab=persons_and_leads&with_inactives=${withInactives}`);
  // Searches the whole answer as text, so the inactive field may not turn up in any group.
  expect(JSON.stringify((await shown(false)).body)).not.toContain('apelido');
  const saved = (await shown(true)).body['group_contact']!.flat().find((one) => one.field_id === 'apelido');
  expect(saved).toMatchObject({
    name: 'Como prefere ser chamado',
    position: 90,
    configuration: { ...field.configuration, validate: 'x' },
  });
  expect((await ana.delete(`/custom-field/${db_id}`)).status).toBe(200);

  const phone = fieldDefinitions(server.services).find('serra-azul', 'persons_and_leads', 'phone')!;
  // For a built-in field the new configuration is dropped without an error, while required is
  // still saved.
  await ana.post(`/custom-field/${phone.db_id}`, {
    custom_field: { ...phone, required: true, configuration: field.configuration },
  });
  expect(fieldDefinitions(server.services).find('serra-azul', 'persons_and_leads', 'phone')).toMatchObject({
    required: true,
    configuration: { type: 'phone' },
  });
  expect((await ana.delete(`/custom-field/${phone.db_id}`)).status).toBe(403);
  // The 'organizations' kind already has this field from the save above, so an administrator would
  // get 409. The 403 shows that the user's rights are checked first.
  expect((await server.as('bruno').post('/custom-fields', { custom_field: field, tab: 'organizations' })).status).toBe(
    403,
  );
});

it("gives a deal the fields of its pipeline group, with the group's current name", () => {
  const definitions = fieldDefinitions(server.services);
  definitions.readPipelineGroups(() => [{ db_id: '7', name: 'Locação' }]);
  const entry = definitions.find('serra-azul', 'deals_and_cards', 'entrada')!;
  // The reader above knows group '7' but not '8', so the key '8' is left out when the field is
  // grouped.
  definitions.records.update('serra-azul', entry.db_id, { pipelines_groups_key: ['7', '8'] });
  const ids = (pipelineGroup: string): string[] =>
    definitions
      .grouped('serra-azul', 'deals_and_cards', { pipelineGroup })
      ['other_information']!.flat()
      .map((one) => one.field_id);
  expect(ids('9')).not.toContain('entrada');
  // A field without a remaining group is shown for every pipeline group, even for '9', which the
  // reader doesn't know.
  expect(ids('9')).toContain('motivo');
  expect(ids('7')).toContain('entrada');
  // Without a pipelineGroup no field is left out, so the cell can be checked for the groups it
  // lists.
  const cell = definitions
    .grouped('serra-azul', 'deals_and_cards')
    ['other_information']!.flat()
    .find((one) => one.field_id === 'entrada');
  expect(cell?.pipelines_groups).toEqual([{ db_id: '7', name: 'Locação' }]);
});
