import { editedGroups } from '#core/utils/edited-over';
import type { Clash } from '#core/utils/merged-lines';
import type { Lease } from '../../lease';
import { OnlendingMode, OnlendingType } from '../../lease-enums';

export type Payout = Pick<Lease, 'onlending' | 'guaranteed' | 'onlending_charge' | 'create_onlending_item'>;

/** If the rent is paid out on receipt, the agency can guarantee it only from its digital account. */
export const canGuarantee = (type: OnlendingType, accountType?: string): boolean =>
  type !== OnlendingType.AutomaticOnReceipt || accountType === 'digital_account';

/** Debts can't be deducted from a guaranteed rent, or from payouts that the bank makes automatically on a fixed day. */
export const canDiscountDebts = ({ onlending, guaranteed }: Payout, accountType?: string): boolean =>
  onlending.onlending_type !== OnlendingType.AutomaticWithFixedDay &&
  !guaranteed &&
  (!accountType || accountType === 'digital_account');

/** Whether automatic payouts leave a fee that exceeds the first rent unpaid, although they could deduct it. */
export const leavesDebt = (payout: Payout, accountType?: string): boolean =>
  payout.onlending.onlending_type === OnlendingType.AutomaticOnReceipt &&
  payout.onlending.onlending_mode !== OnlendingMode.DebitBalanceDiscount &&
  canDiscountDebts(payout, accountType);

/** Rent that is paid out on a fixed day is guaranteed. */
export function withOnlendingType(payout: Payout, onlending_type: OnlendingType, accountType?: string): Payout {
  const onlending = { ...payout.onlending, onlending_type };
  if (onlending_type === OnlendingType.AutomaticWithFixedDay)
    return withGuaranteed({ ...payout, onlending: { ...onlending, mode: 'fixed_day', amount_days: 2 } }, true);
  return withGuaranteed({ ...payout, onlending }, payout.guaranteed && canGuarantee(onlending_type, accountType));
}

/** An agency that guarantees the rent keeps fines and interest. Automatic payouts then deduct no debts. */
export function withGuaranteed(payout: Payout, guaranteed: boolean): Payout {
  const { onlending, onlending_charge, create_onlending_item } = payout;
  if (!guaranteed) return { onlending, guaranteed, onlending_charge, create_onlending_item };
  const { onlending_type: type } = onlending;
  return withoutDeductions({
    guaranteed,
    onlending_charge,
    create_onlending_item: create_onlending_item || type === OnlendingType.Manual,
    onlending: {
      ...onlending,
      ...(type === OnlendingType.AutomaticOnReceipt && { mode: 'amount_days', amount_days: 2 }),
    },
  });
}

function withoutDeductions(payout: Payout): Payout {
  const { onlending_mode: mode, onlending_type: type } = payout.onlending;
  const deducts = mode === OnlendingMode.DebitBalanceDiscount && type !== OnlendingType.Manual;
  const onlending_mode = deducts ? OnlendingMode.WithoutDebitBalanceDiscount : mode;
  return { ...payout, onlending_charge: false, onlending: { ...payout.onlending, onlending_mode } };
}

const kindOf = ({ onlending, guaranteed }: Payout): string => `${onlending.onlending_type} ${guaranteed}`;

/** Merges the user's changes since `known` into the `latest` payout. If both have changed its kind, the user's counts. */
export function payoutOver(own: Payout, known: Payout, latest: Payout, clashes: Clash[]): Payout {
  const [mine, before, theirs] = [own, known, latest].map(kindOf);
  if (mine !== before && theirs !== before && mine !== theirs) {
    clashes.push({ member: 'onlending' });
    return own;
  }
  const merged = editedGroups(own, known, latest, clashes);
  return merged.guaranteed ? withoutDeductions(merged) : merged;
}
