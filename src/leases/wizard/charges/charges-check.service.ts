import { computed, inject, Injectable, signal } from '@angular/core';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { itemFaults } from '../../inputs/items/item-rules';
import { earliestBillDate } from '../../lease-item';
import { LeaseDraft } from '../lease-draft.service';
import { hasPastInstallment } from './lease-items';

/** The check of the second step, which holds also while that step's code hasn't been loaded. */
@Injectable()
export class ChargesCheck {
  readonly #draft = inject(LeaseDraft);
  readonly #texts = inject(TranslateUtils);
  readonly #dates = inject(Dates);

  /** What the items' editors have found missing of a landlord: a translation key. */
  readonly landlordFault = signal('');
  readonly periodStart = computed(() =>
    this.#draft.isVacationRental() ? null : this.#draft.lease().next_invoice_start_at,
  );

  /** What keeps somebody on the step: a translation key or a text. */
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
