import { percentOf, shareOut, sumMoney, toCents } from '#core/money/money';
import { type Fault, faultsOf } from '../../inputs/faults';
import { isKept } from '../../inputs/items/item-rules';
import type { FirstRentInstallment, Lease } from '../../lease';
import { concernsLandlords, isCredit } from '../../item-kinds';
import { OnlendingType } from '../../lease-enums';
import type { LeaseItem } from '../../lease-item';
import { addUpTo100, hasAccount } from './beneficiaries';

/** Six decimals, because the server bills the percentage and must arrive at the same amount to the cent. */
export const percentageOf = (part: number, whole: number): number =>
  whole ? Number(((part / whole) * 100).toFixed(6)) : 0;

/** Splits the fee on the first rent into equal parts. Returns an empty list for a single part. */
export function splitFirstRent(
  { first_rent_value, first_rent_percent }: Lease['management_fee'],
  count: number,
): FirstRentInstallment[] {
  if (count < 2) return [];
  const equal = Array<number>(count).fill(1);
  const percents = shareOut(first_rent_percent, equal);
  return shareOut(first_rent_value, equal).map((value, i) => ({ value, percent: percents[i], invoice_id: null }));
}

/** Whether the user has typed none of the installments. */
export const isEvenlySplit = (fee: Lease['management_fee'], parts: readonly FirstRentInstallment[]): boolean =>
  splitFirstRent(fee, parts.length).every(({ value }, i) => value === parts[i]!.value);

/** The difference between the fee on the first rent and its installments. */
export const installmentTotalValue = ({ management_fee, first_rental_installment }: Lease): number =>
  sumMoney([management_fee.first_rent_value, ...first_rental_installment.map(({ value }) => -value)]);

export const installmentHasLinkInvoice = ({ has_invoice, first_rental_installment }: Lease): boolean =>
  has_invoice || first_rental_installment.some(({ invoice_id }) => invoice_id);

const startsInTime = ({ start_date }: LeaseItem, lease: Lease): boolean =>
  !start_date || start_date < (lease.next_invoice_due_date ?? '');

/** The base for the fee on the first rent: the next invoice, adjusted by the credits that landlords bear. */
function nextRentalValue(lease: Lease): number {
  const borne = lease.items.filter(
    (item) => isKept(item) && isCredit(item) && concernsLandlords(item) && !item.until_due_date,
  );
  const amounts = borne.map((item) => {
    if (!item.charge_management_fee) return Math.abs(item.value);
    return startsInTime(item, lease) ? -Math.abs(item.value) : 0;
  });
  return Math.max(sumMoney([lease.next_invoice_value, ...amounts]), 0);
}

const creditsWithFee = ({ items }: Lease): LeaseItem[] =>
  items.filter((item) => isKept(item) && isCredit(item) && item.charge_management_fee);
const sumOf = (items: readonly LeaseItem[]): number => sumMoney(items.map(({ value }) => value));

/** The credits for paying by the due date that also lower the agency's fee; negative. */
export const punctualityDiscount = (lease: Lease): number =>
  sumOf(creditsWithFee(lease).filter((item) => item.until_due_date && startsInTime(item, lease)));

/** What the tenant pays by the due date of the first invoice, without the discount that the landlords bear then. */
export const paidInTime = (lease: Lease): number =>
  Math.max(
    sumMoney([
      lease.next_invoice_value,
      ...lease.items
        .filter((item) => isKept(item) && isCredit(item) && item.until_due_date && startsInTime(item, lease))
        .map((item) => (concernsLandlords(item) ? item.value : 0)),
    ]),
    0,
  );

/** Whether a new lease begins with rent-free months. The fee on the first rent then waits for a rent that is paid. */
export const beginsRentFree = (lease: Lease): boolean =>
  lease.value > 0 &&
  lease.value + sumOf(creditsWithFee(lease).filter((item) => !item.until_due_date && startsInTime(item, lease))) <= 0;

/**
 * Calculates the fee on the first rent of a new lease. With `percent` it is that part of the rent minus the credits
 * that lower the fee, unless they cover all of it and so postpone the first rent. Without, it is all that a punctual
 * tenant pays; if the first invoice is lower than that, the rest is taken from the second one.
 */
export function calculateProportionalRent(lease: Lease, percent?: number): Partial<Lease> {
  const next_rental_value = nextRentalValue(lease);
  const withFee = (first_rent_value: number, parts: number[] = []): Partial<Lease> => ({
    next_rental_value,
    management_fee: { ...lease.management_fee, first_rent_value },
    first_rental_installment: parts.map((value) => ({ value, invoice_id: null })),
  });
  if (percent !== undefined) {
    const rest = toCents(lease.value + sumOf(creditsWithFee(lease)));
    return withFee(percentOf(rest > 0 ? rest : lease.value, percent));
  }
  const discount = punctualityDiscount(lease);
  const rest = toCents(lease.value + discount);
  if (discount >= 0 || rest <= 0) return { next_rental_value };
  return withFee(
    rest,
    next_rental_value && rest > next_rental_value ? [next_rental_value, toCents(rest - next_rental_value)] : [],
  );
}

/** Whether the fee on the first rent is a percentage of `next_rental_value`. Credits may lower one and not the other. */
export const isFeeBase = ({ next_rental_value: base, management_fee: fee }: Lease): boolean =>
  !!base && percentOf(base, fee.first_rent_percent) === fee.first_rent_value;

/** The faults that keep the user on the third step. */
export function managementFaults(lease: Lease): Fault[] {
  const { management_fee: fee, onlending, beneficiaries, first_rental_installment: parts } = lease;
  if (fee.management_type === 'own_properties') return [];
  const type = onlending.onlending_type;
  const uneven = parts.length && !installmentHasLinkInvoice(lease) && installmentTotalValue(lease);
  return faultsOf([
    [fee.percent > 100, 'management_fee_above_rent', 'percent'],
    [uneven, 'first_rent_installments_sum_invalid'],
    [!addUpTo100(beneficiaries), 'beneficiaries_percent_error'],
    [beneficiaries.some(({ percent }) => !percent), 'beneficiary_percent_missing'],
    [
      type !== OnlendingType.Manual && !beneficiaries.every((payee) => hasAccount(payee, type)),
      'lease_error_save_beneficiary_bank_required',
    ],
  ]);
}
