import type { UserProfile } from '#core/user/user-profile';
import type { EntryContact } from '#financial/financial-transaction';
import { contactRecords } from '#local/contacts/contact-records';
import type { StoredCommission, StoredDeal } from '#local/deals/deal-records';
import { commissionBooks } from '#local/deals/told-of-deals';
import { categoryFor } from '#local/invoices/category-for';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { sayFor } from '#local/settings/parameters';
import { usualAccount } from './account-records.ts';
import { type Booking, bookTransaction, removeFollowers, removeTransaction } from './cash-book.ts';
import { transactionRecords } from './transaction-records.ts';

type Needs = Pick<Services, 'db' | 'documents'>;

/** A commission goes to a user of the agency or to a contact. */
function partyOf(services: Needs, database: string, id: string | number): EntryContact | null {
  const user = services.documents.get<UserProfile>('usersProfile', String(id));
  if (user) return { db_id: user.uid, type: 'user', name: user.fullname, fullname: user.fullname };
  const contact = contactRecords(services).get(database, id);
  return contact ? { db_id: String(contact.db_id), type: contact.type, name: contact.name } : null;
}

/** What a deal brings the agency: all that it charges, or what is left of it where the customer pays the others. */
export function incomeOf(services: Needs, database: string, deal: StoredDeal): Booking {
  const [category, subcategory] =
    deal.interest === 'buy' ? ['Vendas', 'Comissão de venda'] : ['Receitas', 'Taxa do primeiro aluguel'];
  return {
    transaction_type: 'income',
    value: deal.generate_gross_receipt ? deal.commission : deal.net_commission,
    description: `${sayFor(services, database)('Comissão')}: ${deal.title}`,
    ...categoryFor(services, database, 'revenue', category, subcategory),
    contact: deal.contact_id ? partyOf(services, database, deal.contact_id) : null,
    deal_key: String(deal.db_id),
    commission: 0,
  };
}

/** What somebody gets of it. */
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

function book(services: Services, database: string, deal: StoredDeal, commissions: StoredCommission[]): number[] {
  // Who keeps no money here wins deals all the same.
  if (!usualAccount(services, database)) return [];
  const known = transactionRecords(services).all(database, { deal: String(deal.db_id) });
  const income = deal.generate_financial_income ? incomeOf(services, database, deal) : undefined;
  if (income?.value && !known.some((one) => one.transaction_type === 'income'))
    bookTransaction(services, database, { ...income, due_date: agencyDay() });
  // Of a net income the others have had their part already.
  if (!income || deal.generate_gross_receipt)
    for (const commission of commissions.filter(({ db_id }) => !known.some((one) => one.commission === db_id)))
      bookTransaction(services, database, shareOf(services, database, deal, commission));
  return commissions.map((commission) => commission.db_id);
}

/** What somebody has begun to pay, or a bank knows of, stays whole. */
function takeBack(services: Services, database: string, deal: StoredDeal): number[] {
  const parts = Map.groupBy(
    transactionRecords(services)
      .all(database, { deal: String(deal.db_id) })
      .filter(({ commission }) => commission !== undefined)
      .sort((one, other) => (one.repeat_index ?? 0) - (other.repeat_index ?? 0)),
    ({ commission }) => commission,
  );
  const open = [...parts].filter(([, part]) =>
    part.every(({ paid, lines, operation_id }) => !paid && !lines.length && !operation_id),
  );
  for (const [, [first]] of open) {
    removeFollowers(services, database, first!);
    removeTransaction(services, database, first!.db_id);
  }
  const gone = new Set(open.map(([key]) => key));
  // Those without a transaction of their own stood in the books with the agency's income.
  return deal.commissions.map(({ db_id }) => db_id).filter((key) => gone.has(parts.has(key) ? key : 0));
}

/** Deals hand their commissions over when they are won. */
export const bookDeals = (services: Services): void =>
  commissionBooks.tell(services, {
    book: (database, deal, commissions) => book(services, database, deal, commissions),
    takeBack: (database, deal) => takeBack(services, database, deal),
  });
