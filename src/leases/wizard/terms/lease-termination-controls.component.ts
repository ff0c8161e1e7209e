/*
 * Keeps the move-out day of a canceled lease in the draft, asks the server what is owed for that
 * day and divides the result into installments. A change of the terms that the result depends on
 * starts a new calculation, whose answer is kept here while the installments go into the draft.
 * Installments that already have an invoice stay in front of the new ones. Edits by the user go
 * through `change`, and values that are derived from others go through `follow`.
 */
import { Component, computed, inject, Injector, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { readChoice } from '#core/choices/local-choices';
import { agencyLanguage } from '#core/choices/shared-choices';
import { addDays } from '#core/dates/day';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { differ } from '#core/utils/differ';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { LeaseTermination } from '../../lease';
import type { LeaseEndAnswer } from '../../lease-answers';
import { LeaseService } from '../../lease.service';
import { LeaseDraft } from '../lease-draft.service';
import { onChange } from '../on-change';
import { InstallmentRowsComponent } from './installment-rows.component';
import { endInstallments, MOST_INSTALLMENTS } from './installments';
import { LeaseTerms } from './lease-terms.service';

/** The end of a canceled lease: its last day, and what the services count for it, in installments. */
@Component({
  selector: 'lease-termination-controls',
  imports: [
    FormSectionComponent,
    DayFieldComponent,
    InputFieldComponent,
    InstallmentRowsComponent,
    SwitchFieldComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './lease-termination-controls.component.html',
  styleUrl: '../../inputs/blocks.css',
  styles: `
    dl {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      gap: 4px 12px;
      margin: 0;
      padding-inline: 12px;
    }
    dd {
      margin: 0;
      font-variant-numeric: tabular-nums;
      text-align: end;
    }
    .total {
      font-weight: 650;
    }
  `,
})
export class LeaseTerminationControlsComponent {
  readonly #draft = inject(LeaseDraft);
  readonly #leases = inject(LeaseService);
  /**
   * Shared with the terms service, which counts a pending request here as part of its own
   * `calculating`.
   */
  protected readonly calculation = inject(LeaseTerms).termination;

  protected readonly termination = computed(() => this.#draft.lease().termination);
  protected readonly withholds = computed(() => this.#draft.lease().irrf);
  protected readonly tomorrow = addDays(this.#draft.today(), 1);
  protected readonly failed = signal(false);
  protected readonly answer = signal<LeaseEndAnswer | undefined>(undefined);
  protected readonly total = computed(() => this.answer()?.value ?? 0);
  /**
   * Null while the field is empty, which counts as one installment.
   */
  protected readonly count = signal<number | null>(1);
  /**
   * Read once, when the component is created, so later calculations can replace the other
   * installments without losing these. It needs `termination` to be initialized above it.
   */
  readonly #billed = this.termination().installments.filter((part) => part.invoice_id);
  /** Whether the invoices of a lease that was canceled earlier still fit. */
  protected readonly installmentsAlreadyCreated = computed(() => {
    // Compares with the lease as it was opened, so it becomes true again when the user changes the
    // day and then changes it back.
    const opened = this.#draft.opened();
    return opened.status === 'canceled' && !differ(this.#terms(), this.#termsOf(opened));
  });

  constructor() {
    if (!this.termination().move_out_date) {
      // Both are compared as text. An end of "2026-03-01T12:00:00.000Z" is before a today of
      // "2026-03-05", so the day becomes "2026-03-01". An end on today itself is the longer text
      // and so not smaller, which leaves today.
      const [today, { end_at }] = [this.#draft.today(), this.#draft.lease()];
      // Guests have left by the end of their stay.
      const isStayOver = this.#draft.isVacationRental() && !!end_at && end_at < today;
      this.#follow({ move_out_date: isStayOver ? end_at.slice(0, 10) : today });
    }
    onChange(
      () => this.#terms(),
      () => this.calculate(),
      inject(Injector),
    );
    // Calculates for the terms as they are on opening; the watcher above takes care of later
    // changes.
    this.calculate();
  }

  protected change(changes: Partial<LeaseTermination>): void {
    this.#draft.change({ termination: { ...this.termination(), ...changes } });
  }

  protected setCount(count: number | null): void {
    // Null and 0 pass through unchanged, while a larger number is capped. The count must be set
    // before the next line, which divides by it.
    this.count.set(count && Math.min(count, MOST_INSTALLMENTS));
    // Divides the known total again without asking the server, since the count doesn't affect what
    // is owed.
    this.change({ installments: this.#installments() });
  }

  protected calculate(): void {
    const { move_out_date } = this.termination();
    this.failed.set(false);
    // Clears the former result first, so that its total isn't shown for terms it wasn't calculated
    // for.
    this.answer.set(undefined);
    // Nothing has to be asked if the invoices still fit or the day is missing. Only the
    // installments with an invoice remain then, and a pending request is canceled so that its
    // answer can't add others.
    if (this.installmentsAlreadyCreated() || !move_out_date) {
      this.#follow({ installments: this.#billed });
      return this.calculation.cancel();
    }
    this.calculation.ask({
      ask: () => this.#leases.calculateProportionalDaysTermination(this.#draft.lease(), move_out_date),
      take: (answer) => {
        // Must come before the installments are made, because they read the total from this
        // answer.
        this.answer.set(answer);
        this.#follow({ installments: this.#installments() });
      },
      fail: () => this.failed.set(true),
    });
  }

  #terms(): unknown {
    return this.#termsOf(this.#draft.lease());
  }

  /**
   * Lists what a new calculation depends on. The installments are left out on purpose: `calculate`
   * writes them, and would otherwise set itself off again.
   */
  #termsOf({ termination, items, value }: ReturnType<LeaseDraft['lease']>): unknown {
    return [termination.move_out_date, termination.calculate_proportional_days, items, value];
  }

  #follow(changes: Partial<LeaseTermination>): void {
    this.#draft.follow({ termination: { ...this.termination(), ...changes } });
  }

  #installments(): LeaseTermination['installments'] {
    const { move_out_date } = this.termination();
    // Lines that cancel each other out, such as 200 and -200, still count as owed although their
    // total is 0. Without lines and total, or before an answer, no new installments are made.
    const isOwed = !!this.answer()?.lines?.length || !!this.total();
    const parts = isOwed
      ? endInstallments(this.total(), this.count() || 1, move_out_date, this.#draft.today(), readChoice(agencyLanguage))
      : [];
    return [...this.#billed, ...parts];
  }
}
