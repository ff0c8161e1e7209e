import { computed, inject, Injectable, Injector } from '@angular/core';
import { percentOf } from '#core/money/money';
import type { Lease, ManagementFee } from '../../lease';
import { ManagementFeeField } from '../../lease-enums';
import { isCredit } from '../../item-kinds';
import { LeaseDraft } from '../lease-draft.service';
import { onChange } from '../on-change';
import {
  calculateProportionalRent,
  installmentHasLinkInvoice,
  percentageOf,
  punctualityDiscount,
  splitFirstRent,
} from './fees';

/** Keeps what the agency earns in step with the rent: amounts follow their percentages, and the other way round. */
@Injectable()
export class LeaseFees {
  readonly #draft = inject(LeaseDraft);
  readonly #injector = inject(Injector);
  /** Somebody has set the first rent's amount or its parts, which then no longer follow by themselves. */
  #firstRentalHasChange = false;

  /** A stay has no first rent, and that of a running lease was somebody else's to bill. */
  readonly hasFirstRent = computed(() => {
    const { in_progress, first_rental_installment } = this.#draft.lease();
    return !this.#draft.isVacationRental() && (!in_progress || first_rental_installment.length > 0);
  });

  start(): void {
    const { lease, isNew } = this.#draft;
    const rent = (): unknown => [lease().value, lease().lease_type];
    onChange(rent, () => this.#followRent(), this.#injector);
    const first = (): unknown => {
      const { next_invoice_value, next_invoice_due_date, in_progress, items } = lease();
      return [next_invoice_value, next_invoice_due_date, in_progress, items.filter(isCredit)];
    };
    onChange(first, () => this.#followFirstRent(), this.#injector);
    if (isNew()) this.#followRent();
  }

  set(field: ManagementFeeField, typed: number): void {
    const { value: rent } = this.#draft.lease();
    if (field === ManagementFeeField.FeeValue)
      return this.#change({ value: typed, percent: percentageOf(typed, rent) });
    if (field === ManagementFeeField.FeePercent) return this.#change({ percent: typed, value: percentOf(rent, typed) });
    if (field === ManagementFeeField.FirstRentValue) {
      this.#firstRentalHasChange = true;
      this.#change({ first_rent_value: typed, first_rent_percent: percentageOf(typed, rent) });
    } else this.#change({ first_rent_percent: typed, first_rent_value: percentOf(rent, typed) });
    this.#splitAgain();
    this.#followFirstRent();
  }

  setInstallmentsAmount(count: number): void {
    this.#firstRentalHasChange ||= count > 1;
    this.#draft.change(({ management_fee }) => ({ first_rental_installment: splitFirstRent(management_fee, count) }));
  }

  setInstallment(index: number, value: number): void {
    this.#firstRentalHasChange = true;
    this.#draft.change(({ first_rental_installment: parts, value: rent }) => ({
      first_rental_installment: parts.with(index, { ...parts[index]!, value, percent: percentageOf(value, rent) }),
    }));
  }

  #change(changes: Partial<ManagementFee>): void {
    this.#draft.change(({ management_fee }) => ({ management_fee: { ...management_fee, ...changes } }));
  }

  #followRent(): void {
    const lease = this.#draft.lease();
    const { management_fee: fee, value } = lease;
    const open = !installmentHasLinkInvoice(lease) && fee.first_rent_percent > 0;
    this.#draft.follow({
      management_fee: {
        ...fee,
        ...(fee.percent && { value: percentOf(value, fee.percent) }),
        ...(open && { first_rent_value: percentOf(value, fee.first_rent_percent) }),
      },
    });
    if (open) this.#splitAgain();
    this.#followFirstRent();
  }

  #splitAgain(): void {
    this.#draft.follow(({ management_fee, first_rental_installment: parts }) => ({
      first_rental_installment: splitFirstRent(management_fee, parts.length),
    }));
  }

  #followFirstRent(): void {
    const lease = this.#draft.lease();
    if (!this.#draft.isNew() || this.#draft.isVacationRental()) return;
    if (lease.in_progress) return this.#draft.follow({ first_rental_installment: [] });
    const followed = calculateProportionalRent(lease, firstRentPercent(lease));
    this.#draft.follow(this.#firstRentalHasChange ? { next_rental_value: followed.next_rental_value } : followed);
  }
}

/** An agency that takes the whole first rent takes what a punctual tenant pays. */
function firstRentPercent(lease: Lease): number | undefined {
  const percent = lease.management_fee.first_rent_percent;
  return percent === 100 && punctualityDiscount(lease) < 0 ? undefined : percent;
}
