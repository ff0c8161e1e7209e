/*
 * Checks the template rules as plain functions, without rendering a component.
 */
import { excerptOf, getFieldsOrdered, menuOf, wrapSelection } from './template-rules';

// Positions 4 to 9 cover 'casa ' with its blank, which has to stay outside the signs. An empty
// selection leaves the text as it is.
it.each([
  [4, 9, 'uma *casa* azul'],
  [0, 3, '*uma* casa azul'],
  [4, 4, 'uma casa azul'],
])('wraps what lies between %i and %i', (start, end, text) => {
  expect(wrapSelection({ text: 'uma casa azul', start, end }, '*').text).toBe(text);
});

it.each([
  ['Ana', 'default', ['edit', 'restore']],
  ['Kavori', '', ['edit']],
  ['Ana', '', ['edit', 'delete']],
])('offers for a template of %s', (name, template_default_id, entries) => {
  expect(menuOf({ template_default_id, user: { db_id: '', name } }).map((item) => item.name)).toEqual(entries);
});

it('returns the first words of a template', () => {
  expect(excerptOf({ group_name: 'emails', body: '<p>Olá &amp; <b>bem</b>-vinda</p><p>Ana</p>' })).toBe(
    'Olá & bem-vinda Ana',
  );
  // The 210 characters are cut to 160, which is 53 times '<b>' plus one '<'. The tags stay because
  // this group is plain text.
  expect(excerptOf({ group_name: 'whatsapp', body: '<b>'.repeat(70) })).toBe(`${'<b>'.repeat(53)}<...`);
});

it('orders the fields for the kind of agency', () => {
  const fields = ['valor', 'Nome', 'área'].map((name) => ({ name, text_template_parameter: name }));
  const groups = { property: fields, deal: fields, buyers_or_customers: fields };
  const titles = (kind: string): string[] => getFieldsOrdered(groups, kind, String).map(({ title }) => title);
  expect(titles('')).toEqual(['property', 'deal', 'contacts']);
  expect(titles('saas')).toEqual(['deal_or_card', 'contacts']);
  // Comparing character codes would put 'ÁREA' last, so this order depends on localeCompare.
  expect(getFieldsOrdered(groups, '', String)[0]!.fields.map(({ name }) => name)).toEqual(['área', 'Nome', 'valor']);
});
