/*
 * Keeps an editable draft of the next invoice's period and due date, and hands it to the screen
 * once it passes the checks. The inputs fill the draft signals, and `referenceBounds` derives the
 * allowed dates from the opened period and the draft start. The template gives these limits to the
 * fields, and a moved start also moves the end. Saving tests the draft against the same limits; if
 * it fails, the form stays open and the first mistake is shown.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { type Day, isWithin } from '#core/dates/day';
import { Screen } from '#core/navigation/screen';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { showFirstMistake } from '#widgets/forms/save-attempts';
import { endAfterMove, referenceBounds } from './invoice-reference';

/** Sets the period and due date of the next invoice. Closes with [start, end, due]. */
@Component({
  selector: 'invoice-reference',
  imports: [DayFieldComponent, TranslatePipe],
  template: `
    <form id="invoice-reference-container" novalidate (submit)="$event.preventDefault(); save()">
      <h2>{{ 'next_invoice_reference_edit' | translate }}</h2>
      @if (!isSale()) {
        <day-field
          label="start_at"
          [required]="true"
          [disabled]="!movesPeriod()"
          [minDate]="bounds().startAtMin"
          [maxDate]="bounds().startAtMax"
          [value]="start()"
          (valueChange)="setStartAt($event)"
        />
        <day-field
          label="end_at"
          [required]="true"
          [disabled]="!movesPeriod()"
          [minDate]="bounds().endAtMin"
          [maxDate]="bounds().endAtMax"
          [(value)]="end"
        />
      }
      <day-field
        label="due_date_of_the_next_invoice"
        [required]="true"
        [minDate]="bounds().dueDateMin"
        [maxDate]="bounds().dueDateMax"
        [(value)]="due"
      />
      <footer>
        <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
        <button type="submit" class="button main">{{ 'save' | translate }}</button>
      </footer>
    </form>
  `,
  styles: `
    form {
      display: grid;
      gap: 12px;
      inline-size: 320px;
      max-inline-size: 100%;
      padding: 16px;
    }
    h2 {
      margin: 0;
      font-size: inherit;
    }
    footer {
      display: grid;
      gap: 8px;
    }
  `,
})
export class LeaseInvoiceReferenceComponent {
  readonly startAt = input<Day | null>(null);
  readonly endAt = input<Day | null>(null);
  readonly dueDate = input<Day | null>(null);
  /** The invoice is for a part of a month. */
  readonly isProporcionalValue = input(false);
  /** The period can be changed although it is a whole month. */
  readonly allowEditReference = input(false);
  /** Invoices of a sale have no period. */
  readonly isSale = input(false);

  readonly screen = inject<Screen<[start: Day, end: Day, due: Day]>>(Screen);
  readonly #today = inject(Dates).today();
  /**
   * The draft follows its input: a new input value replaces the user's entry, while edits stay
   * here until they are saved.
   */
  protected readonly start = linkedSignal(this.startAt);
  protected readonly end = linkedSignal(this.endAt);
  protected readonly due = linkedSignal(this.dueDate);
  /** Otherwise the period must follow the previous one, and only the due date can be changed. */
  protected readonly movesPeriod = computed(
    () => !this.isSale() && (this.allowEditReference() || this.isProporcionalValue()),
  );
  /**
   * The limits of the start come from the opened period, so repeated moves can't drift past them.
   * Those of the end follow the draft start and shift with it.
   */
  protected readonly bounds = computed(() =>
    referenceBounds({
      opened: { startAt: this.startAt(), endAt: this.endAt() },
      startAt: this.start(),
      free: this.allowEditReference(),
      today: this.#today,
    }),
  );

  setStartAt(day: Day | null): void {
    this.start.set(day);
    const { startAtMin, startAtMax } = this.bounds();
    // A cleared or out-of-range start leaves the end alone. For a partial month that ends on 31
    // March, a start of 15 March keeps that end, but a start of 5 April gives a period of one
    // month.
    if (day && isWithin(day, startAtMin, startAtMax))
      this.end.set(endAfterMove(day, this.end(), this.isProporcionalValue()));
  }

  save(): void {
    const [start, end, due, bounds] = [this.start() ?? '', this.end() ?? '', this.due(), this.bounds()];
    // A missing date arrives as an empty string and fails here before it is compared with the
    // limits.
    const fits = (day: Day, first: Day | null, last: Day | null): boolean => !!day && isWithin(day, first, last);
    const period = fits(start, bounds.startAtMin, bounds.startAtMax) && fits(end, bounds.endAtMin, bounds.endAtMax);
    const dueFits = due && fits(due, bounds.dueDateMin, bounds.dueDateMax);
    // A period that can't be moved isn't checked, so it can't block a new due date. A sale without
    // dates therefore closes with empty strings for start and end.
    if (dueFits && (period || !this.movesPeriod())) this.screen.close([start, end, due]);
    else showFirstMistake('invoice-reference-container');
  }
}
