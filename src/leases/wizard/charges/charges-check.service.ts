import { computed, inject, Injectable, signal } from '@angular/core';
import type { Day } from '#core/dates/day';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { itemFaults } from '../../inputs/items/item-rules';
import { earliestBillDate } from '../../lease-item';
import { LeaseDraft } from '../lease-draft.service';
import { hasPastInstallment } from './lease-items';
import { hasNextInvoice } from './next-invoice';

/** Checks the second step. A service, so that the check also works before the step's components have loaded. */
@Injectable()
export class ChargesCheck {
  readonly #draft = inject(LeaseDraft);
  readonly #texts = inject(TranslateUtils);
  readonly #dates = inject(Dates);

  /** The fault that `LeaseItemListComponent` found in a landlord's data: a translation key, or ''. */
  readonly landlordFault = signal('');
  readonly periodStart = computed(() =>
    this.#draft.isVacationRental() ? null : this.#draft.lease().next_invoice_start_at,
  );
  /** When the next invoice is due and generated, if the lease has one. */
  readonly nextInvoice = computed((): { due: Day | null; made: Day | null } => {
    const lease = this.#draft.lease();
    const { next_invoice_due_date: due, next_invoice_generate_in: made } = lease;
    return hasNextInvoice(lease) && this.periodStart() ? { due, made } : { due: null, made: null };
  });

  /** The first fault that keeps the user on this step: a translation key or a translated text. */
  readonly problem = computed(() => {
    const [lease, start] = [this.#draft.lease(), this.periodStart()];
    const message = lease.items.flatMap((item) => itemFaults(item, start))[0]?.message;
    if (message === 'lease_item_managed_due_date_invalid')
      return `${this.#texts.getTranslation(message)} ${this.#dates.format(earliestBillDate(start!))}`;
    if (message) return message;
    return hasPastInstallment(lease, this.#draft.today())
      ? 'lease_vacation_rental_due_date_invalid'
      : this.landlordFault();
  });
}
