import { addDays, type Day } from '#core/dates/day';
import { Database } from '#local/store/database';
import { newAccount, saveAccount, type StoredAccount } from '../account-records.ts';
import { bookTransaction } from '../cash-book.ts';
import { transactionRecords } from '../transaction-records.ts';
import { readOfx } from './ofx.ts';
import { linkLine } from './statement-links.ts';
import { importFile, undoImport } from './statement-import.ts';
import { bankBalances, statementLines, statementOf } from './statement-records.ts';

const AGENCY = 'agency';
const services = { db: new Database(':memory:') };

/** Day of December 2025 (-2 is 28 November), amount, text and the bank's number. */
type Row = [day: number, value: number, words: string, number?: string];
interface File {
  rows: Row[];
  balance?: [day: number, value: number];
  /** The last day of the period that the file names. */
  end?: number;
  account?: string;
}

const dayAt = (day: number): Day => addDays('2025-11-30', day);
const plain = (day: number): string => dayAt(day).replaceAll('-', '');

function write({ rows, balance, end, account = '' }: File): string {
  const lines = rows.map(
    ([day, value, words, number = '']) =>
      `<STMTTRN><DTPOSTED>${plain(day)}100000[-3:BRT]<TRNAMT>${value.toFixed(2)}<FITID>${number}<MEMO>${words}</STMTTRN>`,
  );
  return `<STMTRS><BANKACCTFROM><BANKID>0341<ACCTID>${account}</BANKACCTFROM>
    <BANKTRANLIST>${end ? `<DTEND>${plain(end)}\n` : ''}${lines.join('\n')}</BANKTRANLIST>
    ${balance ? `<LEDGERBAL><BALAMT>${balance[1].toFixed(2)}<DTASOF>${plain(balance[0])}</LEDGERBAL>` : ''}</STMTRS>`;
}

const bring = (account: StoredAccount, files: File[]): ReturnType<typeof importFile> =>
  importFile(services, AGENCY, account, readOfx(Buffer.from(`<OFX>${files.map(write).join('')}</OFX>`))!);
const accountWith = (more: Partial<StoredAccount> = {}): StoredAccount =>
  saveAccount(services, AGENCY, newAccount({ name: 'Teste', initial_value: 1000, start_at: '2025-11-01', ...more }));
const linesOf = ({ db_id }: StoredAccount): [Day, number][] =>
  statementLines(services)
    .all(AGENCY, { account: db_id }, ['day'])
    .map(({ day, value }) => [day, value]);

function ordersOf<T>(files: readonly T[]): T[][] {
  if (files.length < 2) return [[...files]];
  return files.flatMap((file, i) => ordersOf(files.toSpliced(i, 1)).map((rest) => [file, ...rest]));
}

const [RENT, PAID] = [[10, -100, 'CONDOMINIO'] as Row, [15, 500, 'ALUGUEL'] as Row];
const AFTERNOON: Row = [15, -200, 'PIX ENVIADO'];

it.each<[string, File[], expected: [day: number, balance: number][], count: number]>([
  [
    'a balance was told at ten in the morning',
    [
      { rows: [RENT, PAID], balance: [15, 1400] },
      { rows: [RENT, PAID, AFTERNOON, [20, 50, 'PIX']], balance: [22, 1250] },
    ],
    [
      [10, 900],
      [15, 1200],
      [20, 1250],
    ],
    4,
  ],
  [
    'two files were exported on the same day',
    [
      { rows: [RENT, PAID], balance: [15, 1400] },
      { rows: [PAID, AFTERNOON], balance: [15, 1200] },
    ],
    [
      [10, 900],
      [15, 1200],
    ],
    3,
  ],
  [
    "a bank dates today's balance at the end of the month",
    [
      { rows: [RENT, PAID], balance: [31, 1400] },
      { rows: [RENT, PAID, AFTERNOON, [20, 50, 'PIX']], balance: [31, 1250] },
    ],
    [
      [10, 900],
      [15, 1200],
      [20, 1250],
    ],
    4,
  ],
  [
    'the months overlap',
    [
      {
        rows: [
          [-27, -10, 'A'],
          [-2, -20, 'B'],
        ],
        balance: [0, 970],
      },
      {
        rows: [
          [-2, -20, 'B'],
          [5, 100, 'C'],
        ],
        balance: [10, 1070],
      },
      {
        rows: [
          [5, 100, 'C'],
          [20, -70, 'D'],
        ],
        balance: [31, 1000],
      },
    ],
    [
      [-27, 990],
      [-2, 970],
      [5, 1070],
      [20, 1000],
    ],
    4,
  ],
  [
    'a month between them was never imported',
    [
      { rows: [[-27, -10, 'A']], balance: [0, 990] },
      { rows: [[33, -5, 'B']], balance: [62, 1285] },
    ],
    [
      [-27, 990],
      [33, 1285],
    ],
    2,
  ],
  [
    'November was exported in December, with the balance of that day',
    [
      { rows: [[-27, -10, 'A']], balance: [3, 700], end: 0 },
      {
        rows: [
          [1, -290, 'B'],
          [3, 10, 'C'],
        ],
        balance: [31, 710],
        end: 31,
      },
    ],
    [
      [-27, 990],
      [1, 700],
      [3, 710],
    ],
    3,
  ],
  [
    'equal numbers and amounts have other words, latest first',
    [
      { rows: [[5, -10, 'TARIFA TED', '0']], balance: [5, 990] },
      {
        rows: [
          [5, -10, 'TARIFA DOC', '0'],
          [5, -10, 'TARIFA TED', '0'],
        ],
        balance: [6, 980],
      },
    ],
    [[5, 980]],
    2,
  ],
  [
    'a number has moved from Saturday to Monday',
    [
      {
        rows: [
          [12, -1, 'TARIFA', '76'],
          [13, -30, 'PIX', '77'],
        ],
        balance: [14, 969],
      },
      {
        rows: [
          [12, -1, 'TARIFA', '76'],
          [15, -30, 'PIX', '77'],
          [16, 5, 'PIX', '78'],
        ],
        balance: [16, 974],
      },
    ],
    [
      [12, 999],
      [15, 969],
      [16, 974],
    ],
    3,
  ],
  [
    'numbers begin anew every day',
    [
      { rows: [[13, -2.5, 'TARIFA PIX', '1']], balance: [14, 997.5] },
      { rows: [[15, -2.5, 'TARIFA PIX', '1']], balance: [16, 995] },
    ],
    [
      [13, 997.5],
      [15, 995],
    ],
    2,
  ],
  [
    'the bank gives new numbers and more words',
    [
      {
        rows: [
          [5, -10, 'PIX ENVIADO', 'a1'],
          [5, -10, 'PIX ENVIADO', 'a2'],
        ],
        balance: [5, 980],
      },
      {
        rows: [
          [5, -10, 'PIX ENVIADO JOAO', 'b1'],
          [5, -10, 'Pix enviado', 'b2'],
          [6, 1, 'PIX'],
        ],
        balance: [6, 981],
      },
    ],
    [
      [5, 980],
      [6, 981],
    ],
    3,
  ],
])('agrees with the bank in any order of the files, if %s', (_, files, expected, count) => {
  for (const order of ordersOf(files)) {
    const account = accountWith();
    for (const file of order) bring(account, [file]);
    const balance = bankBalances(services, AGENCY, account);
    const order_ = order.map((file) => files.indexOf(file)).join();
    expect([order_, expected.map(([day]) => [day, balance(dayAt(day))])]).toEqual([order_, expected]);
    expect(linesOf(account)).toHaveLength(count);
    // The same files again bring nothing new.
    for (const file of order) expect(bring(account, [file])).toBe(0);
    expect(expected.map(([day]) => [day, balance(dayAt(day))])).toEqual(expected);
  }
});

it("keeps each payment's name if the bank numbers the lines of every file anew", () => {
  const account = accountWith();
  const lucas: Row = [5, -100, 'PIX LUCAS', '1'];
  bring(account, [{ rows: [lucas] }]);
  const later: File = {
    rows: [
      [5, -100, 'PIX MARTA', '1'],
      [5, -100, 'PIX LUCAS SILVA', '2'],
    ],
  };
  expect([bring(account, [later]), bring(account, [later])]).toEqual([1, 0]);
  const names = statementLines(services).all(AGENCY, { account: account.db_id });
  expect(names.map(({ description }) => description)).toEqual(['PIX LUCAS', 'PIX MARTA']);
});

it('keeps the balance of a statement that begins long after the account, even if the bank drops a line', () => {
  const account = accountWith({ initial_value: 3 });
  bring(account, [{ rows: [RENT, [11, -7, 'RESERVA CARTAO']], balance: [11, 893] }]);
  bring(account, [{ rows: [RENT, [12, -8, 'LOJA']], balance: [12, 892] }]);
  expect(bankBalances(services, AGENCY, account)(dayAt(12))).toBe(892);
  bring(account, [
    {
      rows: [
        [12, -8, 'LOJA'],
        [13, 1, 'PIX'],
      ],
      balance: [13, 893],
    },
  ]);
  expect(bankBalances(services, AGENCY, account)(dayAt(13))).toBe(893);
});

it('undoes the last file with its balance and links, and the one before', () => {
  const account = accountWith();
  const last = (): number => statementOf(services, AGENCY, account.db_id).files.at(-1)!.id;
  bring(account, [{ rows: [RENT], balance: [10, 900] }]);
  const first = last();
  bring(account, [{ rows: [RENT, [12, 7000, 'OUTRA CONTA']], balance: [12, 55_000] }]);
  const wrong = statementLines(services).all(AGENCY, { account: account.db_id }, ['day']).at(-1)!;
  const rent = { transaction_type: 'income', value: 7000, credit: account.db_id, due_date: dayAt(1) } as const;
  const { db_id } = bookTransaction(services, AGENCY, rent);
  linkLine(services, AGENCY, wrong, [db_id]);
  expect(undoImport(services, AGENCY, account, first)).toBe(false);
  expect(undoImport(services, AGENCY, account, last())).toBe(true);
  expect(linesOf(account)).toEqual([[dayAt(10), -100]]);
  expect(transactionRecords(services).get(AGENCY, db_id)).toMatchObject({ paid: false, lines: [] });
  expect(bankBalances(services, AGENCY, account)(dayAt(12))).toBe(900);
  expect(undoImport(services, AGENCY, account, first)).toBe(true);
  expect([linesOf(account), statementOf(services, AGENCY, account.db_id)]).toMatchObject([
    [],
    { balances: [], files: [], last_file_created_at: null },
  ]);
});

it.each<[string, Partial<StoredAccount>, named: string[], expected: number | undefined]>([
  ['names another number', { account_number: '38271-5' }, ['55021-3'], 0],
  ['has the branch before the number', { account_number: '38271-5' }, ['90817-1', '0412/000382715'], 1],
  ['lacks the check digit', { account_number: '38271-5' }, ['90817-1', '38271'], 1],
  ['has only other accounts', { account_number: '38271-5' }, ['90817-1', '55021-3'], undefined],
  ["names another account's number", { account_number: '38271-5' }, ['0412/90817-1'], undefined],
  ["names another account's number, and has none itself", {}, ['90817-1'], undefined],
  ['names the number that a savings account shares', { account_number: '90817-1' }, ['90817-1'], 0],
])("imports the account's own statement from a file that %s", (_, more, named, expected) => {
  accountWith({ account_number: '90817-1', account_type: 'savings_and_investments' });
  const account = accountWith(more);
  const files = named.map((number, i): File => ({ rows: [[i + 1, 10, 'PIX']], account: number }));
  if (expected === undefined) expect(() => bring(account, files)).toThrow('File has no statement of this account');
  else bring(account, files);
  expect(linesOf(account)).toEqual(expected === undefined ? [] : [[dayAt(expected + 1), 10]]);
});
