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

it('takes what stands in CDATA as it is written', () => {
  const memo = '\n  <![CDATA[PIX <STMTTRN> P&amp;G\nloja 2]]>\n';
  const xml = `<OFX><STMTTRN><DTPOSTED>20260305</DTPOSTED><MEMO>${memo}</MEMO><TRNAMT>10</TRNAMT></STMTTRN></OFX>`;
  expect(readOfx(Buffer.from(xml))!.lines).toMatchObject([line('2026-03-05', 10, 'PIX <STMTTRN> P&amp;G loja 2')]);
});

it('tells lines apart that look the same, and knows them again in the next file', () => {
  const fee = '<STMTTRN><DTPOSTED>20260305<TRNAMT>-2.50<FITID>0<MEMO>TARIFA PIX</STMTTRN>';
  const keys = (count: number): string[] =>
    readOfx(Buffer.from(`<OFX>${fee.repeat(count)}</OFX>`))!.lines.map((one) => one.key);
  expect(new Set(keys(3)).size).toBe(3);
  expect(keys(3).slice(0, 2)).toEqual(keys(2));
  // A download that broke off in the middle of an amount.
  expect(readOfx(Buffer.from(`<OFX>${fee}${fee.slice(0, 38)}`))!.lines).toHaveLength(1);
});
