/*
 * Holds the year and the selected tab, and passes the year to whichever of the two views is shown.
 * Because the year lives here, it survives a change of tab, whereas the view itself is destroyed
 * and reads its data again when it returns.
 */
import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { partsOf } from '#core/dates/day';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { FederalIncomeSegmentEnum } from '../federal-income';
import { DimobDeclarationComponent } from './dimob-declaration.component';
import { IncomeReportsComponent } from './income-reports.component';

/** The DIMOB declaration and the landlords' income reports of a year. */
@Component({
  selector: 'federal-income',
  imports: [DimobDeclarationComponent, IncomeReportsComponent, PageHeaderComponent, TabBarComponent, TranslatePipe],
  template: `
    <page-header [title]="'federal_income' | translate">
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'period_previous' | translate"
        (click)="year.set(year() - 1)"
      >
        <i class="icon" aria-hidden="true">chevron_left</i>
      </button>
      <b aria-live="polite">{{ year() }}</b>
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'period_next' | translate"
        [disabled]="year() >= thisYear"
        (click)="year.set(year() + 1)"
      >
        <i class="icon" aria-hidden="true">chevron_right</i>
      </button>
    </page-header>
    <tab-bar [tabs]="tabs" [(selected)]="segment" />
    @if (segment() === 'dimob') {
      <dimob-declaration [year]="year()" />
    } @else {
      <income-reports [year]="year()" />
    }
  `,
  styleUrl: '../../financial/inputs/book-page.css',
  styles: `
    tab-bar {
      flex: none;
      padding-inline: 16px;
    }
    b {
      font-variant-numeric: tabular-nums;
    }
    :disabled {
      opacity: 0.4;
    }
  `,
})
export class FederalIncomePage {
  /**
   * Compared as a number further down, so "1" as text from an address works like 1.
   */
  readonly segmentState = input<FederalIncomeSegmentEnum>();

  /**
   * The values must match the strings that segment returns and the template compares; anything but
   * "dimob" shows the reports.
   */
  protected readonly tabs = [
    { value: 'dimob', name: 'dimob_title' },
    { value: 'reports', name: 'income_reports' },
  ];
  /**
   * The tab bar can overwrite it, and a new segmentState sets it again. Without a state the number
   * is NaN, which selects the declaration.
   */
  protected readonly segment = linkedSignal((): string =>
    Number(this.segmentState()) === FederalIncomeSegmentEnum.IncomeReport ? 'reports' : 'dimob',
  );
  /**
   * The upper limit for the year. If today is in 2025, the page opens with 2024, and the next
   * button works once before it is disabled.
   */
  protected readonly thisYear = partsOf(inject(Dates).today()).year;
  /** Last year, because a year is declared after it has ended. */
  protected readonly year = signal(this.thisYear - 1);
}
