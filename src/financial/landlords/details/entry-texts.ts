/*
 * Turns an entry into the two texts that describe it in a list. The address and the lease text are
 * prepared first, then the kind of entry decides which of them, or the contact or description,
 * leads and which follows. Empty parts are dropped when texts are joined, so no separator is left
 * dangling.
 */
import type { LandlordTransaction } from '../landlord-account';

type Say = (key: string) => string;

/**
 * For example, 'Lease 12', '' and 'Fee' joined by ' - ' give 'Lease 12 - Fee'.
 */
const joined = (by: string, ...parts: (string | false | null | undefined)[]): string => parts.filter(Boolean).join(by);

/** The address of some entries already contains the complement. */
function addressOf({
  property_address: address,
  property_address_complement: complement,
}: LandlordTransaction): string {
  // 'Main 10 - Apt 2' with the complement 'Apt 2' stays as it is, while 'Main 10' becomes 'Main 10
  // - Apt 2'.
  return address && joined(' - ', address, !address.endsWith(` - ${complement}`) && complement);
}

/** Title and second line of an entry. */
export function entryTexts(entry: LandlordTransaction, say: Say): { title: string; more: string } {
  const { transaction_type: kind, description, contact } = entry;
  const address = addressOf(entry);
  const lease = entry.lease && `${say('lease')} ${entry.lease.code}`;
  switch (kind) {
    case 'invoice': {
      const guarantee = entry.guaranteed_rental && say(entry.invoice_is_paid ? 'rent_guaranteed' : 'rent_not_received');
      return { title: address || say('invoice'), more: joined(' - ', lease || description, guarantee) };
    }
    case 'management_fee':
      // With neither address nor lease the title is already the kind, so the second line gives the
      // description instead.
      return { title: address || say(kind), more: joined(' - ', lease, address || lease ? say(kind) : description) };
    case 'first_management_fee':
      return { title: address || say(kind), more: joined(' - ', lease, joined(' ', say(kind), description)) };
    case 'onlending':
    case 'onlending_beneficiary': {
      const what = joined(': ', kind !== 'onlending' && contact?.name, description || say('bank_transfer'));
      return {
        title: say(`${kind}_balance`),
        more: joined(' - ', lease, what, entry.guaranteed_rental && say('rent_guaranteed'), entry.status),
      };
    }
    default: {
      if (entry.lease_item_index)
        return {
          title: lease ? `${lease} - ${say('lease_managed_item')}` : '',
          more: description || entry.lease_item_description,
        };
      // The third of twelve instalments gives '3/12'.
      const part =
        entry.repeat_type === 'installment' && !!entry.repeat_index && `${entry.repeat_index}/${entry.repeat_total}`;
      return {
        title: contact?.name || address || say('transaction'),
        more: joined(' - ', joined(' ', description, part), contact?.name && address),
      };
    }
  }
}
