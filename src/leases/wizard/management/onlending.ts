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

/** The payout of each type that the user has tried, beginning with the one before the first choice. */
export type TriedPayouts = ReadonlyMap<OnlendingType, Payout>;

/**
 * Chooses a type and adds its payout. What a type has changed, such as the guarantee, goes with it: a type that was tried
 * before is as it was left, and another one follows from the first payout. But if the user has changed the guarantee or
 * who gets the fines since the last choice, the new type follows from the payout as it is `now`.
 */
export function withTriedType(
  tried: TriedPayouts,
  now: Payout,
  type: OnlendingType,
  accountType?: string,
): TriedPayouts {
  const { onlending_type: present, fixed_day, onlending_mode } = now.onlending;
  const chosen = tried.get(present);
  const isKept = chosen?.guaranteed === now.guaranteed && chosen.onlending_charge === now.onlending_charge;
  // Fields that all types have keep what was typed last.
  const withTyped = (payout: Payout): Payout => {
    const isTyped = onlending_mode !== chosen?.onlending.onlending_mode;
    const fits = onlending_mode !== OnlendingMode.DebitBalanceDiscount || canDiscountDebts(payout, accountType);
    const typed = { fixed_day, ...(isTyped && fits && { onlending_mode }) };
    return { ...payout, onlending: { ...payout.onlending, ...typed } };
  };
  const payouts = new Map(isKept ? [...tried].map(([of, payout]) => [of, withTyped(payout)]) : []).set(present, now);
  const [first = now] = payouts.values();
  return payouts.set(type, payouts.get(type) ?? withOnlendingType(first, type, accountType));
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
