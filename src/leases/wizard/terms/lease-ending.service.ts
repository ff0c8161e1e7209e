/*
 * Applies a new lease status to the draft and then walks the user through its consequences.
 * setStatus changes the draft first, starts the request for the final bill in the background, and
 * asks its questions one after another. Two private fields remember the stay before it was
 * shortened or canceled, so that a later change of status can bring it back. Canceling an
 * insurance takes effect at the broker immediately, unlike the edits to the draft.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { clockAt } from '#core/dates/instant';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { pick } from '#core/utils/pick';
import type { Lease } from '../../lease';
import { isOver, type LeaseStatus } from '../../lease-enums';
import { hasBegun } from '../../has-run';
import type { LeaseEndAnswer } from '../../lease-answers';
import type { LeaseInsurance } from '../../lease-guarantee';
import { LeaseService } from '../../lease.service';
import { chargeOfInsurance, type LeaseItem } from '../../lease-item';
import { withItems, withoutItemOfFireInsurance } from '../charges/lease-items';
import { LeaseDraft } from '../lease-draft.service';
import { toEdit } from '../opening';
import { momentOf, withAgreedPrice, withEnd, withPriceAgain } from './lease-term';

/** Changes the status of a lease, and asks what else should end with it: the stay and insurances. */
@Injectable()
export class LeaseEnding {
  readonly #draft = inject(LeaseDraft);
  readonly #leases = inject(LeaseService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #dates = inject(Dates);

  /** The last day of a running lease that the user ends, with what is still to be billed. */
  readonly end = signal<LeaseEndAnswer | undefined>(undefined);

  /** What the tenant of a lease that is being ended has deposited. */
  readonly deposit = computed(() => {
    // Uses the status in the draft but the lease as opened to tell whether it had begun, so the
    // deposit appears as soon as the user picks an ending status.
    const { status, guarantee } = this.#draft.lease();
    const ends = isOver({ status }) && hasBegun(this.#draft.opened());
    return ends && guarantee.guarantee_type === 'bail' ? guarantee.details.value : undefined;
  });

  /** The end of a stay that was moved to now, and the one before. */
  #moved?: { to: string; from: Partial<Lease> };
  /** The stay before the user canceled it. */
  #uncanceled?: Lease;

  /**
   * Resolves after the last question is answered, without waiting for the final bill.
   */
  async setStatus(status: LeaseStatus): Promise<void> {
    const { lease, opened } = this.#draft;
    const before = lease().status;
    // The earlier end is restored only while the draft still holds the end set by the dialog. If
    // the user has typed another end since, that one stays.
    const agreed = lease().end_at === this.#moved?.to ? this.#moved.from : {};
    const stay = { ...lease(), ...agreed };
    this.#draft.change({ status, ...(!isOver({ status }) && agreed) });
    if (status === 'canceled') {
      // Choosing canceled again must not replace the remembered stay with one that is already
      // canceled.
      if (before !== status) this.#uncanceled = stay;
      this.#draft.change(withAgreedPrice(stay, opened()));
    } else if (before === 'canceled') this.#draft.change(withPriceAgain(stay, this.#uncanceled ?? opened(), opened()));
    // Not awaited, so that a slow answer doesn't hold up the questions below.
    void this.#findEnd(status);
    if (status !== 'ended' && status !== 'canceled') return;
    const word = this.#texts.getTranslation(`lease_status_${status}`).toLowerCase();
    await this.#showPropertyCalendarMessage(word);
    await this.#showLeaseInsuranceCancelMessage(word);
  }

  /**
   * Cancels a hired insurance at the broker at once, then offers to remove its charge. Resolves with false if that
   * failed.
   */
  async cancelFireInsurance(insurance: LeaseInsurance): Promise<boolean> {
    const { insurance_id } = insurance;
    const { db_id, items, insurances } = this.#draft.lease();
    // Looked up before canceling, because the reloaded items may no longer contain the charge.
    const charge = items[chargeOfInsurance(items, insurances, insurance)];
    try {
      const canceling = this.#leases.cancelFireInsurance(db_id!, insurance_id!);
      await this.#dialogs.during(firstValueFrom(canceling));
    } catch {
      this.#notices.error('cancel_fire_insurance_error');
      return false;
    }
    // The services may have removed the charge, too.
    const stored = await firstValueFrom(this.#leases.getContract(db_id!)).catch(() => undefined);
    // A failed reload is no reason to stop, as the insurance is already canceled by then. The
    // lists are taken over before the status is set below, since the stored copy would otherwise
    // overwrite it.
    if (stored) this.#draft.takeLists(toEdit(stored), ['insurances', 'items']);
    const description = `${this.#texts.translateKnown(insurance.description)} - ${this.#texts.getTranslation('canceled')}`;
    this.#draft.follow(({ insurances }) => ({
      insurances: insurances.map((one) =>
        one.insurance_id === insurance_id ? { ...one, status: 'canceled', description } : one,
      ),
    }));
    this.#notices.show('fire_insurance_canceled', { duration: 7000 });
    if (charge) await this.#removeItemOfFireInsurance(insurance, charge, items);
    return true;
  }

  /**
   * Clears the old answer first, so that figures for another status are never shown meanwhile. A
   * failed request leaves it undefined.
   */
  async #findEnd(status: LeaseStatus): Promise<void> {
    this.end.set(undefined);
    if (status !== 'ended' || !hasBegun(this.#draft.opened()) || this.#draft.isVacationRental()) return;
    const asked = this.#leases.calculateProportionalDaysTermination(this.#draft.lease(), null);
    const end = await firstValueFrom(asked).catch(() => undefined);
    // The user may have changed the status while the request ran; the answer is then dropped.
    if (this.#draft.lease().status === status) this.end.set(end);
  }

  /** `before` are the items before the insurance was canceled. */
  async #removeItemOfFireInsurance(
    insurance: LeaseInsurance,
    charge: LeaseItem,
    before: readonly LeaseItem[],
  ): Promise<void> {
    const remove = await this.#dialogs.confirm({ title: 'remove_lease_item_insurance' });
    const lease = this.#draft.lease();
    // Counts equal charges instead of looking for one, because two items may share description and
    // value. Going from 2 to 1 still shows that one was removed.
    const charges = (items: readonly LeaseItem[]): number =>
      items.filter(({ description, value }) => description === charge.description && value === charge.value).length;
    const isRemoved = charges(lease.items) < charges(before);
    // Nothing is left to do if the items already match the answer. Otherwise the charge is either
    // taken out now, or put back as a new item after the reload dropped it.
    if (remove === isRemoved) return;
    const items = remove
      ? withoutItemOfFireInsurance(lease, insurance)
      : withItems(lease.items, { ...charge, action: 'POST' });
    if (items) this.#draft.change({ items });
  }

  /** If guests leave early, offers to end the stay now. The price doesn't change. */
  async #showPropertyCalendarMessage(status: string): Promise<void> {
    const { day, time } = clockAt(new Date(), this.#dates.style().timeZone);
    const now = momentOf(day, time.slice(0, 5));
    const { start_at, end_at, db_id } = this.#draft.lease();
    // The question makes sense only for a stored stay that is under way. At the exact start or end
    // nothing is asked.
    if (!this.#draft.isVacationRental() || !db_id || now <= start_at || now >= end_at) return;
    const message = 'property_calendar_update_end_at';
    const question = { title: 'lease_stay_ends_early', message, params: { status }, style: 'lease-info-alert' };
    if (!(await this.#dialogs.confirm(question))) return;
    // Must be saved before the change below, which overwrites both fields. setStatus compares the
    // saved moment with the draft's end.
    this.#moved = { to: now, from: pick(this.#draft.lease(), ['end_at', 'duration']) };
    this.#draft.change((lease) => withEnd(lease, now, true));
  }

  async #showLeaseInsuranceCancelMessage(status: string): Promise<void> {
    const [before, after] = ['lease_cancel_fire_insurance_message_1', 'lease_cancel_fire_insurance_message_2'].map(
      (key) => this.#texts.getTranslation(key),
    );
    const message = `${before} ${status},\n${after}`;
    const question = { title: 'cancel_fire_insurance', message, danger: true, style: 'lease-info-alert' };
    // The list is read once, when the loop starts, so replacing the draft's insurances during a
    // cancellation doesn't disturb it. A cancellation that fails shows its notice, and the loop
    // goes on to the next insurance.
    for (const insurance of this.#draft.lease().insurances) {
      const hired = insurance.source === 'migra' && insurance.insurance_id && insurance.status === 'active';
      if (hired && (await this.#dialogs.confirm(question))) await this.cancelFireInsurance(insurance);
    }
  }
}
