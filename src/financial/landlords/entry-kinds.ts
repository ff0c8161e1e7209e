import type { LandlordTransaction } from './landlord-account';

type EntryType = LandlordTransaction['transaction_type'];

interface EntryKind {
  /** The effect on the landlord's balance. A "signed" value does what its sign says. */
  effect: 'raises' | 'lowers' | 'signed';
  /** Money that leaves for the landlord or a beneficiary. */
  payout: boolean;
  /** The agency's own income, which needs a nota fiscal. */
  fee: boolean;
}

/** What each type of entry in a landlord's account means, for client and services. */
export const entryKinds: Readonly<Record<EntryType, EntryKind>> = {
  income: { effect: 'raises', payout: false, fee: false },
  expense: { effect: 'lowers', payout: false, fee: false },
  invoice: { effect: 'signed', payout: false, fee: false },
  onlending: { effect: 'lowers', payout: true, fee: false },
  onlending_beneficiary: { effect: 'lowers', payout: true, fee: false },
  management_fee: { effect: 'lowers', payout: false, fee: true },
  first_management_fee: { effect: 'lowers', payout: false, fee: true },
};

interface Kind {
  transaction_type: EntryType;
}

export const isEntryType = (text: unknown): text is EntryType =>
  typeof text === 'string' && Object.hasOwn(entryKinds, text);

const typesWith = (mark: 'payout' | 'fee'): EntryType[] =>
  (Object.keys(entryKinds) as EntryType[]).filter((type) => entryKinds[type][mark]);

/** For queries. */
export const payoutTypes = typesWith('payout');
const feeTypes = typesWith('fee');

// An agency's own services may send types that aren't in the table. They are neither payouts nor fees.
export const isPayout = ({ transaction_type }: Kind): boolean => payoutTypes.includes(transaction_type);

export const isFee = ({ transaction_type }: Kind): boolean => feeTypes.includes(transaction_type);
