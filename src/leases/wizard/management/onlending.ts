import type { Lease } from '../../lease';
import { OnlendingMode, OnlendingType } from '../../lease-enums';

export type Payout = Pick<Lease, 'onlending' | 'guaranteed' | 'onlending_charge' | 'create_onlending_item'>;

/** A rent that is passed on as it comes in can be guaranteed only out of the digital account. */
export const canGuarantee = (type: OnlendingType, accountType?: string): boolean =>
  type !== OnlendingType.AutomaticOnReceipt || accountType === 'digital_account';

/** A landlord's debts can't be kept back from what is promised in full, or from what the bank pays out by itself. */
export const canDiscountDebts = ({ onlending, guaranteed }: Payout, accountType?: string): boolean =>
  onlending.onlending_type !== OnlendingType.AutomaticWithFixedDay &&
  !guaranteed &&
  (!accountType || accountType === 'digital_account');

export function withOnlendingType(payout: Payout, onlending_type: OnlendingType, accountType?: string): Payout {
  const onlending = { ...payout.onlending, onlending_type };
  if (onlending_type === OnlendingType.AutomaticWithFixedDay)
    return withGuaranteed({ ...payout, onlending: { ...onlending, mode: 'fixed_day', amount_days: 2 } }, true);
  return withGuaranteed({ ...payout, onlending }, payout.guaranteed && canGuarantee(onlending_type, accountType));
}

/** Whoever guarantees the rent keeps the fine and the interest, and pays in full. */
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
