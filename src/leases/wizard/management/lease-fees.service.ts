/*
 * Recalculates the agency's fees, the installments of the first one and the next rent value
 * whenever something they depend on changes. Typed values come in through the set methods; changes
 * elsewhere in the draft come in through the two watchers that start() sets up, one for the rent
 * and one for the first invoice. One flag decides whether the fee on the first rent is still
 * calculated or left as it was set. Call start() after the draft has its lease, because it reads
 * there whether the lease is new.
 */
import { computed, inject, Injectable, Injector } from '@angular/core';
import { percentOf } from '#core/money/money';
import type { Lease, ManagementFee } from '../../lease';
import { ManagementFeeField } from '../../lease-enums';
import { isCredit } from '../../item-kinds';
import { feeOn } from '../../management-fee';
import { LeaseDraft } from '../lease-draft.service';
import { onChange } from '../on-change';
import {
  calculateProportionalRent,
  installmentHasLinkInvoice,
  isEvenlySplit,
  percentageOf,
  punctualityDiscount,
  splitFirstRent,
} from './fees';

/** Keeps amounts and percentages of the agency's fees consistent when the user changes one of them, or the rent. */
@Injectable()
export class LeaseFees {
  readonly #draft = inject(LeaseDraft);
  readonly #injector = inject(Injector);
  /** The lease is stored, or the user has set the fee on the first rent or its installments: they are no longer calculated. */
  #firstRentalHasChange = false;

  /** False for vacation rentals, and for leases whose first rent was billed before they were registered here. */
  readonly hasFirstRent = computed(() => {
    const { in_progress, first_rental_installment } = this.#draft.lease();
    return !this.#draft.isVacationRental() && (!in_progress || first_rental_installment.length > 0);
  });

  start(): void {
    const { lease, isNew } = this.#draft;
    this.#firstRentalHasChange = !isNew();
    const rent = (): unknown => [lease().value, lease().lease_type, lease().in_progress];
    onChange(rent, () => this.#followRent(), this.#injector);
    const first = (): unknown => {
      const { next_invoice_value, next_invoice_due_date, in_progress, items } = lease();
      // The next rental value is left out, because #followFirstRent writes it and would otherwise
      // set off its own watcher.
      return [next_invoice_value, next_invoice_due_date, in_progress, items.filter(isCredit)];
    };
    onChange(first, () => this.#followFirstRent(), this.#injector);
    if (isNew()) this.#followRent();
  }

  set(field: ManagementFeeField, typed: number): void {
    const { value: rent, management_fee, first_rental_installment: parts } = this.#draft.lease();
    if (field === ManagementFeeField.FeeValue)
      return this.#change({ value: typed, percent: percentageOf(typed, rent) });
    if (field === ManagementFeeField.FeePercent) return this.#change({ percent: typed, value: percentOf(rent, typed) });
    // Must be checked before the fee changes, because the installments are compared with the old
    // one. Two of 1,500 split 3,000 evenly and are split again; 2,000 and 1,650 do not split 3,300
    // and stay as typed.
    const isTyped = this.#firstRentalHasChange && !isEvenlySplit(management_fee, parts);
    if (field === ManagementFeeField.FirstRentValue) {
      // A typed percentage does not set the flag, so in a new lease the amount goes on following
      // the rent.
      this.#firstRentalHasChange = true;
      this.#change({ first_rent_value: typed, first_rent_percent: percentageOf(typed, rent) });
    } else this.#change({ first_rent_percent: typed, first_rent_value: percentOf(rent, typed) });
    if (!isTyped) this.#split(parts.length);
    // Comes after the split, because in a new lease without a fixed fee it replaces the
    // installments with calculated ones.
    this.#followFirstRent();
  }

  setInstallmentsAmount(count: number): void {
    this.#firstRentalHasChange ||= count > 1;
    const { value, management_fee: fee } = this.#draft.lease();
    // An amount of 0 is first worked out from the percentage, so that there is something to split.
    this.#change({ first_rent_value: fee.first_rent_value || percentOf(value, fee.first_rent_percent) });
    this.#split(count);
  }

  /**
   * The other installments are not adjusted. The index must exist, since with() throws a
   * RangeError outside the array.
   */
  setInstallment(index: number, value: number): void {
    this.#firstRentalHasChange = true;
    this.#draft.change(({ first_rental_installment: parts, value: rent }) => ({
      first_rental_installment: parts.with(index, { ...parts[index]!, value, percent: percentageOf(value, rent) }),
    }));
  }

  #change(changes: Partial<ManagementFee>): void {
    this.#draft.change(({ management_fee }) => ({ management_fee: { ...management_fee, ...changes } }));
  }

  #split(count: number): void {
    this.#draft.follow(({ management_fee }) => ({ first_rental_installment: splitFirstRent(management_fee, count) }));
  }

  #followRent(): void {
    const lease = this.#draft.lease();
    const { management_fee: fee, value, in_progress } = lease;
    // For a running or already billed lease only the regular fee follows the rent.
    const first = in_progress || installmentHasLinkInvoice(lease) ? {} : this.#firstRentOf(value, fee);
    this.#draft.follow({ management_fee: { ...fee, value: feeOn(value, fee), ...first } });
    // The watcher of the first invoice does not look at the rent, so this has to be called from
    // here.
    this.#followFirstRent();
  }

  /** An amount that is set stays as it is, and its percentage follows. */
  #firstRentOf(rent: number, { first_rent_value, first_rent_percent }: ManagementFee): Partial<ManagementFee> {
    return this.#firstRentalHasChange && first_rent_value
      ? { first_rent_percent: percentageOf(first_rent_value, rent) }
      : { first_rent_value: percentOf(rent, first_rent_percent) };
  }

  #followFirstRent(): void {
    const lease = this.#draft.lease();
    if (!this.#draft.isNew() || this.#draft.isVacationRental()) return;
    // Without installments, hasFirstRent is false for a running lease.
    if (lease.in_progress) return this.#draft.follow({ first_rental_installment: [] });
    const followed = calculateProportionalRent(lease, firstRentPercent(lease));
    // Once the fee is fixed, taking over the whole result would overwrite the amount and
    // installments that were set.
    this.#draft.follow(this.#firstRentalHasChange ? { next_rental_value: followed.next_rental_value } : followed);
  }
}

/** Undefined (all that a punctual tenant pays) if the agency takes 100 % and there is a discount for paying in time. */
function firstRentPercent(lease: Lease): number | undefined {
  const percent = lease.management_fee.first_rent_percent;
  // Discounts are negative amounts. With a rent of 1,000 and a discount of 100, undefined leads to
  // a fee of 900.
  return percent === 100 && punctualityDiscount(lease) < 0 ? undefined : percent;
}
