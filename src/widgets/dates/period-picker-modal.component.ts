/*
 * Lets the user choose a start and an end day and hands both back through the screen it runs in.
 * Two signals hold the days: they begin with the inputs, or with today, and the pickers of either
 * layout write to them through the same two setters, which check a new day against the other one.
 * The days leave only when OK closes the screen with both; cancel closes it with nothing.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type Day, readDay, toDay } from '#core/dates/day';
import { Dates } from '#core/dates/dates.service';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { Screen } from '#core/navigation/screen';
import { hasUnresolvedText, showFirstMistake } from '#widgets/forms/save-attempts';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { DateTimePickerComponent } from './date-time-picker.component';
import { InputDatePickerComponent } from './input-date-picker.component';

/**
 * Calendar days without a time. Both may be the same day, which makes a period of one day.
 */
export interface PickedPeriod {
  startDate: Day;
  endDate: Day;
}

/** Chooses the first and the last day of a period. Closes with a `Period`. */
@Component({
  selector: 'period-picker-modal',
  imports: [DateTimePickerComponent, InputDatePickerComponent, PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="'period' | translate" />
    <div class="rows" id="period-picker">
      @if (screenType() === desktop) {
        <div class="date-picker">
          <span class="label">{{ 'start' | translate }}</span>
          <input-date-picker
            placeholder="start_date"
            format="date"
            [noLines]="true"
            [date]="start()"
            (emitDate)="setStartDate($event)"
          />
        </div>
        <div class="date-picker">
          <span class="label">{{ 'end' | translate }}</span>
          <input-date-picker
            placeholder="end_date"
            format="date"
            [noLines]="true"
            [date]="end()"
            (emitDate)="setEndDate($event)"
          />
        </div>
      } @else {
        <div class="date-time-picker-mobile">
          <span class="label mobile-date-label">{{ 'start' | translate }}</span>
          <date-time-picker
            placeholder="start_date"
            [showHour]="false"
            [dateDefault]="true"
            [removeTimezone]="true"
            [date]="start()"
            (emitDate)="setStartDate($event)"
          />
        </div>
        <div class="date-time-picker-mobile">
          <span class="label mobile-date-label">{{ 'end' | translate }}</span>
          <date-time-picker
            placeholder="end_date"
            [showHour]="false"
            [dateDefault]="true"
            [removeTimezone]="true"
            [date]="end()"
            (emitDate)="setEndDate($event)"
          />
        </div>
      }
    </div>
    <footer>
      <button type="button" class="button" (click)="close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="returnPeriod()">{{ 'ok' | translate }}</button>
    </footer>
  `,
  styles: `
    .rows {
      display: grid;
      gap: 16px;
      padding: 20px 24px;
    }
    .label {
      display: block;
      margin-block-end: 4px;
      color: var(--ink-quiet);
      font-size: 14px;
    }
    footer {
      display: flex;
      justify-content: flex-end;
      gap: 8px;
      padding: 12px 24px;
      border-block-start: 1px solid var(--line);
    }
    @media (min-width: 1024px) {
      .rows {
        grid-template-columns: 1fr 1fr;
      }
    }
  `,
})
export class PeriodPickerModalComponent {
  readonly startDate = input<string | null>();
  readonly endDate = input<string | null>();

  readonly #dates = inject(Dates);
  readonly screen = inject<Screen<PickedPeriod>>(Screen);
  protected readonly desktop = ScreenType.desktop;
  protected readonly screenType = screenType;
  /**
   * Writable, so that the setters can store a choice, yet computed anew when the input changes. An
   * input in which `readDay` finds no day gives today.
   */
  protected readonly start = linkedSignal(() => readDay(this.startDate()) ?? this.#dates.today());
  protected readonly end = linkedSignal(() => readDay(this.endDate()) ?? this.#dates.today());

  /** A start after the end becomes the end, so that the period stays valid. */
  setStartDate(date: Date | null): void {
    if (date) this.start.set(toDay(date) > this.end() ? this.end() : toDay(date));
  }

  /**
   * The mirror of `setStartDate`: with a start of 2026-03-10, an end of 2026-03-05 becomes
   * 2026-03-10. Comparing the texts works because year, month and day stand in that order with
   * leading zeros. A null keeps the earlier day.
   */
  setEndDate(date: Date | null): void {
    if (date) this.end.set(toDay(date) < this.start() ? this.start() : toDay(date));
  }

  returnPeriod(): void {
    // The id is that of the element around the pickers. The setters ignore null, so without this
    // check the screen could close with an earlier day while a field still shows a text that isn't
    // a date.
    if (hasUnresolvedText('period-picker')) return showFirstMistake('period-picker');
    this.screen.close({ startDate: this.start(), endDate: this.end() } satisfies PickedPeriod);
  }

  close(): void {
    this.screen.close();
  }
}
