import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  model,
  output,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { formatDate } from '#core/dates/date-format';
import { addDays, addMonths, type Day, firstOfMonth, partsOf, weekdayOf } from '#core/dates/day';
import { Dates } from '#core/dates/dates.service';
import { DatePickerYearsComponent } from './date-picker-years.component';

const DAYS_SHOWN = 42;

/** The day that a key moves to: arrows by days and weeks, Page Up and Down by months, with Shift by years. */
function dayAfterKey(day: Day, { key, shiftKey }: Pick<KeyboardEvent, 'key' | 'shiftKey'>): Day | undefined {
  const months = shiftKey ? 12 : 1;
  switch (key) {
    case 'ArrowLeft':
      return addDays(day, -1);
    case 'ArrowRight':
      return addDays(day, 1);
    case 'ArrowUp':
      return addDays(day, -7);
    case 'ArrowDown':
      return addDays(day, 7);
    case 'PageUp':
      return addMonths(day, -months);
    case 'PageDown':
      return addMonths(day, months);
    case 'Home':
      return addDays(day, -weekdayOf(day));
    case 'End':
      return addDays(day, 6 - weekdayOf(day));
    default:
      return undefined;
  }
}

/** A month whose days can be chosen, with a list of years behind its title. All calendars of date fields use it. */
@Component({
  selector: 'month-grid',
  imports: [DatePickerYearsComponent, TranslatePipe],
  templateUrl: './month-grid.component.html',
  styleUrl: './month-grid.component.css',
})
export class MonthGridComponent {
  /** The day with the keyboard focus; its month is shown. */
  readonly view = model.required<Day>();
  readonly selected = input<Day | null>(null);
  readonly isAvailable = input<(day: Day) => boolean>(() => true);
  /** Days with a dot below, such as those with events. */
  readonly isMarked = input<(day: Day) => boolean>(() => false);
  readonly showYears = model(false);
  readonly picked = output<Day>();
  /** The user chose a year; emits the focused day in that year. */
  readonly yearPicked = output<Day>();

  readonly #dates = inject(Dates);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);

  protected readonly title = computed(() => this.#dates.format(this.view(), 'MMMM yyyy'));
  protected readonly year = computed(() => partsOf(this.view()).year);
  protected readonly today = computed(() => this.#dates.today());
  /** The names of the days, with the days of the focused week. */
  protected readonly weekdays = computed(() => {
    const names = this.#dates.weekdayNames();
    const sunday = addDays(this.view(), -weekdayOf(this.view()));
    return this.#dates.weekdayNames('EEE').map((short, index) => ({
      short,
      name: names[index]!,
      day: addDays(sunday, index),
      weekend: index % 6 === 0,
    }));
  });
  protected readonly weeks = computed(() => {
    const first = firstOfMonth(this.view());
    const start = addDays(first, -weekdayOf(first));
    const style = this.#dates.style();
    const today = this.today();
    const days = Array.from({ length: DAYS_SHOWN }, (_, i) => {
      const day = addDays(start, i);
      return {
        day,
        number: partsOf(day).day,
        name: formatDate(day, 'fullDate', style),
        available: this.isAvailable()(day),
        marked: this.isMarked()(day),
        outside: firstOfMonth(day) !== first,
        today: day === today,
        past: day < today,
        weekend: i % 7 === 0 || i % 7 === 6,
      };
    });
    return Array.from({ length: DAYS_SHOWN / 7 }, (_, week) => days.slice(week * 7, week * 7 + 7));
  });

  changeMonth(direction: 'previous' | 'next'): void {
    this.view.update((day) => addMonths(day, direction === 'next' ? 1 : -1));
  }

  selectYear(year: number): void {
    this.view.update((day) => addMonths(day, (year - partsOf(day).year) * 12));
    this.showYears.set(false);
    this.yearPicked.emit(this.view());
    this.#focusDay();
  }

  protected pick(day: Day, available: boolean): void {
    if (!available) return;
    this.view.set(day);
    this.picked.emit(day);
  }

  protected onKey(event: KeyboardEvent): void {
    const day = event.altKey || event.ctrlKey || event.metaKey ? undefined : dayAfterKey(this.view(), event);
    if (!day) return;
    event.preventDefault();
    this.view.set(day);
    this.#focusDay();
  }

  #focusDay(): void {
    afterNextRender(() => this.#host.querySelector<HTMLElement>('[data-day][tabindex="0"]')?.focus(), {
      injector: this.#injector,
    });
  }
}
