import { computed, inject, Injectable, signal } from '@angular/core';
import { catchError, firstValueFrom, map, type Observable, of } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { addDays, type Day } from '#core/dates/day';
import { clockAt } from '#core/dates/instant';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import type { Invoice } from '#invoices/invoice';
import { isOwed } from '#invoices/invoice-choices';
import { InvoiceService } from '#invoices/invoice.service';
import { isOver, type LeaseStatus } from '../../lease-enums';
import { hasBegun, lastBilledDay, probableLastDay } from '../../last-day';
import type { LeaseInsurance } from '../../lease-guarantee';
import { LeaseService } from '../../lease.service';
import { chargeOfInsurance, type LeaseItem } from '../../lease-item';
import { withItems, withoutItemOfFireInsurance } from '../charges/lease-items';
import { LeaseDraft } from '../lease-draft.service';
import { toEdit } from '../opening';
import { billedAfter, canBeCanceled } from './after-end';
import { isAdded } from './items-at-end';
import { momentOf, withEnd } from './lease-term';

/** Changes the status of a lease, and asks what else should end with it: the stay, insurances, invoices. */
@Injectable()
export class LeaseEnding {
  readonly #draft = inject(LeaseDraft);
  readonly #leases = inject(LeaseService);
  readonly #invoices = inject(InvoiceService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #dates = inject(Dates);

  /** The items that the user had added before choosing "canceled". */
  #addedBefore: readonly LeaseItem[] = [];

  /** Codes of the open invoices for the end of a canceled lease that the user makes run again. */
  readonly openLastInvoices = signal('');

  /** A running lease is being ended, so the last day must be known. */
  readonly asksLastDay = computed(
    () => this.#draft.lease().status === 'ended' && hasBegun(this.#draft.opened()) && !this.#draft.isVacationRental(),
  );
  /** The day up to which a lease is billed that ends earlier. */
  readonly billedBeyond = computed(() => {
    const { next_invoice_start_at: next, termination } = this.#draft.lease();
    const billed = next && addDays(next, -1);
    return this.asksLastDay() && billed && billed > (termination.move_out_date ?? billed) ? billed : null;
  });

  /** What the tenant of a lease that is being ended has deposited. */
  readonly deposit = computed(() => {
    const { status, guarantee } = this.#draft.lease();
    const ends = isOver({ status }) && hasBegun(this.#draft.opened());
    return ends && guarantee.guarantee_type === 'bail' ? guarantee.details.value : undefined;
  });

  async setStatus(status: LeaseStatus): Promise<void> {
    const { status: before, items } = this.#draft.lease();
    if (status === 'canceled' && before !== status) this.#addedBefore = items.filter(isAdded);
    this.#draft.change({
      ...{ status, termination: this.#draft.opened().termination },
      // Fines and discounts that were entered for the termination don't apply otherwise.
      ...(before === 'canceled' && status !== before && { items: this.#withoutAdded(items) }),
    });
    void this.#proposeLastDay(status);
    void this.#findLastInvoices();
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

  /** The lease's invoices; undefined if the user may not read them. */
  readInvoices(): Observable<Invoice[] | undefined> {
    const { db_id, has_invoice } = this.#draft.lease();
    if (!db_id || !has_invoice) return of([]);
    return this.#invoices.getList({ lease_id: db_id, without_deleted: true }).pipe(
      map(({ invoices }) => invoices),
      catchError(() => of(undefined)),
    );
  }

  /** Invoices for time after the end of the lease that are unpaid or covered by credits, if the next save ends it. */
  async needlessInvoices(): Promise<Invoice[]> {
    const lease = this.#draft.lease();
    const { status, termination } = lease;
    if (this.#draft.opened().status === status || this.#draft.isVacationRental()) return [];
    const ended = status === 'ended' ? lastBilledDay(lease, this.#draft.today()) : null;
    const end = status === 'canceled' ? termination.move_out_date : ended;
    if (!end) return [];
    const invoices = (await firstValueFrom(this.readInvoices())) ?? [];
    return billedAfter(invoices, end)
      .filter((invoice) => (isOwed(invoice) || !invoice.original_value) && canBeCanceled(invoice, end))
      .toReversed();
  }

  async offerToCancel(invoices: readonly Invoice[]): Promise<void> {
    const list = invoices.map((invoice) => {
      const [from, to] = [invoice.start_at, invoice.end_at].map((day) => this.#dates.format(day));
      return `${this.#texts.getTranslation('invoice_numbered', invoice)}: ${from} – ${to}`;
    });
    const question = { title: 'termination_cancel_invoices', message: 'termination_cancel_invoices_text', list };
    if (!list.length || !(await this.#dialogs.confirm({ ...question, danger: true }))) return;
    for (const { invoice_id, code } of invoices)
      await this.#dialogs
        .during(firstValueFrom(this.#invoices.cancel(invoice_id!)))
        .catch(() => this.#notices.error('termination_invoice_not_canceled', { params: { code }, duration: 6000 }));
  }

  #withoutAdded(items: readonly LeaseItem[]): LeaseItem[] {
    const known = this.#addedBefore.map(({ description }) => description);
    return items.filter((item) => !isAdded(item) || known.includes(item.description));
  }

  async #proposeLastDay(status: LeaseStatus): Promise<void> {
    const opened = this.#draft.opened();
    if (!isOver({ status }) || !hasBegun(opened) || this.#draft.isVacationRental()) return;
    const propose = (next_invoice_start_at: Day | null): void => {
      const move_out_date = probableLastDay({ ...opened, next_invoice_start_at }, this.#draft.today());
      this.#draft.change(({ termination }) => ({ termination: { ...termination, move_out_date } }));
    };
    propose(opened.next_invoice_start_at);
    if (opened.status !== 'suspended') return;
    // The next invoice of a suspended lease isn't known yet.
    const day = this.#draft.lease().termination.move_out_date;
    const next = await firstValueFrom(this.#leases.calculateNextInvoice(opened)).catch(() => undefined);
    const isUnchanged = this.#draft.lease().status === status && this.#draft.lease().termination.move_out_date === day;
    if (next && isUnchanged) propose(next.next_invoice_start_at);
  }

  async #findLastInvoices(): Promise<void> {
    const { status, termination } = this.#draft.opened();
    const ids = status === 'canceled' ? termination.installments.map((part) => part.invoice_id) : [];
    const invoices = ids.some(Boolean) ? await firstValueFrom(this.readInvoices()) : [];
    const open = (invoices ?? []).filter((invoice) => ids.includes(invoice.invoice_id) && isOwed(invoice));
    this.openLastInvoices.set(
      open
        .map(({ code }) => code)
        .toReversed()
        .join(', '),
    );
  }

  /** `before` are the items before the insurance was canceled. */
  async #removeItemOfFireInsurance(
    insurance: LeaseInsurance,
    charge: LeaseItem,
    before: readonly LeaseItem[],
  ): Promise<void> {
    const remove = await this.#dialogs.confirm({ title: 'remove_lease_item_insurance' });
    const lease = this.#draft.lease();
    const charges = (items: readonly LeaseItem[]): number =>
      items.filter(({ description, value }) => description === charge.description && value === charge.value).length;
    const isRemoved = charges(lease.items) < charges(before);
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
    if (!this.#draft.isVacationRental() || !db_id || now <= start_at || now >= end_at) return;
    const question = { title: 'lease_stay_ends_early', message: 'property_calendar_update_end_at', params: { status } };
    if (await this.#dialogs.confirm(question)) this.#draft.change((lease) => withEnd(lease, now, true));
  }

  async #showLeaseInsuranceCancelMessage(status: string): Promise<void> {
    const [before, after] = ['lease_cancel_fire_insurance_message_1', 'lease_cancel_fire_insurance_message_2'].map(
      (key) => this.#texts.getTranslation(key),
    );
    const question = { title: 'cancel_fire_insurance', message: `${before} ${status},\n${after}`, danger: true };
    for (const insurance of this.#draft.lease().insurances) {
      const hired = insurance.source === 'migra' && insurance.insurance_id && insurance.status === 'active';
      if (hired && (await this.#dialogs.confirm(question))) await this.cancelFireInsurance(insurance);
    }
  }
}
