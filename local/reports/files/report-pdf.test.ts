/*
 * Checks the PDF by the texts drawn in it, not by their positions. Each test reads them back with
 * `textsIn`, which works only while the page contents are uncompressed.
 */
import type { ReportField } from '#reports/report';
import { toPdf } from './report-pdf.ts';

const heading = (name: string): string => ({ period: 'Período', address: 'Endereço' })[name] ?? name;
const words = { language: 'pt-BR', money: (amount: number): string => `R$ ${amount.toLocaleString('pt-BR')}`, heading };
const columns: ReportField[] = [
  { name: 'address', value_type: 'string' },
  { name: '03_2026', value_type: 'currency' },
  { name: 'sold', value_type: 'date' },
];
/**
 * Latin-1 turns each byte into one character, so binary parts do no harm. The dot stops at line
 * breaks, so each text must stand on a line of its own.
 */
const textsIn = (pdf: Buffer): string[] =>
  [...pdf.toString('latin1').matchAll(/\((.*)\) Tj/g)].map(([, text]) => text!);
const period = ['2026-03-01', '2026-03-31'];

it('writes whole addresses, and amounts and dates for readers', () => {
  const address = 'Avenida Doutor Chucri Zaidan, 1240, Conjunto 1104, Torre Morumbi Corporate, Vila São Francisco';
  const more = [
    { name: 'more', value_type: 'string' as const },
    { name: '04/2026 Previsto', value_type: 'currency' as const },
  ];
  const rows = [[address, 34_720_000, '2026-03-05', address, 0]];
  const texts = textsIn(toPdf({ title: 'Vendas', columns: [...columns, ...more], rows }, period, words));
  expect(texts).toEqual(
    expect.arrayContaining([
      'Período: 01/03/2026 a 31/03/2026',
      'R$ 34.720.000',
      '05/03/2026',
      'Mar 2026',
      'Abr 2026 Previsto',
    ]),
  );
  expect(texts.join(' ')).not.toContain('...');
  // A long address may be split over several texts, so its words are looked for one by one.
  for (const word of address.split(' ')) expect(texts.join(' ')).toContain(word);
});

it('says that there is nothing to show', () => {
  const texts = textsIn(toPdf({ title: 'Sales', columns, rows: [] }, period, { ...words, language: 'en-US' }));
  // The message must be the last text, so nothing of the table may follow it.
  expect(texts.at(-1)).toBe('There is no data in this period.');
  expect(texts).not.toContain('Endereço');
});

it('repeats the headings on each page', () => {
  const rows = Array.from({ length: 120 }, (_, i) => [`Rua ${i}`, i, '']);
  const texts = textsIn(toPdf({ title: 'Ruas', columns, rows }, period, words));
  // 120 rows need three pages at the current line step. Another step or page size changes this
  // number.
  expect(texts.filter((text) => text === 'Endereço').length).toBe(3);
  expect(texts.filter((text) => text.startsWith('Rua '))).toHaveLength(120);
});
