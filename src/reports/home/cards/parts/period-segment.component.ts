/*
 * Draws a button for each period and reports the pressed one to the parent. The choice is kept
 * here only to mark the button; the parent needs its own copy to filter by.
 */
import { Component, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getSegmentStateValue, ReportSegmentEnum } from '../../../report-segment';

/** Selects this month, this year or all time. Starts with this month. */
@Component({
  selector: 'period-segment',
  imports: [TranslatePipe],
  template: `
    <div class="segments" role="group" [attr.aria-label]="'period' | translate">
      @for (period of periods; track period) {
        <button type="button" class="touch-area" [attr.aria-pressed]="period === chosen()" (click)="choose(period)">
          {{ nameOf(period) | translate }}
        </button>
      }
    </div>
  `,
  styleUrl: './segments.css',
})
export class PeriodSegmentComponent {
  readonly periodSelected = output<ReportSegmentEnum>();

  protected readonly periods = Object.values(ReportSegmentEnum);
  protected readonly nameOf = getSegmentStateValue;
  /**
   * This start value is not emitted, so a parent must begin with the month as well.
   */
  protected readonly chosen = signal<ReportSegmentEnum>(ReportSegmentEnum.Month);

  protected choose(period: ReportSegmentEnum): void {
    // Pressing the chosen period again emits it again.
    this.chosen.set(period);
    this.periodSelected.emit(period);
  }
}
