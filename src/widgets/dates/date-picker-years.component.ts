/*
 * Renders a fixed range of years as a list box, keeps the current year centered, and emits the
 * year the user clicks. Three values work together: the year from the parent, the year last
 * handled here, and the one entry that the Tab key reaches. Arrow and page keys move only the
 * focus, so nothing is chosen until a button is pressed.
 */
import { afterRenderEffect, Component, ElementRef, inject, input, output, signal } from '@angular/core';

/**
 * With `COUNT`, the list runs from 1900 to 2099.
 */
const FIRST_YEAR = 1900;
const COUNT = 200;
/**
 * Home and End jump by the whole length of the list and rely on the clamping in `onKey` to stop at
 * the first or last year.
 */
const STEPS: Record<string, number> = {
  ArrowUp: -1,
  ArrowDown: 1,
  PageUp: -10,
  PageDown: 10,
  Home: -COUNT,
  End: COUNT,
};

/** The list of years, scrolled to the current one. */
@Component({
  selector: 'date-picker-years',
  template: `
    @for (year of years; track year) {
      <button
        type="button"
        role="option"
        class="years"
        [class.year-selected]="year === currentYear()"
        [id]="year"
        [attr.aria-selected]="year === currentYear()"
        [tabindex]="year === focusable() ? 0 : -1"
        (click)="selectYear(year)"
      >
        {{ year }}
      </button>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      block-size: calc(28px + 6 * var(--day, 40px));
      overflow: auto;
      overscroll-behavior: contain;
    }
    .years {
      display: block;
      inline-size: 100%;
      block-size: 40px;
      border-radius: var(--corner);
      font-variant-numeric: tabular-nums;
    }
    .years:hover {
      background: var(--field);
    }
    .year-selected,
    .year-selected:hover {
      background: var(--brand);
      color: var(--on-brand);
      font-weight: 650;
    }
    .years:focus-visible {
      outline-offset: -2px;
    }
  `,
  host: { role: 'listbox', '(keydown)': 'onKey($event)' },
})
export class DatePickerYearsComponent {
  readonly currentYear = input.required<number>();
  readonly selectedYear = output<number>();
  readonly years = Array.from({ length: COUNT }, (_, i) => FIRST_YEAR + i);
  /** The year last scrolled to or chosen. */
  readonly yearSelected = signal(0);
  protected readonly focusable = signal(0);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    afterRenderEffect(() => {
      // Scrolls on the first render, as `yearSelected` starts at 0, and when the parent brings
      // another year. A year clicked here is already recorded, so the list doesn't jump once the
      // parent adopts it.
      if (this.currentYear() !== this.yearSelected()) this.positionScroll();
    });
  }

  selectYear(year: number): void {
    this.yearSelected.set(year);
    this.selectedYear.emit(year);
  }

  /** Scrolls the current year to the middle of the list. */
  positionScroll(): void {
    const year = this.currentYear();
    this.yearSelected.set(year);
    const entry = this.#entry(year);
    // If the current year is outside the list, the first entry takes tabindex 0. Otherwise no
    // entry could be reached with the Tab key.
    this.focusable.set(entry ? year : FIRST_YEAR);
    if (!entry) return;
    // `offsetTop` counts from the host because the host is positioned. For 2026 in a list 268px
    // high with entries of 40px: 5040 - (268 - 40) / 2 = 4926.
    this.#host.scrollTop = entry.offsetTop - (this.#host.clientHeight - entry.offsetHeight) / 2;
    // A plain focus could scroll the list again and undo the centering.
    entry.focus({ preventScroll: true });
  }

  protected onKey(event: KeyboardEvent): void {
    const step = STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    // PageUp from 1905 gives 1895, which becomes 1900. The clamping also guarantees that the entry
    // below exists.
    const year = Math.min(Math.max(this.focusable() + step, FIRST_YEAR), FIRST_YEAR + COUNT - 1);
    this.focusable.set(year);
    this.#entry(year)!.focus();
  }

  #entry(year: number): HTMLElement | undefined {
    // Relies on the buttons being the host's only child elements, in order of year. An element
    // added before them would shift every lookup.
    return this.#host.children[year - FIRST_YEAR] as HTMLElement | undefined;
  }
}
