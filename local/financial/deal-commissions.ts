import type { UserProfile } from '#core/user/user-profile';
import { shareOut, sumMoney } from '#core/money/money';
import type { EntryContact } from '#financial/financial-transaction';
import { contactRecords } from '#local/contacts/contact-records';
import { notBeforeSale } from '#local/deals/commission-booking';
import type { StoredCommission, StoredDeal } from '#local/deals/deal-records';
import { commissionBooks } from '#local/deals/deal-hooks';
import { refuse } from '#local/refusal';
import { categoryFor } from '#local/invoices/category-for';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { sayFor } from '#local/settings/parameters';
import { usualAccount } from './account-records.ts';
import {
  type Booking,
  bookTransaction,
  changeTransaction,
  followersOf,
  removeFollowers,
  removeTransaction,
} from './cash-book.ts';
import { isOpen, type StoredTransaction, transactionRecords } from './transaction-records.ts';

type Needs = Pick<Services, 'db' | 'documents'>;

/** The payee of a commission: a user of the agency or a contact. */
function partyOf(services: Needs, database: string, id: string | number): EntryContact | null {
  const user = services.documents.get<UserProfile>('usersProfile', String(id));
  if (user) return { db_id: user.uid, type: 'user', name: user.fullname, fullname: user.fullname };
  const contact = contactRecords(services).get(database, id);
  return contact ? { db_id: String(contact.db_id), type: contact.type, name: contact.name } : null;
}

/** The agency's income from a deal: the commission without the parts that the customer pays directly (`direct`). */
export function incomeOf(services: Needs, database: string, deal: StoredDeal, direct = new Set<number>()): Booking {
  const [category, subcategory] =
    deal.interest === 'buy' ? ['Vendas', 'Comissão de venda'] : ['Receitas', 'Taxa do primeiro aluguel'];
  const paid = deal.commissions.filter(({ db_id }) => direct.has(db_id));
  return {
    transaction_type: 'income',
    value: Math.max(0, sumMoney([deal.commission, ...paid.map((part) => -part.value)])),
    description: `${sayFor(services, database)('Comissão')}: ${deal.title}`,
    ...categoryFor(services, database, 'revenue', category, subcategory),
    contact: deal.contact_id ? partyOf(services, database, deal.contact_id) : null,
    deal_key: String(deal.db_id),
    commission: 0,
  };
}

/** The transaction for one payee's share of the commission. */
export function shareOf(
  services: Needs,
  database: string,
  deal: StoredDeal,
  { db_id, contact_id, value, due_date }: StoredCommission,
): Booking {
  return {
    transaction_type: 'expense',
    value,
    description: `${sayFor(services, database)('Comissão')}: ${deal.title}`,
    ...categoryFor(services, database, 'expense', 'Comissões', 'Comissão de corretor'),
    contact: partyOf(services, database, contact_id),
    due_date: due_date ?? agencyDay(),
    deal_key: String(deal.db_id),
    commission: db_id,
  };
}

/** The parts of a deal's commission that are paid already, at least partly. */
export function paidParts(services: Needs, database: string, deal: StoredDeal): StoredCommission[] {
  const paid = transactionRecords(services)
    .all(database, { deal: String(deal.db_id) })
    .filter((one) => !isOpen(one));
  return deal.commissions.filter(({ db_id }) => paid.some(({ commission }) => commission === db_id));
}

/** The parts that keep their amount at another deal value: paid ones, and those changed in the cash book. */
export function fixedParts(services: Needs, database: string, deal: StoredDeal): number[] {
  const booked = transactionRecords(services).all(database, { deal: String(deal.db_id) });
  const income = booked.filter(({ commission }) => commission === 0);
  const follows = ({ db_id, value }: StoredCommission): boolean => {
    const own = booked.filter(({ commission }) => commission === db_id);
    // Customers who pay the parts directly pay them together with the agency's income.
    if (!own.length) return !!income.length && income.every(isOpen);
    return own.every(isOpen) && sumMoney(own.map((one) => one.value)) === value;
  };
  return deal.commissions.filter((part) => !follows(part)).map(({ db_id }) => db_id);
}

/** Whether the agency's income is the whole commission. */
const isGross = (deal: StoredDeal): boolean => deal.generate_financial_income && deal.generate_gross_receipt;

/**
 * The keys of the parts that the customer pays directly. Only the first booking can leave parts to the customer: the
 * agency pays those that are added later, and all of them once the whole commission is booked.
 */
function directParts(services: Needs, database: string, deal: StoredDeal): Set<number> {
  const { commissions, generate_financial_income: hasIncome } = deal;
  const keysOf = (parts: readonly StoredCommission[]): Set<number> => new Set(parts.map(({ db_id }) => db_id));
  if (isGross(deal)) return new Set();
  const known = transactionRecords(services).all(database, { deal: String(deal.db_id) });
  // After a user has switched the income off, only what is paid of it stays.
  const income = known.filter((one) => one.transaction_type === 'income' && (hasIncome || !isOpen(one)));
  if (income.length && sumMoney(income.map(({ value }) => value)) === deal.commission) return new Set();
  if (known.every(({ commission }) => commission === undefined)) return keysOf(hasIncome ? commissions : []);
  if (!income.length) return new Set();
  const ofAgency = new Set(known.map(({ commission }) => commission));
  return keysOf(commissions.filter((part) => part.has_transaction && !ofAgency.has(part.db_id)));
}

const ownIncome = (services: Needs, database: string, deal: StoredDeal): StoredTransaction[] =>
  transactionRecords(services)
    .all(database, { deal: String(deal.db_id) })
    .filter((one) => one.commission === 0);

/** Adjusts the agency's income to the deal's present commission. Changes unpaid transactions only. */
function settleIncome(services: Needs, database: string, deal: StoredDeal, direct: Set<number>): void {
  const income = incomeOf(services, database, deal, direct);
  const own = ownIncome(services, database, deal);
  const open = own.filter(isOpen).toReversed();
  const counted = deal.generate_financial_income ? own : open;
  let missing = sumMoney([deal.generate_financial_income ? income.value : 0, ...counted.map((one) => -one.value)]);
  for (const { db_id, value } of open) {
    if (!missing) return;
    missing = sumMoney([missing, value]);
    if (missing > 0) return void changeTransaction(services, database, db_id, { value: missing });
    removeTransaction(services, database, db_id);
  }
  // A negative amount is a refund to the payer.
  if (missing) bookTransaction(services, database, { ...income, value: missing, due_date: agencyDay() });
}

function book(services: Services, database: string, deal: StoredDeal, commissions: StoredCommission[]): number[] {
  // Agencies without an account can win deals too.
  if (!usualAccount(services, database)) return [];
  const known = transactionRecords(services).all(database, { deal: String(deal.db_id) });
  const { generate_financial_income: hasIncome } = deal;
  const direct = directParts(services, database, deal);
  // Don't add an income if a user has already created one for the deal.
  if (hasIncome && !known.some((one) => one.transaction_type === 'income' && one.commission === undefined))
    settleIncome(services, database, deal, direct);
  const shares = commissions.filter(({ db_id }) => !direct.has(db_id));
  bookShares(services, database, deal, shares);
  postpone(services, database, deal);
  return commissions.map((commission) => commission.db_id);
}

/** Moves what is due before the sale to its day, also if it was booked in advance. */
function postpone(services: Needs, database: string, deal: StoredDeal): void {
  for (const one of transactionRecords(services).all(database, { deal: String(deal.db_id) })) {
    const due_date = notBeforeSale(deal, one.due_date);
    if (one.commission !== undefined && isOpen(one) && !one.series && due_date !== one.due_date)
      changeTransaction(services, database, one.db_id, { due_date });
  }
}

function bookShares(services: Needs, database: string, deal: StoredDeal, commissions: StoredCommission[]): void {
  const known = transactionRecords(services).all(database, { deal: String(deal.db_id) });
  for (const commission of commissions.filter(({ db_id }) => !known.some((one) => one.commission === db_id)))
    bookTransaction(services, database, shareOf(services, database, deal, commission));
}

/**
 * Divides `whole` among an installment of a deal's transaction and the later ones. Only the deal can change the amount,
 * not the number of installments.
 */
export function divideCommission(services: Needs, database: string, first: StoredTransaction, whole: number): void {
  const all = [first, ...followersOf(services, database, first)];
  const open = all.filter(isOpen);
  const settled = all.filter((one) => !isOpen(one)).map(({ value }) => -value);
  const parts = shareOut(
    sumMoney([whole, ...settled]),
    open.map(() => 1),
  );
  for (const [i, { db_id, value }] of open.entries())
    if (value !== parts[i]) changeTransaction(services, database, db_id, { value: parts[i] });
}

/** Updates what is booked after the deal has changed. */
function follow(services: Services, database: string, before: StoredDeal, after: StoredDeal): void {
  const directBefore = directParts(services, database, before);
  followPeople(services, database, before, after);
  followAmounts(services, database, before, after);
  const own = ownIncome(services, database, after);
  // After a deal was reopened, only paid transactions are left. The next win adds what is missing.
  const isBooked = after.status === 'win' || (after.status === 'in progress' && own.some(isOpen));
  if (!isBooked) return;
  // The booked income is still that of the former commission.
  const direct = directParts(services, database, { ...after, commission: before.commission });
  const turnsGross = isGross(after) && !isGross(before);
  const isAdded = ({ db_id, has_transaction }: StoredCommission): boolean =>
    has_transaction && !direct.has(db_id) && (turnsGross || directBefore.has(db_id));
  if (usualAccount(services, database)) bookShares(services, database, after, after.commissions.filter(isAdded));
  const worth = (deal: StoredDeal, parts: Set<number>): number =>
    deal.generate_financial_income ? incomeOf(services, database, deal, parts).value : 0;
  if (own.length && worth(before, directBefore) !== worth(after, direct))
    settleIncome(services, database, after, direct);
}

/** Gives the parts' new amounts to their transactions, except for those that keep theirs. */
function followAmounts(services: Services, database: string, before: StoredDeal, after: StoredDeal): void {
  const fixed = fixedParts(services, database, before);
  const records = transactionRecords(services)
    .all(database, { deal: String(after.db_id) })
    .sort((one, other) => (one.repeat_index ?? 0) - (other.repeat_index ?? 0));
  for (const { db_id, value } of after.commissions) {
    const first = records.find(({ commission }) => commission === db_id);
    if (first && !fixed.includes(db_id)) divideCommission(services, database, first, value);
  }
}

/**
 * Updates the unpaid transactions after the deal has got another client, or its commission other payees or fewer parts.
 * Refuses another payee for a part that is already paid.
 */
function followPeople(services: Services, database: string, before: StoredDeal, after: StoredDeal): void {
  const parts = new Map(after.commissions.map((part) => [part.db_id, part]));
  const removed = before.commissions.map(({ db_id }) => db_id).filter((key) => !parts.has(key));
  if (removed.length) removeUnpaid(services, database, after, removed);
  const records = transactionRecords(services).all(database, { deal: String(after.db_id) });
  const pay = (booked: readonly StoredTransaction[], id: string | number | null): void => {
    const contact = id ? partyOf(services, database, id) : null;
    // The former payee's account and Pix key must not receive the money.
    const account = { payee: null, pix_key: '', pix_key_type: '', qrcode: '' };
    for (const { db_id } of booked) changeTransaction(services, database, db_id, { contact, ...account });
  };
  const paid = paidParts(services, database, before);
  for (const former of before.commissions) {
    const part = parts.get(former.db_id);
    if (!part || part.contact_id === former.contact_id) continue;
    if (paid.includes(former)) refuse(409, 'commissionIsPaid');
    pay(
      records.filter(({ commission }) => commission === part.db_id),
      part.contact_id,
    );
  }
  if (after.contact_id !== before.contact_id)
    pay(
      records.filter((one) => one.commission === 0 && isOpen(one)),
      after.contact_id,
    );
}

/** Deletes the deal's unpaid transactions. Returns the keys of the deleted commissions. */
function takeBack(services: Services, database: string, deal: StoredDeal): number[] {
  const direct = directParts(services, database, deal);
  const kept = removeUnpaid(services, database, deal);
  // Parts that the customer pays directly have no transaction of their own: they are booked as long as the income is.
  return deal.commissions
    .map(({ db_id }) => db_id)
    .filter((key) => !kept.has(key) && !(kept.has(0) && direct.has(key)));
}

/**
 * Deletes the unpaid transactions of a deal's commissions, or of the named ones. Series that are partly paid or known to
 * a bank stay complete. Returns the commissions whose transactions stay.
 */
function removeUnpaid(
  services: Services,
  database: string,
  { db_id }: StoredDeal,
  keys?: readonly number[],
): Set<number | undefined> {
  const parts = Map.groupBy(
    transactionRecords(services)
      .all(database, { deal: String(db_id) })
      .filter(({ commission }) => commission !== undefined && (keys?.includes(commission) ?? true))
      .sort((one, other) => (one.repeat_index ?? 0) - (other.repeat_index ?? 0)),
    // A share may also have a rest that a payment has left open.
    ({ commission, series, db_id }) => (commission ? `share ${commission}` : series || db_id),
  );
  const kept = new Set<number | undefined>();
  for (const part of parts.values()) {
    const [first] = part;
    if (part.every(isOpen)) {
      removeFollowers(services, database, first!);
      removeTransaction(services, database, first!.db_id);
    } else kept.add(first!.commission);
  }
  return kept;
}

/** Connects deals with the cash book, which books their commissions when they are won. */
export const bookDeals = (services: Services): void =>
  commissionBooks.set(services, {
    book: (database, deal, commissions) => book(services, database, deal, commissions),
    fixed: (database, deal) => fixedParts(services, database, deal),
    follow: (database, before, after) => follow(services, database, before, after),
    takeBack: (database, deal) => takeBack(services, database, deal),
  });
