import { type OfxLine, readOfx } from './ofx.ts';

const line = (day: string, value: number, description: string): Partial<OfxLine> => ({ day, value, description });

it('reads statements as Brazilian banks write them', () => {
  const old = `OFXHEADER:100\r\nENCODING:USASCII\r\nCHARSET:1252\r\n\r\n<OFX><BANKMSGSRSV1><STMTRS><BANKTRANLIST>
<STMTTRN>
<TRNTYPE>DEBIT
<DTPOSTED>20260301100000[-03:EST]
<TRNAMT>-1.234,56
<FITID>1
<MEMO>Manutenção &amp; tarifa
</STMTTRN>
<STMTTRN><TRNTYPE>CREDIT<DTPOSTED>20260302<TRNAMT>100.00<FITID>2<NAME>PIX RECEBIDO
</BANKTRANLIST><LEDGERBAL><BALAMT>2000.10<DTASOF>20260302</LEDGERBAL></STMTRS></OFX>`;
  const statement = readOfx(Buffer.from(old, 'latin1'))!;
  expect(statement.lines).toMatchObject([
    line('2026-03-01', -1234.56, 'Manutenção & tarifa'),
    line('2026-03-02', 100, 'PIX RECEBIDO'),
  ]);
  expect(statement.balance).toEqual({ day: '2026-03-02', value: 2000.1 });

  const xml = `<?xml version="1.0"?><OFX><STMTTRN><DTPOSTED>20260305</DTPOSTED><TRNAMT>-49.9</TRNAMT><MEMO>Café</MEMO></STMTTRN></OFX>`;
  expect(readOfx(Buffer.from(xml))).toMatchObject({ lines: [line('2026-03-05', -49.9, 'Café')], balance: null });
  expect(readOfx(Buffer.from('Data;Valor\n01/03/2026;10'))).toBeNull();
});

it('reads CDATA as plain text', () => {
  const memo = '\n  <![CDATA[PIX <STMTTRN> P&amp;G\nloja 2]]>\n';
  const xml = `<OFX><STMTTRN><DTPOSTED>20260305</DTPOSTED><MEMO>${memo}</MEMO><TRNAMT>10</TRNAMT></STMTTRN></OFX>`;
  expect(readOfx(Buffer.from(xml))!.lines).toMatchObject([line('2026-03-05', 10, 'PIX <STMTTRN> P&amp;G loja 2')]);
});

it('distinguishes equal lines, and recognizes them in the next file', () => {
  const fee = '<STMTTRN><DTPOSTED>20260305<TRNAMT>-2.50<FITID>0<MEMO>TARIFA PIX</STMTTRN>';
  const keys = (count: number): string[] =>
    readOfx(Buffer.from(`<OFX>${fee.repeat(count)}</OFX>`))!.lines.map((one) => one.key);
  expect(new Set(keys(3)).size).toBe(3);
  expect(keys(3).slice(0, 2)).toEqual(keys(2));
  // The file ends in the middle of an amount.
  expect(readOfx(Buffer.from(`<OFX>${fee}${fee.slice(0, 38)}`))).toMatchObject({
    lines: [{ value: -2.5 }],
    unread: ['05/03/2026 · -2.'],
  });
});

it.each<[string, number]>([
  ['-1234.56', -1234.56],
  ['- 30,00', -30],
  ['-R$ 40,00', -40],
  ['-12.856.13', -12_856.13],
  ['1,234.5', 1234.5],
  ['1.234.567', 1_234_567],
  ['100.000', 100],
  ['\n  99,90\n  ', 99.9],
])('reads the amount %j', (written, value) => {
  const xml = `<OFX><STMTTRN><DTPOSTED>\n20260305\n</DTPOSTED><TRNAMT>${written}</TRNAMT></STMTTRN></OFX>`;
  expect(readOfx(Buffer.from(xml))!.lines).toMatchObject([line('2026-03-05', value, '')]);
});

it('skips balance lines, and returns the lines that it cannot read', () => {
  const row = (amount: string, memo: string): string =>
    `<STMTTRN><DTPOSTED>20260305<TRNAMT>${amount}<MEMO>${memo}</STMTTRN>`;
  const rows = [
    row('1000.00', 'SALDO ANTERIOR'),
    row('-46.50', 'TARIFA M&#202;S'),
    row('???', 'PIX JO&#xC3;O'),
    row('-10', 'SALDO CARTAO ANTERIOR PAGO'),
    row('943.50', 'SALDO TOTAL DISPONÍVEL DIA'),
    row('943.50', 'S A L D O'),
  ].join('');
  const ledger = '<LEDGERBAL><BALAMT>94350<DTASOF>20260305</LEDGERBAL>';
  expect(readOfx(Buffer.from(`<OFX>${rows}</BANKTRANLIST>${ledger}</OFX>`))).toMatchObject({
    lines: [{ description: 'TARIFA MÊS' }, { description: 'SALDO CARTAO ANTERIOR PAGO' }],
    unread: ['05/03/2026 · ??? · PIX JOÃO'],
    balance: { value: 943.5 },
  });
});
