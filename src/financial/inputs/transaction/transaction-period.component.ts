/*
 * Keeps the shown period in `periodDate` and derives the title and both neighboring periods from
 * it. The arrows, the popover and the period picker all end in `show`, which stores the period and
 * tells the parent. `allows` decides which arrows are enabled and which ready-made choices are
 * offered. Depending on `financialPage`, the popover lists the kinds of period or the last twelve
 * months.
 */
import { booleanAttribute, Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { addMonths, type Day } from '#core/dates/day';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import type { FinancialAccount } from '../../financial-account';
import { TransactionPeriodEnum } from '../../financial-enums';
import { monthOf, monthsIn, periodOf, shiftPeriod, type TransactionPeriod } from '../period';

/** Chooses the period of a financial list. The arrows move it by its length. */
@Component({
  selector: 'transaction-period, finances-date-filter',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      class="icon-button"
      [disabled]="!allows(before())"
      [attr.aria-label]="'period_previous' | translate"
      (click)="show(before())"
    >
      <i class="icon" aria-hidden="true">chevron_left</i>
    </button>
    <button type="button" class="title" aria-haspopup="listbox" (click)="selectPeriodType($event)">
      <span aria-live="polite">{{ title() }}</span>
    </button>
    <button
      type="button"
      class="icon-button"
      [disabled]="!allows(after())"
      [attr.aria-label]="'period_next' | translate"
      (click)="show(after())"
    >
      <i class="icon" aria-hidden="true">chevron_right</i>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }
    .title {
      flex: 1;
      min-inline-size: 9.5em;
      min-block-size: var(--button);
      padding: 0 4px;
      border-radius: var(--corner);
      font-weight: 600;
      white-space: nowrap;
    }
    .title:hover {
      background: var(--field);
    }
    span {
      display: block;
    }
    span::first-letter {
      text-transform: uppercase;
    }
    :disabled {
      opacity: 0.35;
    }
  `,
})
export class TransactionPeriodComponent {
  /** The initial period, or a day of the initial month. By default it is this month. */
  readonly initialRange = input<TransactionPeriod | Day | null>();
  /** The latest day on which a period may begin. */
  readonly maxPeriod = input<Day>();
  /** Also offers days, weeks and quarters, not only months. */
  readonly financialPage = input(true, { transform: booleanAttribute });
  /**
   * Matters only together with `financialPage`, because the list of months has no entry for
   * choosing a period freely.
   */
  readonly allowedChoosePeriod = input(true, { transform: booleanAttribute });
  /** Writes a single day as a period, too. */
  readonly asRange = input(false, { transform: booleanAttribute });
  /** True while the list isn't limited to the period. */
  readonly personalizedDate = input(false);
  /** A linked bank has no data from before the account's first day, so earlier periods are disabled. */
  readonly filteredAccount = input<FinancialAccount>();
  /**
   * Emitted when the user picks a period, but not for the initial one, which the parent already
   * knows or gets as this month.
   */
  readonly changePeriod = output<TransactionPeriod>();
  readonly scrollTop = output();

  readonly #dates = inject(Dates);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);

  /**
   * Writable, yet tied to `initialRange`: a new value there replaces whatever the user had picked,
   * without emitting `changePeriod`. A plain day is widened to its month, and null counts as
   * today.
   */
  protected readonly periodDate = linkedSignal(() => {
    const range = this.initialRange() ?? this.#dates.today();
    return typeof range === 'string' ? monthOf(range) : range;
  });
  /**
   * Worked out ahead of the click, so that the template can disable an arrow by testing the very
   * period it would show.
   */
  protected readonly before = computed(() => shiftPeriod(this.periodDate(), -1));
  protected readonly after = computed(() => shiftPeriod(this.periodDate(), 1));
  /**
   * A personalized date changes the title alone. The arrows still move on from `periodDate`.
   */
  protected readonly title = computed(() =>
    this.personalizedDate() ? this.#texts.getTranslation('personalized_date') : this.#titleOf(this.periodDate()),
  );

  protected allows({ start_at, end_at }: TransactionPeriod): boolean {
    const account = this.filteredAccount();
    // Falsy for accounts without integration or without a first day, which lifts the lower limit.
    // Otherwise a period needs to reach the first day, not begin after it: with a start on March
    // 15, March 1 to 31 is allowed and February isn't. The upper limit looks at the beginning of
    // the period, so it may end after `maxPeriod`.
    const first = account?.has_integration && account.start_at;
    return start_at <= (this.maxPeriod() ?? start_at) && (!first || end_at >= first);
  }

  protected show(period: TransactionPeriod): void {
    this.periodDate.set(period);
    this.changePeriod.emit(period);
    this.scrollTop.emit();
  }

  protected async selectPeriodType(event: Event): Promise<void> {
    const items = this.#choices().filter(({ period }) => (period ? this.allows(period) : this.allowedChoosePeriod()));
    const item = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { event });
    // A choice without a period is the one that opens the picker. Closing the popover or the
    // picker leaves `period` undefined, and the current period stays.
    const period = item && (item.period ?? (await this.#choosePeriod()));
    if (period) this.show(period);
  }

  #choices(): { name: string; period?: TransactionPeriod }[] {
    const today = this.#dates.today();
    if (this.financialPage())
      return Object.values(TransactionPeriodEnum).map((name) =>
        name === 'choose_period' ? { name } : { name, period: periodOf(name, today) },
      );
    // Begins with this month and goes back: in March 2025 the list runs from March 2025 to April
    // 2024. The first letter is raised here because the stylesheet does that only for the title.
    return Array.from({ length: 12 }, (_, back) => {
      const period = monthOf(addMonths(today, -back));
      const title = this.#titleOf(period);
      return { name: title[0]!.toUpperCase() + title.slice(1), period };
    });
  }

  async #choosePeriod(): Promise<TransactionPeriod | undefined> {
    // Loaded on demand, so the picker costs nothing until someone asks for it. It names its dates
    // differently, hence the mapping in both directions.
    const { PeriodPickerModalComponent } = await import('#widgets/dates/period-picker-modal.component');
    const { start_at: startDate, end_at: endDate } = this.periodDate();
    const chosen = await this.#navigation.openModal(PeriodPickerModalComponent, { startDate, endDate });
    return chosen && { start_at: chosen.startDate, end_at: chosen.endDate };
  }

  #titleOf(period: TransactionPeriod): string {
    const { start_at, end_at } = period;
    // The single day has to be tested before the month and the range. With `asRange` it falls
    // through and is written with the same day on both sides, such as "5 Mar" twice.
    if (start_at === end_at && !this.asRange()) return this.#dates.format(start_at, 'd MMM y');
    if (monthsIn(period) === 1) return this.#dates.format(start_at, 'MMMM y');
    const [first, last] = [start_at, end_at].map((day) => this.#dates.format(day, 'd MMM'));
    return `${first} ${this.#texts.getTranslation('à')} ${last}`;
  }
}
