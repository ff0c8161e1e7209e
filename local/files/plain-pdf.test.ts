/*
 * Checks plainPdf through the PDF it produces: the helper lays out a single line and collects the
 * string of each Tj operator in drawing order.
 */
import { plainPdf } from './plain-pdf.ts';

const shown = (...line: Parameters<typeof plainPdf>[0][number]): string[] =>
  [
    ...plainPdf([line])
      .toString('latin1')
      .matchAll(/\((.*)\) Tj/g),
  ].map(([, text]) => text!);

it('wraps a long text beside its amount, and keeps a code on one line', () => {
  const words = 'Taxa extraordinária do condomínio '.repeat(5).trim();
  const [first, amount, ...more] = shown({ text: words, x: 0 }, { text: 'R$ 10,00', x: 480, right: true });
  expect(amount).toBe('R$ 10,00');
  expect(more.length).toBeGreaterThan(0);
  expect([first, ...more].join(' ')).toBe(words);
  // 200 zeros at size 10 are about 1112 wide and 483 fit, so the word is cut.
  expect(shown({ text: '0'.repeat(200), x: 0 }).length).toBeGreaterThan(1);
  expect(shown({ text: '0'.repeat(200), x: 0, whole: true })).toEqual(['0'.repeat(200)]);
});

it('prints typographic signs', () => {
  expect(shown({ text: '“A” – 5 €…', x: 0 })).toEqual(['\x93A\x94 \x96 5 \x80\x85']);
});
