/*
 * Turns the entry fields that a client sends into values fit to store. `changesOfEntry` sets only
 * fields that were sent, so an absent field stays untouched while an empty one is cleared.
 * `sidesOfEntry` handles the accounts separately, because the direction decides which of them must
 * belong to the agency. Input that can't be used ends in a refusal with status 400, apart from a
 * few repetition fields that fall back to a usable value.
 */
import { type Day, readDay } from '#core/dates/day';
import type { AccountChoice } from '#financial/financial-account';
import type { EntryContact, FinancialEntry } from '#financial/financial-transaction';
import { RepeatTypeEnum, repeatFrequencies } from '#financial/financial-enums';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { financialAccounts } from './account-records.ts';

/**
 * Free texts. A null is stored as an empty string, so these fields never become null here.
 */
const TEXTS = [
  'description',
  'category',
  'subcategory',
  'pix_key',
  'pix_key_type',
  'qrcode',
  'property_address',
] as const;
/** Into an account of the agency, out of one, or between two. */
export type Direction = 'in' | 'out' | 'between';

/**
 * `debit` and `credit` are keys of the agency's own accounts. `payee` describes the receiving
 * account of an outgoing entry and isn't looked up.
 */
interface Sides {
  debit: number | null;
  credit: number | null;
  payee: AccountChoice | null;
}

/** The changes to fields that the cash book and landlord accounts share. */
export function changesOfEntry(
  sent: Partial<FinancialEntry>,
): Partial<Omit<FinancialEntry, 'account_debit' | 'account_credit' | 'attachments' | 'custom_json'>> {
  const changes: Partial<FinancialEntry> = {};
  for (const field of TEXTS) if (sent[field] !== undefined) changes[field] = String(sent[field] ?? '');
  // Without a category, the subcategory is the word for "none" in the user's language.
  if (sent.category === '') changes.subcategory = '';
  if (sent.value !== undefined) {
    // Null and an empty string both convert to 0 and are accepted; a text such as "abc" gives NaN
    // and is refused.
    changes.value = Number(sent.value);
    if (!Number.isFinite(changes.value)) refuse(400, 'Value is invalid');
  }
  if (sent.contact !== undefined) changes.contact = sent.contact && toContact(sent.contact);
  for (const field of ['paid_at', 'due_date'] as const) {
    if (sent[field] !== undefined) changes[field] = sent[field] ? plausibleDay(sent[field]) : null;
  }
  if (sent.repeat_type !== undefined) {
    if (!Object.values(RepeatTypeEnum).includes(sent.repeat_type)) refuse(400, 'Repetition is invalid');
    changes.repeat_type = sent.repeat_type;
  }
  // An unknown frequency becomes empty instead of being refused, and `dayOfSeries` counts an empty
  // one as monthly.
  if (sent.repeat_frequency !== undefined) {
    changes.repeat_frequency = repeatFrequencies.find((frequency) => frequency === sent.repeat_frequency) ?? '';
  }
  // Null and 0 are kept as sent. Anything else ends up a whole number from 1 to 999: 2.7 becomes
  // 2, -4 becomes 1, 5000 becomes 999, and a text that isn't a number becomes 1.
  if (sent.repeat_total !== undefined)
    changes.repeat_total = sent.repeat_total && Math.min(Math.max(Math.trunc(Number(sent.repeat_total)) || 1, 1), 999);
  for (const field of ['invoice_id', 'property_id'] as const)
    if (sent[field] !== undefined) changes[field] = sent[field] ? String(sent[field]) : null;
  if (sent.lease !== undefined)
    changes.lease = sent.lease && { db_id: Number(sent.lease.db_id), code: String(sent.lease.code) };
  return changes;
}

/** The accounts named in the request, or nothing if it names none. */
export function sidesOfEntry(
  services: Pick<Services, 'db'>,
  database: string,
  { account_debit, account_credit }: Pick<Partial<FinancialEntry>, 'account_debit' | 'account_credit'>,
  direction: Direction,
): Partial<Sides> {
  // No choice, or one without a key, means no account. A key that this database doesn't have is
  // refused, so an entry can't point to a missing account.
  const own = (choice: AccountChoice | null): number | null => {
    if (!choice?.db_id) return null;
    return financialAccounts(services).get(database, choice.db_id)?.db_id ?? refuse(400, 'Account not found');
  };
  const sides: Partial<Sides> = {};
  // For incoming money a sent debit account is ignored, since only the credited side is the
  // agency's.
  if (account_debit !== undefined && direction !== 'in') sides.debit = own(account_debit);
  if (account_credit === undefined) return sides;
  if (direction !== 'out') sides.credit = own(account_credit);
  else
    sides.payee = account_credit && {
      ...(account_credit.db_id && { db_id: String(account_credit.db_id) }),
      name: String(account_credit.name ?? ''),
    };
  return sides;
}

/** A mistyped year would create thousands of repetitions. */
function plausibleDay(text: string): Day {
  // Days compare as text, so the year alone works as a limit: 1990-01-01 is the first day accepted
  // and 2099-12-31 the last.
  const day = readDay(text);
  return day && day > '1990' && day < '2100' ? day : refuse(400, 'dateInvalid');
}

/**
 * Copies only the listed fields, so anything else in the sent contact is dropped. Empty ones are
 * left out, except the name, which falls back to the full name and then to an empty string.
 */
function toContact({
  db_id,
  type,
  name,
  fullname,
  profile_image_url,
  contact_id,
  contact_type,
  email,
}: EntryContact): EntryContact {
  return {
    ...(db_id && { db_id: String(db_id) }),
    ...(type && { type }),
    name: String(name ?? fullname ?? ''),
    ...(fullname && { fullname }),
    ...(profile_image_url && { profile_image_url }),
    ...(contact_id && { contact_id }),
    ...(contact_type && { contact_type }),
    ...(email && { email }),
  };
}
