/*
 * Turns stored landlord accounts and entries into the shapes that clients receive. Numeric keys
 * become strings, and what the records hold as a key, such as the contact or the agency's
 * accounts, is looked up and filled in. The caller supplies the balance and the rows, already
 * chosen and in the order in which they are returned.
 */
import { pick } from '#core/utils/pick';
import type { LandlordAccount, LandlordTransaction } from '#financial/landlords/landlord-account';
import { contactRecords } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import { sayFor } from '#local/settings/parameters';
import { accountChoice, accountsByKey } from '../account-records.ts';
import { attachmentsOf } from '../attachments.ts';
import { plainEntryFields, type StoredLandlordAccount, type StoredLandlordEntry } from './landlord-records.ts';

export function toLandlordAccount(
  services: Pick<Services, 'db'>,
  database: string,
  account: StoredLandlordAccount,
  balance: number,
): LandlordAccount {
  // A contact that can't be found still gives a complete account: a person with an empty name and
  // image.
  const contact = contactRecords(services).get(database, account.contact_id);
  return {
    landlord_account_id: String(account.db_id),
    contact_id: String(account.contact_id),
    contact_type: contact?.type === 'organization' ? 'organization' : 'person',
    contact_name: contact?.name ?? '',
    contact_profile_image: contact?.profile_image_url ?? '',
    balance,
  };
}

/** Converts entries for clients, with signed values. */
export function toLandlordTransactions(
  services: Pick<Services, 'db' | 'documents'>,
  database: string,
  rows: readonly StoredLandlordEntry[],
): LandlordTransaction[] {
  const say = sayFor(services, database);
  const accounts = accountsByKey(services, database);
  // Fetched once for the whole list, then looked up by entry key for each row.
  const files = attachmentsOf(
    services,
    database,
    'landlord',
    rows.map((row) => row.db_id),
  );
  // A payee stored in the entry wins over the agency's own credited account. `transaction_paid`
  // needs a bank operation as well as `settled`, so a repair paid without one shows false although
  // it counts in the balance.
  return rows.map((entry) => {
    // Fields such as `settled`, `series` and `told` stay out of the answer, because an entry's
    // fields reach it through this list or by name below.
    const plain = pick(entry, plainEntryFields);
    return {
      ...plain,
      ...(plain.parts && {
        parts: plain.parts.map((part) => ({ ...part, description: say(part.description) })),
      }),
      landlord_transaction_id: String(entry.db_id),
      landlord_account_id: String(entry.account),
      value: entry.value,
      paid_at: entry.paid_at,
      due_date: entry.due_date,
      contact: entry.contact,
      account_debit: accountChoice(accounts.get(entry.debit ?? 0)),
      account_credit: entry.payee ?? accountChoice(accounts.get(entry.credit ?? 0)),
      repeat_index: entry.repeat_index,
      attachments: files(entry.db_id),
      custom_json: { logs: entry.logs },
      status: entry.status,
      invoice_is_paid: entry.invoice_is_paid,
      guaranteed_rental: entry.guaranteed_rental,
      invoice_onlending_split: entry.invoice_onlending_split,
      nota_fiscal_key: entry.nota_fiscal_key,
      transaction_operation_id: entry.operation_id,
      transaction_paid: !!entry.operation_id && entry.settled,
      ...(entry.simulated && { simulated: true }),
      financial_transaction_id: entry.transaction === null ? null : String(entry.transaction),
    };
  });
}
