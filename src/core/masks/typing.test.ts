/*
 * Plays keystrokes against the typing functions and compares the text and the caret that result.
 * Each key is first put into the text as a plain field would do it. The typing then gets this raw
 * text together with the text before the key, and its result is where the next key starts. A wrong
 * caret or a lost separator on the way therefore also spoils the keys that follow.
 */
import { numberStyle } from './number-format';
import { amountTyping, dayTyping, formTyping, timeTyping, type Typing } from './typing';

/** Types characters, deletes ("<") and moves the caret ("←"). Returns the text with "|" for the caret. */
function type(typing: Typing, keys: string, start = '|'): string {
  let caret = start.indexOf('|');
  let text = start.replace('|', '');
  // Counts the separators typed here, not those in the start text, and deleting doesn't lower it.
  // In "850,00|" the count is 0 for one comma, so another 0 can't turn that comma into a thousands
  // separator.
  let signs = 0;
  for (const key of keys) {
    if (key === '←') {
      // Moving the caret changes no text, so the typing isn't called.
      caret--;
      continue;
    }
    const kept = text.slice(0, key === '<' ? caret - 1 : caret);
    if (/[.,]/.test(key)) signs++;
    // The caret stands behind the new character, or where the deleted one was, before any
    // formatting.
    const raw = {
      signs,
      text: kept + (key === '<' ? '' : key) + text.slice(caret),
      caret: kept.length + (key === '<' ? 0 : 1),
    };
    // Undefined means that the typing refuses the key: text and caret stay as they were, as with a
    // seventh digit in "1,50|".
    ({ text, caret } = typing(raw, text) ?? { text, caret });
  }
  return `${text.slice(0, caret)}|${text.slice(caret)}`;
}

describe('typing', () => {
  const real = amountTyping({ ...numberStyle('BRL'), decimals: 2, allowNegative: true });
  // The form still writes reais, but a comma may group thousands while typing: "1,234" becomes
  // "1.234", and the point typed next starts the cents.
  const realInEnglish = amountTyping({ ...numberStyle('BRL'), decimals: 2, allowNegative: true, swapped: true });
  const dollar = amountTyping({ ...numberStyle('USD'), decimals: 2, allowNegative: false });
  // With no thousands separator, either sign starts the decimals and is written as the comma:
  // "0.0333" becomes "0,0333".
  const percentage = amountTyping({ thousands: '', decimal: ',', integerDigits: 3, decimals: 4, allowNegative: false });
  const cpf = formTyping(() => '000.000.000-00');
  // Letters count as places here, so the caret pattern must match them too. With digits alone, the
  // caret in "12.AB|3.4" would land at the end.
  const cnpj = formTyping(
    () => '00.000.000/0000-00',
    (text) => text.replace(/[^\dA-Z]/gi, '').toUpperCase(),
    /[\dA-Z]/,
  );
  // The form depends on the digits including the new one, so an eleventh digit moves the hyphen.
  const phone = formTyping((digits) => (digits.length > 10 ? '(00) 00000-0000' : '(00) 0000-0000'));

  // A row gives its name, the typing, the keys, the expected text and, last, the start text if the
  // field isn't empty.
  it.each<[string, Typing, string, string, string?]>([
    ['thousands', real, '1234567', '1.234.567|'],
    ['cents', real, '1234,567', '1.234,56|'],
    ['typed thousands separators', real, '1.250.000,50', '1.250.000,50|'],
    ['cents behind a point', real, '1234.5', '1.234.5|'],
    ['a point that becomes a thousands separator', real, '1.234', '1.234|'],
    ['a point that is taken back', real, '1.23<<<', '1|'],
    ['the same for dollars', dollar, '1,234.56', '1,234.56|'],
    ['a comma for cents in dollars', dollar, '12,5', '12,5|'],
    ['reais the English way', realInEnglish, '1,234.56', '1.234.56|'],
    ['millions the English way', realInEnglish, '1,250,000.50', '1.250.000.50|'],
    ['reais the Brazilian way in English', realInEnglish, '1234,567', '1.234,56|'],
    ['no third digit of cents in English', realInEnglish, '0', '850,00|', '850,00|'],
    ['deleting keeps whole amounts whole', real, '<', '123|', '1.234|'],
    ['in the middle', real, '9', '19|.234', '1|.234'],
    ['deleting in the middle', real, '<', '1|.345', '12|.345'],
    ['over the separator that is there', real, ',75', '1.234,75|', '1.234|,00'],
    ['over it with a point', real, '.75', '1.234,75|', '1.234|,00'],
    ['cents that are full', real, '7', '1.234,7|0', '1.234,|50'],
    ['no third digit of cents', real, '7', '1,50|', '1,50|'],
    ['a leading zero', real, '05', '5|'],
    ['cents alone', real, ',5', '0,5|'],
    ['a minus sign, also at the end', real, '5-', '-5|'],
    ['no minus sign', dollar, '-5', '5|'],
    ['no letters', real, '1a2', '12|'],
    ['no more digits than the currency has', dollar, '12345678901', '1,234,567,890|'],
    ['percentages', percentage, '0.0333', '0,0333|'],
    ['a percentage with a comma', percentage, '7,5', '7,5|'],
    ['a CPF', cpf, '52998224725', '529.982.247-25|'],
    ['a CPF with its points', cpf, '529.982.247-25', '529.982.247-25|'],
    ['no twelfth digit', cpf, '529982247251', '529.982.247-25|'],
    ['over a digit where the form is full', cpf, '1', '1|29.982.247-25', '|529.982.247-25'],
    ['a CNPJ with letters', cnpj, '12abc34501de35', '12.ABC.345/01DE-35|'],
    ['a letter within a CNPJ', cnpj, '<', '12.AB|3.4', '12.ABC|.34'],
    ['a landline', phone, '1130629000', '(11) 3062-9000|'],
    ['a mobile phone', phone, '11981142050', '(11) 98114-2050|'],
    ['a forgotten digit', phone, '9', '(11) 9|8114-2050', '(11) |8114-2050'],
    ['a day', dayTyping, '01032026', '01/03/2026|'],
    ['a day without zeros', dayTyping, '1/3/2026', '01/03/2026|'],
    ['a time', timeTyping(false), '2130', '21:30|'],
    ['no new zero after deleting one', timeTyping(false), '<', '|9', '0|9'],
    ['a time without its zero', timeTyping(false), '9h30', '09:30|'],
    ['a time that can only be the morning', timeTyping(false), '930', '09:30|'],
    ['no halves of the day where the clock has 24 hours', timeTyping(false), '930p', '09:30|'],
    ['an afternoon', timeTyping(true), '930p', '09:30 PM|'],
    ['an afternoon in full', timeTyping(true), '9:30 pm', '09:30 PM|'],
    ['another half of the day', timeTyping(true), '<a', '09:30 AM|', '09:30 PM|'],
    ['another hour before it', timeTyping(true), '1', '1|9:30 PM', '|09:30 PM'],
  ])('takes %s', (_, typing, keys, text, start) => {
    expect(type(typing, keys, start)).toBe(text);
  });
});
