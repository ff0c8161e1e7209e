/*
 * Checks the key and value pairs for the support team by turning them into objects, so the order
 * of the pairs doesn't matter.
 */
import { agencyFacts, userFacts } from './support-facts';

it('describes the user to the support team', () => {
  const phones = ['1', '2'].map((number) => ({ country_code: '+55', number, type: 'cellphone', alpha2Code: 'br' }));
  const user = {
    uid: 'u',
    email: '',
    fullname: '',
    database: '',
    databases: [],
    databases_config: [],
    function: 'Diretora',
    phones,
  };
  const facts = Object.fromEntries(userFacts(user, new Date('2026-12-19T12:00:00Z')));
  // The clock time depends on the zone of the machine, so only its form is checked.
  expect(facts['Usuario-ultimo-acesso-kavori']).toMatch(/^19\/12\/2026 \d\d:\d\d:\d\d /);
  expect(facts).toMatchObject({
    'Usuario-tipo': 'Diretora',
    'Usuario-sexo': '',
    'Usuario-telefone1': '1',
    'Usuario-telefone2': '2',
  });
  // Absent fields must still appear, as empty strings.
  expect(Object.fromEntries(agencyFacts({ email: ['a@b'] }))).toMatchObject({
    'Empresa-nome': '',
    'Empresa-email1': 'a@b',
  });
});
