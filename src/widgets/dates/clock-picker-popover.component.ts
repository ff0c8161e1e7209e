/*
 * Turns drags, clicks and arrow keys on a dial into an hour and a minute, and closes its screen
 * with the given day at that time. The given date, or the present moment without one, seeds both
 * numbers. Every choice on the dial then goes through one private setter, which changes the hour
 * or the minute depending on what the dial shows. Finishing the hour turns the dial to minutes,
 * and nothing leaves the popover until the user confirms.
 */
import {
  afterNextRender,
  Component,
  computed,
  type ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { clockAt, instantOf } from '#core/dates/instant';
import { twoDigits } from '#core/dates/typed-time';
import { Screen } from '#core/navigation/screen';
import { DIAL, hourTicks, minuteTicks, tickAt } from './clock-dial';

const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** Chooses a time on a dial: first the hour, then the minute. Closes with the given date at that time. */
@Component({
  selector: 'clock-picker-popover',
  imports: [TranslatePipe],
  templateUrl: './clock-picker-popover.component.html',
  styleUrls: ['./picker-popover.css', './clock-picker-popover.component.css'],
})
export class ClockPickerPopoverComponent {
  readonly date = input<Date | null>(null);
  readonly is24HoursView = input(true);

  readonly screen = inject<Screen<Date>>(Screen);
  readonly #injector = inject(Injector);
  protected readonly dial = viewChild.required<ElementRef<HTMLElement>>('dial');
  /**
   * Computed once per `date`, so without a date the day, hour and minute all come from the same
   * moment, however long the popover stays open.
   */
  readonly #given = computed(() => clockAt(this.date() ?? new Date()));
  /** From 0 to 23, also on a dial of 12 hours. */
  readonly #hour = linkedSignal(() => Number(this.#given().time.slice(0, 2)));
  readonly currentMinute = linkedSignal(() => Number(this.#given().time.slice(3, 5)));
  /**
   * On a dial of 12 hours, 15 becomes 3, and both 0 and 12 become 12, because a remainder of 0
   * falls through to 12.
   */
  readonly currentHour = computed(() => (this.is24HoursView() ? this.#hour() : this.#hour() % 12 || 12));
  readonly currentAmPm = computed(() => (this.#hour() < 12 ? 'am' : 'pm'));
  readonly clock = { hours: computed(() => hourTicks(this.is24HoursView())), minutes: minuteTicks() };

  protected readonly size = DIAL;
  protected readonly shown = signal<'hours' | 'minutes'>('hours');
  protected readonly ticks = computed(() => (this.shown() === 'hours' ? this.clock.hours() : this.clock.minutes));
  protected readonly current = computed(() => (this.shown() === 'hours' ? this.currentHour() : this.currentMinute()));
  protected readonly hourText = computed(() => twoDigits(this.currentHour()));
  protected readonly minuteText = computed(() => twoDigits(this.currentMinute()));
  /** The line from the center of the dial to the chosen tick. */
  protected readonly hand = computed(() => {
    const { position } = this.ticks().find((tick) => tick.value === this.current())!;
    // Offsets from the center of the dial to the center of the tick. With x = 30 and y = 40 the
    // distance is 50, so the hand is 32 long and ends short of the number.
    const [x, y] = [position.left + 18 - DIAL / 2, position.top + 18 - DIAL / 2];
    return { length: Math.hypot(x, y) - 18, angle: Math.atan2(y, x) };
  });

  changeAmPm(half: 'am' | 'pm'): void {
    // Without this check, pressing the half that is already chosen would flip it. Otherwise 15
    // becomes 3, and 0 becomes 12.
    if (half !== this.currentAmPm()) this.#hour.update((hour) => (hour + 12) % 24);
  }

  protected dismiss(): void {
    this.screen.close();
  }

  protected send(): void {
    this.screen.close(instantOf(this.#given().day, `${twoDigits(this.#hour())}:${this.minuteText()}`));
  }

  /** Moves the hand while the user drags. */
  protected follow(event: PointerEvent): void {
    // Moving the mouse without a pressed button must not change the time.
    if (!event.buttons) return;
    const dial = this.dial().nativeElement.getBoundingClientRect();
    this.#choose(tickAt(this.ticks(), event.clientX - dial.left, event.clientY - dial.top).value);
  }

  /** Handles the end of a drag, and clicks on a tick by keyboard or screen reader. */
  protected settle({ detail, target }: MouseEvent): void {
    const { value } = (target as HTMLElement).dataset;
    // A click from the keyboard has a `detail` of 0. Clicks by pointer count from 1 and are
    // skipped, as `follow` handles the pointer. Hour "0" passes the check because it is a text.
    if (!detail && value) this.#choose(Number(value));
    if (this.shown() === 'minutes') return;
    this.shown.set('minutes');
    this.#focusTick();
  }

  protected onKey(event: KeyboardEvent): void {
    const step = STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    const values = this.ticks().map(({ value }) => value);
    // Wraps around at both ends: from the first tick, -1 makes `at` return the last one, and after
    // the last tick the remainder is 0.
    this.#choose(values.at((values.indexOf(this.current()) + step) % values.length)!);
    this.#focusTick();
  }

  #choose(value: number): void {
    // On a dial of 12 hours, 12 counts as 0 before the half is added: 12 am is stored as 0, 12 pm
    // as 12 and 3 pm as 15.
    if (this.shown() === 'minutes') this.currentMinute.set(value);
    else this.#hour.set(this.is24HoursView() ? value : (value % 12) + (this.currentAmPm() === 'pm' ? 12 : 0));
  }

  #focusTick(): void {
    // The tick with tabindex 0 changes only when the template renders, so focusing at once would
    // hit the old one.
    afterNextRender(() => this.dial().nativeElement.querySelector<HTMLElement>('[tabindex="0"]')?.focus(), {
      injector: this.#injector,
    });
  }
}
