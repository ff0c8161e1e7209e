/*
 * Checks `readOfx` with short handwritten files that imitate the habits of banks: old and new
 * syntax, odd amounts, balances among the lines, cut-off files and several accounts in one file.
 * Most cases go through `readOne`, which returns the first statement, and compare only the fields
 * that matter to them.
 */
import { type OfxLine, type OfxStatement, readOfx } from './ofx.ts';

/**
 * Fails if `readOfx` returns null, so it only suits texts with an OFX tag. Buffers are accepted
 * too, for texts that aren't UTF-8.
 */
const readOne = (text: string | Buffer): OfxStatement => readOfx(Buffer.from(text as string))![0]!;

const line = (day: string, value: number, description: string): Partial<OfxLine> => ({ day, value, description });

it('reads statements as Brazilian banks write them', () => {
  // The second transaction has no closing tag, so it must end at the end of the list.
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
  // In Latin-1 the accented letters are single bytes that aren't valid UTF-8, which makes the
  // reader fall back to Windows-1252.
  const statement = readOne(Buffer.from(old, 'latin1'));
  expect(statement.lines).toMatchObject([
    line('2026-03-01', -1234.56, 'Manutenção & tarifa'),
    line('2026-03-02', 100, 'PIX RECEBIDO'),
  ]);
  expect(statement.balance).toEqual({ day: '2026-03-02', value: 2000.1 });

  const xml = `<?xml version="1.0"?><OFX><STMTTRN><DTPOSTED>20260305</DTPOSTED><TRNAMT>-49.9</TRNAMT><MEMO>Café</MEMO></STMTTRN></OFX>`;
  expect(readOne(xml)).toMatchObject({ lines: [line('2026-03-05', -49.9, 'Café')], balance: null });
  expect(readOfx(Buffer.from('Data;Valor\n01/03/2026;10'))).toBeNull();
});

it('reads CDATA as plain text', () => {
  // The tag within the CDATA must not start another transaction, and its entity must stay as
  // written instead of being decoded.
  const memo = '\n  <![CDATA[PIX <STMTTRN> P&amp;G\nloja 2]]>\n';
  const xml = `<OFX><STMTTRN><DTPOSTED>20260305</DTPOSTED><MEMO>${memo}</MEMO><TRNAMT>10</TRNAMT></STMTTRN></OFX>`;
  expect(readOne(xml).lines).toMatchObject([line('2026-03-05', 10, 'PIX <STMTTRN> P&amp;G loja 2')]);
});

it('distinguishes equal lines, and recognizes them in the next file', () => {
  // All copies share the number 0, the day and the amount, so only the counter at the end of the
  // key tells them apart. The first 38 characters end in "-2.", which could be read as an amount
  // if the cut weren't noticed.
  const fee = '<STMTTRN><DTPOSTED>20260305<TRNAMT>-2.50<FITID>0<MEMO>TARIFA PIX</STMTTRN>';
  const keys = (count: number): string[] => readOne(`<OFX>${fee.repeat(count)}</OFX>`).lines.map((one) => one.key);
  expect(new Set(keys(3)).size).toBe(3);
  // The counter begins anew in each file, so a longer file repeats the keys of a shorter one.
  expect(keys(3).slice(0, 2)).toEqual(keys(2));
  // The file ends in the middle of an amount.
  expect(readOne(`<OFX>${fee}${fee.slice(0, 38)}`)).toMatchObject({
    lines: [{ value: -2.5 }],
    unread: ['05/03/2026 · -2.'],
  });
});

// The last separator is decimal if one or two digits follow it. Otherwise separators are dropped,
// except for a single point: "1.234.567" is over a million, but "100.000" is 100.
it.each<[string, number]>([
  ['-1234.56', -1234.56],
  ['- 30,00', -30],
  ['-R$ 40,00', -40],
  ['-12.856.13', -12_856.13],
  ['1,234.5', 1234.5],
  ['1.234.567', 1_234_567],
  ['100.000', 100],
  ['\n  99,90\n  ', 99.9],
  ['-.50', -0.5],
  ['150,00-', -150],
])('reads the amount %j', (written, value) => {
  const xml = `<OFX><STMTTRN><DTPOSTED>\n20260305\n</DTPOSTED><TRNAMT>${written}</TRNAMT></STMTTRN></OFX>`;
  expect(readOne(xml).lines).toMatchObject([line('2026-03-05', value, '')]);
});

it('skips balance lines, and returns the lines that it cannot read', () => {
  const row = (amount: string, memo: string): string =>
    `<STMTTRN><DTPOSTED>20260305<TRNAMT>${amount}<MEMO>${memo}</STMTTRN>`;
  const rows = [
    row('1000.00', 'SALDO ANTERIOR'),
    row('-46.50', 'TARIFA M&#202;S'),
    row('???', 'PIX JO&#xC3;O'),
    row('-10', 'SALDO CARTAO ANTERIOR PAGO'),
    row('43.50', 'SALDO TOTAL DISPONÍVEL DIA'),
    row('43.50', 'S A L D O'),
    row('43.50', 'SALDO EM C/C 05/03'),
    row('-900.00', 'SALDO FINAL OBRA'),
  ].join('');
  // The balance has no separator. The previous balance and the lines give 1000 - 46.50 - 10 - 900
  // = 43.50, so 4350 is read as cents.
  const ledger = '<LEDGERBAL><BALAMT>4350<DTASOF>20260305</LEDGERBAL>';
  expect(readOne(`<OFX>${rows}</BANKTRANLIST>${ledger}</OFX>`)).toMatchObject({
    lines: [
      { description: 'TARIFA MÊS' },
      { description: 'SALDO CARTAO ANTERIOR PAGO' },
      { description: 'SALDO FINAL OBRA' },
    ],
    unread: ['05/03/2026 · ??? · PIX JOÃO'],
    balance: { value: 43.5 },
  });
});

// The texts are joined only if neither contains the other, whatever their accents and case;
// otherwise the longer one stays.
it.each([
  ['PIX ENVIADO', 'Saldo final', 'PIX ENVIADO · Saldo final'],
  ['PIX JOAO DA SILVA', 'PIX João da Silva Santos', 'PIX João da Silva Santos'],
  ['TARIFA MENSAL', 'Tarifa', 'TARIFA MENSAL'],
])('joins the name %j and the memo %j', (name, memo, description) => {
  const text = `<OFX><STMTTRN><DTPOSTED>20260305<TRNAMT>-9<NAME>${name}\n<MEMO>${memo}</STMTTRN></OFX>`;
  expect(readOne(text).lines).toMatchObject([{ description }]);
});

it('reads a statement for each account, and the parts of one account as a whole', () => {
  // The 999 is the other party of a transfer and must not be taken for the statement's account.
  const part = (number: string, day: string, balance: string): string =>
    `<STMTRS><BANKACCTFROM><BANKID>0341<BRANCHID>0412<ACCTID>${number}</BANKACCTFROM><BANKTRANLIST>
    <STMTTRN><DTPOSTED>${day}<TRNAMT>5.00<MEMO>PIX<BANKACCTTO><ACCTID>999</BANKACCTTO></STMTTRN></BANKTRANLIST>
    <LEDGERBAL><BALAMT>${balance}<DTASOF>${day}</LEDGERBAL></STMTRS>`;
  // Account 1 comes twice, with the later month first. Its parts become one statement, and the
  // balance is that of the latest day, not of the last part.
  const file = `<OFX>${part('1', '20260331', '30.00')}${part('2', '20260331', '7.00')}${part('1', '20260228', '25.00')}</OFX>`;
  expect(readOfx(Buffer.from(file))).toMatchObject([
    { account: { bank: '0341', branch: '0412', number: '1' }, lines: [{}, {}], balance: { value: 30 } },
    { account: { number: '2' }, lines: [{}], balance: { value: 7 } },
  ]);
});

it.each([
  ['of its last day', '20260331', '<DTEND>20260331', { day: '2026-03-31', value: 70 }],
  ['told after its period, with the balance lines instead', '20260403', '<DTEND>20260331', { value: 95 }],
  ['without a period', '20260403', '', { day: '2026-04-03', value: 70 }],
])('takes the balance of a file %s', (_, day, end, balance) => {
  // The second row is a balance line: it never becomes a transaction, but its 95 stands in when
  // the ledger balance is dated after the period's end.
  const rows = [
    '<STMTTRN><DTPOSTED>20260330<TRNAMT>5<MEMO>PIX</STMTTRN>',
    '<STMTTRN><DTPOSTED>20260330<TRNAMT>95.00<MEMO>SALDO TOTAL DISPONÍVEL DIA</STMTTRN>',
  ].join('');
  const ledger = `<LEDGERBAL><BALAMT>70.00<DTASOF>${day}</LEDGERBAL>`;
  expect(readOne(`<OFX><BANKTRANLIST>${end}${rows}</BANKTRANLIST>${ledger}</OFX>`).balance).toMatchObject(balance);
});
