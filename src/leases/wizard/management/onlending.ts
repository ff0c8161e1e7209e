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

/**
 * A fixed day needs a guaranteed rent, so it switches the guarantee on. When the user chooses another type, the payout
 * is as it was `before` the fixed day.
 */
export function withOnlendingType(
  now: Payout,
  onlending_type: OnlendingType,
  accountType?: string,
  before: Payout = { ...now, guaranteed: false },
): Payout {
  const { fixed_day, onlending_type: type } = now.onlending;
  const leavesDay = type === OnlendingType.AutomaticWithFixedDay && onlending_type !== type;
  const payout = leavesDay ? before : now;
  const onlending = { ...payout.onlending, fixed_day, onlending_type };
  if (onlending_type === OnlendingType.AutomaticWithFixedDay)
    return withGuaranteed({ ...payout, onlending: { ...onlending, mode: 'fixed_day', amount_days: 2 } }, true);
  return withGuaranteed({ ...payout, onlending }, payout.guaranteed && canGuarantee(onlending_type, accountType));
}

/** An agency that guarantees the rent keeps fines and interest, and deducts no debts. */
export function withGuaranteed(payout: Payout, guaranteed: boolean): Payout {
  const { onlending, onlending_charge, create_onlending_item } = payout;
  if (!guaranteed) return { onlending, guaranteed, onlending_charge, create_onlending_item };
  const { onlending_type: type, onlending_mode: mode } = onlending;
  return {
    guaranteed,
    onlending_charge: false,
    create_onlending_item: create_onlending_item || type === OnlendingType.Manual,
    onlending: {
      ...onlending,
      ...(type === OnlendingType.AutomaticOnReceipt && { mode: 'amount_days', amount_days: 2 }),
      onlending_mode: mode === OnlendingMode.DebitBalanceDiscount ? OnlendingMode.WithoutDebitBalanceDiscount : mode,
    },
  };
}
