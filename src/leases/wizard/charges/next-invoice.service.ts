import { computed, inject, Injectable, Injector, signal } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { LatestAnswer } from '#core/requests/latest-answer';
import { wasBilledElsewhere } from '../../has-run';
import { LAST_DAY } from '../../lease-enums';
import { LeaseService } from '../../lease.service';
import { LeaseDraft } from '../lease-draft.service';
import { onChange } from '../on-change';
import {
  amountTerms,
  isReactivated,
  hasNextInvoice,
  isProportional,
  periodTerms,
  withAnswer,
  withReference,
} from './next-invoice';

/** Debounce in milliseconds. */
const PAUSE = 300;

/** Asks the server for the draft's next invoice whenever its terms change, debounced. */
@Injectable()
export class NextInvoice {
  readonly #draft = inject(LeaseDraft);
  readonly #leases = inject(LeaseService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #injector = inject(Injector);
  readonly #calculation = new LatestAnswer();
  readonly #failed = signal(false);
  /**
   * The terms that the draft's invoice dates were calculated for. If the terms differ, the server calculates new dates.
   */
  #datedFor = '';
  /** The user has chosen the period that follows what was billed elsewhere. Other terms change only its due date. */
  #choseStart = false;
  #look?: () => void;

  readonly nextInvoiceTotalLoading = this.#calculation.pending;
  /** The last calculation failed, so the draft still has the old figures. */
  readonly failed = this.#failed.asReadonly();

  /** The withheld tax depends on the new owners. */
  readonly #owners = computed(() => (this.#draft.ownersChanged() ? this.#draft.newOwners() : undefined));

  start(): void {
    const { lease, isNew } = this.#draft;
    if (lease().next_invoice_start_at) this.#datedFor = periodTerms(lease());
    const asked = (): unknown =>
      hasNextInvoice(lease()) && [lease().status, periodTerms(lease()), amountTerms(lease()), this.#owners()];
    this.#look = onChange(asked, () => this.nextInvoiceTotalUpdate(PAUSE), this.#injector);
    if (isNew() || lease().status === 'in_progress') this.nextInvoiceTotalUpdate(PAUSE);
  }

  /**
   * Waits until the invoice dates match the draft's terms. Throws if they can't be calculated: the server would bill
   * with the old dates.
   */
  async settled(): Promise<void> {
    this.#look?.();
    if (this.#failed()) this.nextInvoiceTotalUpdate();
    await this.#calculation.settled();
    const lease = this.#draft.lease();
    const undated = this.#datedFor !== periodTerms(lease) || (hasNextInvoice(lease) && !lease.next_invoice_due_date);
    if (this.#failed() && undated) throw new Error('No next invoice');
  }

  nextInvoiceTotalUpdate(pause = 0): void {
    const lease = this.#draft.lease();
    this.#failed.set(false);
    if (!hasNextInvoice(lease)) return this.#calculation.cancel();
    const terms = periodTerms(lease);
    const updateDates = terms !== this.#datedFor || !lease.next_invoice_start_at;
    const isBefore = (lease.next_invoice_start_at ?? '') < lease.start_at.slice(0, 10);
    if (!wasBilledElsewhere(lease) || isBefore) this.#choseStart = false;
    const keepsPeriod = !updateDates || this.#choseStart;
    this.#calculation.ask({
      pause,
      ask: () => this.#leases.calculateNextInvoice(lease, false, keepsPeriod, this.#owners()),
      take: (answer) => {
        this.#datedFor = terms;
        this.#draft.follow((now) => withAnswer(now, answer, updateDates, this.#draft.today()));
      },
      fail: () => this.#failed.set(true),
    });
  }

  async onEditInvoiceReference(event: Event): Promise<void> {
    const before = this.#draft.lease();
    const days = await this.#navigation.openPopover(
      'LeaseInvoiceReferenceComponent',
      {
        startAt: before.next_invoice_start_at,
        endAt: before.next_invoice_end_at,
        dueDate: before.next_invoice_due_date,
        isProporcionalValue: isProportional(before) || isReactivated(before, this.#draft.opened()),
        allowEditReference: wasBilledElsewhere(before) || (before.first_rental_in_next_invoice && !before.has_invoice),
      },
      { event, style: 'popover-lease-invoice-reference' },
    );
    if (days?.length !== 3) return;
    this.#draft.change((lease) => withReference(lease, days));
    const lease = this.#draft.lease();
    this.#choseStart ||= lease.next_invoice_start_at !== before.next_invoice_start_at;
    this.#datedFor = periodTerms(lease);
    if (lease.due_day !== before.due_day) this.#tellDueDay(lease.due_day);
    this.nextInvoiceTotalUpdate(PAUSE);
  }

  #tellDueDay(dueDay: string): void {
    const text = (key: string): string => this.#texts.getTranslation(key);
    const day = dueDay === LAST_DAY ? text(dueDay) : `${text('day')} ${dueDay}`;
    this.#notices.show(
      `${text('new_due_date_of_the_next_invoice')} ${day}. ${text('due_day_in_step_1_will_be_changed')}`,
      {
        duration: 5000,
      },
    );
  }
}
