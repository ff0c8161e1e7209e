/*
 * Checks the helpers for lists, links and form fields together with those that prepare a contact's
 * entries. Each case passes small literal values and compares the result, except the one for
 * invalid fields, which fills the page's body itself and records the events that reach the fields.
 */
import type { CustomField } from '#core/fields/custom-field';
import { excludeItems, scrollToInvalidField, sortByField, toShareUrl } from './app-utils';
import { getCheckboxFieldText, prepareContactFieldGroups, preparePhones } from './contact-entries';

describe('app utilities', () => {
  it('sorts names and numbers naturally, and doesn’t change the given list', () => {
    const list = ['Bloco 10', 'água', 'Bloco 2', 'Zelador', 'Ágata'].map((name) => ({ name }));
    // Case and accents don't count, so "Ágata" and "água" are ordered by their third letter, and
    // "Bloco 2" comes before "Bloco 10" because 2 is less than 10.
    expect(sortByField(list).map(({ name }) => name)).toEqual(['Ágata', 'água', 'Bloco 2', 'Bloco 10', 'Zelador']);
    expect(list[0]!.name).toBe('Bloco 10');
    expect(excludeItems(['a', 'b', 'c'], ['b'])).toEqual(['a', 'c']);
  });

  // Addresses are decoded before they are encoded, so "%20" doesn't become "%2520". "100%" can't
  // be decoded and is encoded as it stands, which gives "100%25".
  it.each([
    ['www.casa.com.br/imovel/apto 1/São Paulo', 'https://www.casa.com.br/imovel/apto%201/S%C3%A3o%20Paulo'],
    ['http://casa.com.br/a%20b', 'http://casa.com.br/a%20b'],
    ['casa.com.br/100%', 'https://casa.com.br/100%25'],
    ['', ''],
  ])('shares "%s" as "%s"', (address, link) => expect(toShareUrl(address)).toBe(link));

  it('marks only the invalid fields of the given form', () => {
    document.body.innerHTML =
      '<form id="one"><i class="mdc-text-field" id="a"></i></form><i class="mdc-text-field" id="b"></i>';
    const asked: string[] = [];
    // The event doesn't bubble, so each field needs its own listener.
    for (const field of document.querySelectorAll('i')) field.addEventListener('invalid', () => asked.push(field.id));
    scrollToInvalidField('one');
    scrollToInvalidField('missing');
    // Listeners run during the dispatch, so the list is complete without waiting for the animation
    // frame that scrolls.
    expect(asked).toEqual(['a']);
  });

  it('prepares the entries of a contact', () => {
    const field = (type: string, value?: unknown): CustomField =>
      ({ field_id: type, name: type, configuration: { type, typevalue: 'string' }, value }) as CustomField;
    const groups = prepareContactFieldGroups({
      group_contact: [[field('phone'), field('Input'), field('email', ['a@b.com'])]],
    });
    // A phone without a value gets an empty list, a plain input gets null, and an existing value
    // stays.
    expect(groups['group_contact']![0]!.map(({ value }) => value)).toEqual([[], null, ['a@b.com']]);
    const phone = { country_code: '+55', number: ' (11) 3344-5566 ', type: '', alpha2Code: 'br' };
    expect(preparePhones([{ ...phone, number: ' ' }, phone]).map(({ number }) => number)).toEqual(['(11) 3344-5566']);
    expect([getCheckboxFieldText({ value: ['a', 'c'] }), getCheckboxFieldText({ value: null })]).toEqual(['a, c', '']);
  });
});
