/*
 * Edits the first and last day of a stay in the deal model shared with the form. A deal without
 * either date starts with the current moment on both sides, and later choices go through stayWith,
 * which keeps the two in order. The same time zone is used for showing and for writing, so a
 * chosen day is read back as the same day.
 */
import { Component, inject, model, type OnInit } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';
import type { Deal } from '../deal';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { stayWith } from './deal-draft';

/** The days of a stay. */
@Component({
  selector: 'deal-form-vacation',
  imports: [DayFieldComponent, TranslatePipe],
  template: `
    <div class="fields">
      <day-field
        allowBlankField
        [label]="'vacation_initial_date' | translate"
        [date]="dayOf(deal().vacation_start)"
        (picked)="setDate('vacation_start', $event)"
      />
      <day-field
        allowBlankField
        [label]="'vacation_final_date' | translate"
        [date]="dayOf(deal().vacation_end)"
        (picked)="setDate('vacation_end', $event)"
      />
    </div>
  `,
  styleUrl: '../inputs/field-rows.css',
})
export class DealFormVacationComponent implements OnInit {
  readonly deal = model.required<Deal>();
  readonly #dates = inject(Dates);

  ngOnInit(): void {
    const { vacation_start, vacation_end } = this.deal();
    // One date is enough to leave the stay alone, so a stored one isn't overwritten.
    if (vacation_start || vacation_end) return;
    const now = new Date().toISOString();
    // Wait until the form is rendered, because it can't change the deal during rendering.
    queueMicrotask(() => this.deal.update((deal) => ({ ...deal, vacation_start: now, vacation_end: now })));
  }

  protected dayOf(date: string | null): Day | null {
    return readClock(date, this.#dates.style().timeZone)?.day ?? null;
  }

  protected setDate(side: 'vacation_start' | 'vacation_end', day: Day | null): void {
    // Writes both sides, since moving one can move the other: in a stay from the 10th to the 15th,
    // a start on the 20th makes the end the 20th too.
    this.deal.update((deal) => ({ ...deal, ...stayWith(deal, side, day, this.#dates.style().timeZone) }));
  }
}
