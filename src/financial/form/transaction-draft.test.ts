/*
 * Checks the functions that build and change a transaction draft, and the placing of day balances
 * beside cash book rows. The draft cases share one paid expense of 80, with an own account and a
 * payee, and a fixed today, so that results don't depend on the clock. The draft functions leave
 * their argument unchanged, which lets the cases reuse that expense.
 */
import { editsOf } from '#core/utils/edited-over';
import { balancesByRow } from '../cash-book/day-balances';
import type { FinancialTransaction } from '../financial-transaction';
import {
  copyOf,
  newTransaction,
  withDividedCommission,
  withKind,
  withMethod,
  withPayment,
  withRepetition,
} from './transaction-draft';

const TODAY = '2026-03-10';
const own = { db_id: '1', name: 'Itaú' };
const payee = { db_id: '1', name: 'Conta da Ana' };
const expense = newTransaction(
  {
    value: 80,
    paid: true,
    account_debit: own,
    account_credit: payee,
    payment_method: 'TED',
    category: 'Pessoal',
    pix_key: 'a@x.br',
  },
  TODAY,
);

it("never takes the payee's account for one of the agency, nor keeps what another method hides", () => {
  // The own account moves from the debit to the credit side; the payee's account is dropped, not
  // swapped.
  const income = withKind(expense, 'income');
  expect(income).toMatchObject({ account_credit: own, account_debit: null, category: '', pix_key: '' });
  expect(withKind(income, 'transference')).toMatchObject({ account_debit: own, account_credit: null });
  expect(withMethod(expense, 'Dinheiro')).toMatchObject({ account_debit: own, account_credit: null, pix_key: '' });
  expect(withMethod(income, 'Pix').account_credit).toEqual(own);
});

// The last column is the day that marking as paid gives: a past due date itself (2026-03-01), but
// today for a due date that is still to come.
it.each([
  ['expense', TODAY, false, TODAY],
  ['income', '2026-03-01', false, '2026-03-01'],
  ['expense', '2026-03-20', false, TODAY],
  ['transference', TODAY, true, TODAY],
  ['transference', '2026-03-20', false, TODAY],
] as const)(
  'leaves a new %s due on %s open until it is marked as paid: %s',
  (transaction_type, due_date, paid, day) => {
    const entry = newTransaction({ transaction_type, due_date }, TODAY);
    expect(entry).toMatchObject({ paid, paid_at: paid ? day : null });
    expect(withPayment(entry, true, TODAY).paid_at).toBe(day);
    expect(withPayment(entry, false, TODAY).paid_at).toBeNull();
  },
);

it('copies no payment data and links of the original', () => {
  const happened = {
    transaction_id: '5',
    operation_id: 'x',
    conciliated: true,
    invoice_id: '2',
    deal_key: 'd',
    qrcode: 'used',
  };
  const copy = copyOf({ ...expense, ...happened, repeat_type: 'installment' }, '2026-04-01');
  // Ids, links, QR code and repetition would show up here as further differences if the copy had
  // kept them.
  expect(editsOf(copy, expense)).toEqual({ due_date: '2026-04-01', paid: false, paid_at: null });
});

it("divides a deal's amount among its installments, from the changed one on", () => {
  const commission = { ...expense, deal_key: '3' };
  const halves = withDividedCommission(withRepetition(commission, 'installment'), commission);
  expect(halves).toMatchObject({ repeat_total: 2, value: 40 });
  expect(withDividedCommission(withRepetition(halves, 'unique'), commission).value).toBe(80);
  const second = { ...halves, repeat_index: 2 };
  // The second of two installments has one left, worth 40. With three in total, two are left from
  // there: 40 / 2 = 20.
  expect(withDividedCommission({ ...second, repeat_total: 3 }, second).value).toBe(20);
  expect(withDividedCommission(withRepetition(expense, 'installment'), expense).value).toBe(80);
});

// In ascending order a day's last row carries its balance, so day 02 gets none until the list has
// ended. In descending order the first row carries it, and nothing that follows can change that.
it.each([
  [['01', '01', '02'], { descending: false, ended: true }, ['1', '2']],
  [['01', '01', '02'], { descending: false, ended: false }, ['1']],
  [['02', '01', '01'], { descending: true, ended: false }, ['0', '1']],
])("puts a day's balance beside its latest transaction: %j %j", (days, order, keys) => {
  const rows = days.map((day, i): FinancialTransaction => ({
    ...expense,
    transaction_id: String(i),
    paid_at: `2026-03-${day}`,
  }));
  const balances = ['01', '02'].map((day) => ({ date: `2026-03-${day}`, balance: 1, predicted_balance: 1 }));
  expect([...balancesByRow(rows, balances, order).keys()]).toEqual(keys);
});
