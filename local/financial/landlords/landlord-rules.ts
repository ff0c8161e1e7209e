import { landlordRefusals } from '#financial/landlords/server-refusals';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { entriesOfInvoice } from './landlord-book.ts';
import { landlordEntries, type StoredLandlordEntry } from './landlord-records.ts';

type Needs = Pick<Services, 'db'>;

const wasSent = ({ operation_id, status }: StoredLandlordEntry): boolean => !!operation_id && !status;

/** Whether the entry, or a payout of its invoice, was sent to the bank. */
function wentToBank(services: Needs, database: string, entry: StoredLandlordEntry): boolean {
  return wasSent(entry) || (!!entry.invoice_id && entriesOfInvoice(services, database, entry.invoice_id).some(wasSent));
}

/**
 * Refuses to delete entries that other records depend on. Items of a lease can be deleted if they have an invoice and
 * the user has confirmed it.
 */
export function requireRemovable(services: Needs, database: string, id: number, confirmed = false): void {
  const entry = landlordEntries(services).get(database, id);
  if (!entry) return;
  if (wentToBank(services, database, entry))
    refuse(400, `Landlord transaction has invoice link and ${landlordRefusals.payoutWasSent}`);
  if (entry.lease_item_index && !(entry.invoice_id && confirmed))
    refuse(400, `To delete managed item, is ${landlordRefusals.entryIsOfLease}`);
}

const MONEY = ['value', 'paid_at', 'debit', 'credit', 'payee', 'pix_key'] as const;

/** Refuses to change amount or accounts after the payout. */
export function requireChangeable(
  services: Needs,
  database: string,
  entry: StoredLandlordEntry,
  changes: Partial<StoredLandlordEntry>,
): void {
  if (entry.lease_item_index && entry.transaction && changes.debit && changes.credit) refuse(400, 'itemIsSplit');
  const moved = MONEY.some((field) => {
    if (!(field in changes)) return false;
    if (field === 'value') return Math.abs(changes.value!) !== Math.abs(entry.value);
    return JSON.stringify(changes[field]) !== JSON.stringify(entry[field]);
  });
  if (moved && wentToBank(services, database, entry)) refuse(400, 'payoutIsTransferred');
}
