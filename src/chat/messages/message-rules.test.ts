/*
 * Checks the pure rules for message texts, file addresses and shared contacts. The first two tests
 * run tables of inputs and expected results. The contact tests feed readSharedContact with
 * hand-made data, and then with the output of sharedContact, to show that writer and reader agree.
 */
import { fillContact } from '#contacts/contact';
import type { CustomField } from '#core/fields/custom-field';
import { highlightText, readSharedContact, sharedContact, storedFile } from './message-rules';

// Brackets, bars and slashes are dropped from the search, and other special characters are taken
// literally. So '(ca|sa]' becomes 'casa' and splits 'a Casa' into 'a ' and '', with 'casa' put
// between them. '()' leaves nothing to find, and the text stays whole.
it.each([
  ['a<b e c>d', '', ['a<b e c>d']],
  ['Casa, casa', 'CASA', ['', 'CASA', ', ', 'CASA', '']],
  ['1+1 ou 11', '1+1', ['', '1+1', ' ou 11']],
  ['abc', '.', ['abc']],
  ['a Casa', '(ca|sa]', ['a ', 'casa', '']],
  ['a (b)', '()', ['a (b)']],
])('marks in "%s" what "%s" finds', (content, search, pieces) => {
  expect(highlightText(content, search)).toEqual(pieces);
});

// Addresses are compared after resolving: '/files/../v1/users' becomes '/v1/users'. The store path
// ends with a slash, which keeps '/files-of-others/a' out.
it.each([
  ['/files/users/a/1?k=2', 'https://app.test/files/users/a/1?k=2'],
  ['javascript:alert(1)', ''],
  ['https://other.test/files/a', ''],
  ['/files/../v1/users', ''],
  ['/files-of-others/a', ''],
  [undefined, ''],
])('opens only what lies in the file store: %s', (address, opened) => {
  expect(storedFile(address, 'https://app.test/files', 'https://app.test/#/chats')).toBe(opened);
});

it('reads a partner’s contact without its keys, owners and invalid values', () => {
  const sent = {
    db_id: '7',
    manager: { id: 'diego' },
    firstname: 'Juliana',
    lastname: { no: 'text' },
    cellphone: { number: '99215-7740', more: 1 },
    phone: null,
    emails: ['ju@correio.exemplo', 4],
  };
  // Without a phone list, cellphone and phone are read. The null phone has no number and drops
  // out, as do the field 'more' and the 4 among the emails.
  expect(readSharedContact(JSON.stringify(sent))).toEqual({
    firstname: 'Juliana',
    field_values: [
      { field_id: 'phone', value: [{ number: '99215-7740' }] },
      { field_id: 'email', value: ['ju@correio.exemplo'] },
    ],
  });
  // The main phone is the first of the list.
  const phones = ['99215-7740', '3062-9000'].map((number) => ({ number }));
  // With a list present, phone and cellphone aren't read, so the number they repeat appears once.
  const fields = { group_contact: [[{ field_id: 'phone', value: phones }]] };
  expect(readSharedContact(JSON.stringify({ phone: phones[0], cellphone: phones[0], fields }))).toMatchObject({
    field_values: [{ value: phones }, {}],
  });
  // 'null' is valid JSON, but reading a field of it throws, so it ends in the same catch as the
  // broken texts.
  expect(['{', 'null', '', undefined].map(readSharedContact)).toEqual([undefined, undefined, undefined, undefined]);
});

// The tax number is put in twice, on the record and among its contact fields, because each place
// is left out by a different step.
it('carries only what the receiver of a contact reads', () => {
  const phones = [{ number: '99215-7740', country_code: '+55', alpha2Code: 'br', type: 'cellphone' }];
  const field = (field_id: string, value: unknown): CustomField => ({ field_id, name: field_id, value }) as CustomField;
  const contact = fillContact({
    ...{ type: 'person', name: 'Juliana Reis', emails: ['ju@correio.exemplo'], cpf: '529.982.247-25' },
    fields: { group_contact: [[field('phone', phones), field('cpf', '529.982.247-25')]] },
  });
  const sent = sharedContact(contact);
  expect(sent).not.toMatch(/529|pix|bank/);
  // Equal results show that the shortened contact loses nothing that the receiver would have read
  // from the full record.
  expect(readSharedContact(sent)).toEqual(readSharedContact(JSON.stringify(contact)));
});
