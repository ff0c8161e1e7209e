/*
 * Shows the figures of the next invoice as the host passes them in, and leaves out lines whose
 * values are missing. The only thing worked out here is whether the invoice is due to be created
 * already, which swaps the creation date for a text about saving. While `loading` is set, the
 * figures are hidden but keep their space, and a spinner takes the place of the edit button.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';

/**
 * Shows the next invoice: amount, period, due date, and the day on which it will be created. Takes further lines as
 * content.
 */
@Component({
  selector: 'next-invoice-box',
  imports: [TranslatePipe, ValueFormatPipe],
  template: `
    <i class="icon" aria-hidden="true">receipt_long</i>
    <div role="status">
      <h2>{{ heading() | translate }}</h2>
      @if (value()) {
        <p class="total">{{ 'total' | translate }}: {{ value() | valueFormat: 'currency' }}</p>
      }
      @if (dueDate() && (!hasPeriod() || (startAt() && endAt()))) {
        <p>
          {{ 'lease_maturity_in' | translate }} {{ dueDate() | valueFormat: 'date' }}
          @if (hasPeriod()) {
            ({{ 'invoice_reference_abbreviated' | translate }} {{ startAt() | valueFormat: 'date' }}
            {{ 'date_to' | translate }} {{ endAt() | valueFormat: 'date' }})
          } @else if (about()) {
            ({{ about() }})
          }
        </p>
      }
      @if (generateNextInvoiceNow()) {
        <p class="second">{{ 'next_invoice_generate_on_save' | translate }}</p>
      } @else if (generateIn()) {
        <p class="second">{{ 'next_invoice_generate_in' | translate }} {{ generateIn() | valueFormat: 'date' }}</p>
      }
      <ng-content />
    </div>
    @if (loading()) {
      <span class="spinner"></span>
    } @else if (editable() && dueDate()) {
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'next_invoice_reference_edit' | translate"
        (click)="editInvoiceReference.emit($event)"
      >
        <i class="icon" aria-hidden="true">edit</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 16px;
      min-block-size: 88px;
      padding: 16px;
      border-radius: var(--corner-card);
      background: var(--chip);
      font-variant-numeric: tabular-nums;
    }
    :host > .icon {
      color: var(--brand-second);
      font-size: 28px;
    }
    div {
      flex: 1;
    }
    /* The old figures keep the box's size while new ones are on their way. */
    :host([aria-busy='true']) > div {
      visibility: hidden;
    }
    h2,
    p {
      margin: 0;
    }
    h2 {
      font-size: 12px;
      font-weight: 550;
    }
    h2,
    .second {
      color: var(--ink-second);
    }
    .total {
      font-size: 18px;
      font-weight: 650;
      line-height: 28px;
    }
  `,
  host: { '[attr.aria-busy]': 'loading()' },
})
export class NextInvoiceBoxComponent {
  /** A translation key. */
  readonly heading = input('next_invoice_title');
  /**
   * Both null and 0 leave out the line with the total.
   */
  readonly value = input<number | null>(0);
  /**
   * With `hasPeriod`, the whole line with the due date is missing until both `startAt` and `endAt`
   * are set.
   */
  readonly startAt = input<Day | null>(null);
  readonly endAt = input<Day | null>(null);
  /** Invoices of a sale have no period. */
  readonly hasPeriod = input(true);
  /** What such an invoice is, already translated. */
  readonly about = input('');
  /**
   * Without it there is no edit button either, even if `editable` is set.
   */
  readonly dueDate = input<Day | null>(null);
  readonly generateIn = input<Day | null>(null);
  /**
   * Also sets `aria-busy` on the host element, which is what the style that hides the old figures
   * depends on.
   */
  readonly loading = input(false);
  readonly editable = input(false);
  /** Emits the click, at which the popover opens. */
  readonly editInvoiceReference = output<Event>();

  readonly #dates = inject(Dates);
  /**
   * True for today and for days gone by. If today is 10 May, then 9 and 10 May announce the
   * creation on saving, while 11 May is shown as a date. Without a day it is false, and neither
   * line appears.
   */
  protected readonly generateNextInvoiceNow = computed(() => {
    const day = this.generateIn();
    return !!day && day <= this.#dates.today();
  });
}
