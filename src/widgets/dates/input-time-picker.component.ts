import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  model,
  output,
} from '@angular/core';
import type { FormValueControl, ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { clockAt, type ClockTime, instantOf } from '#core/dates/instant';
import { MasksService } from '#core/masks/masks.service';
import { Navigation } from '#core/navigation/navigation.service';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import type { AnyDate } from './availability';
import { ClockPickerPopoverComponent } from './clock-picker-popover.component';
import { clockOf, dateAt, type DateReading, textAt } from './wall-clock';

/**
 * The time of a date, typed or chosen from the clock behind its icon. The day stays; without a date it is today. Edits
 * an instant ("2026-03-01T15:00:00.000Z") through `[formField]` or `[(value)]`. Alternatively a screen passes `date`
 * and listens to `emitDate`.
 */
@Component({
  selector: 'input-time-picker',
  imports: [InputFieldComponent, TranslatePipe],
  template: `
    <input-field
      mask="time"
      [name]="name()"
      [label]="label() | translate"
      [placeholder]="label() ? '' : (placeholder() | translate)"
      [required]="required()"
      [disabled]="disabled()"
      [readonly]="readonly()"
      [errors]="errors()"
      [touched]="touched()"
      [style.--field-line]="noLines() ? 'transparent' : null"
      [value]="time()"
      (valueChange)="onTyped($event)"
      (blur)="leave()"
      (keydown.arrowdown)="$event.preventDefault(); openClock()"
    >
      <button
        type="button"
        class="icon-button"
        aria-haspopup="dialog"
        [disabled]="disabled() || readonly()"
        [attr.aria-label]="'open_clock' | translate"
        (click)="openClock()"
      >
        <i class="icon" aria-hidden="true">schedule</i>
      </button>
    </input-field>
  `,
  styles: `
    :host {
      display: block;
    }
    .icon {
      font-size: 22px;
    }
  `,
})
export class InputTimePickerComponent implements FormValueControl<string | null> {
  readonly value = model<string | null>(null);
  readonly date = input<AnyDate>();
  readonly name = input('');
  /** Translation keys or texts. */
  readonly label = input('');
  readonly placeholder = input('');
  readonly noLines = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly readonly = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  /** `date` is a text whose day and time are shown as written, even if it ends with "Z" or an offset. */
  readonly dateWithoutTimezone = input(false, { transform: booleanAttribute });
  readonly touch = output<void>();
  readonly emitDate = output<Date>();

  readonly #dates = inject(Dates);
  readonly #masks = inject(MasksService);
  readonly #navigation = inject(Navigation);
  readonly #injector = inject(Injector);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly #reading = computed((): DateReading => ({
    hasTime: true,
    asWritten: this.dateWithoutTimezone(),
    timeZone: this.#dates.style().timeZone,
  }));
  readonly #shown = computed(() => clockOf(this.date() === undefined ? this.value() : this.date(), this.#reading()));
  /** Apart from the day, so that another day doesn't replace a text that isn't a time yet. */
  readonly #given = computed((): FieldValue => this.#shown()?.time.slice(0, 5) ?? null);
  /** "15:30"; null while the typed text isn't a time yet. */
  protected readonly time = linkedSignal(this.#given);

  async openClock(): Promise<void> {
    if (this.disabled() || this.readonly()) return;
    const { day, time } = this.#shown() ?? this.#now();
    const params = { date: instantOf(day, time), is24HoursView: !this.#masks.hasHalfDays() };
    const date = await this.#navigation.openPopover(ClockPickerPopoverComponent, params, {
      element: this.#host,
      style: 'timepicker-popover',
    });
    if (date) this.#send(clockAt(date).time);
  }

  protected onTyped(time: FieldValue): void {
    this.time.set(time);
    if (time) this.#send(`${time}:00`);
  }

  /** A date always has a time, so an emptied field shows the old one again. */
  protected leave(): void {
    if (!this.#host.querySelector('input')!.value) this.#followHost();
    this.touch.emit();
  }

  #send(time: string): void {
    const chosen: ClockTime = { day: (this.#shown() ?? this.#now()).day, time };
    this.value.set(textAt(chosen, this.#reading()));
    this.emitDate.emit(dateAt(chosen, this.#reading()));
    this.#followHost();
  }

  #now(): ClockTime {
    return clockAt(new Date(), this.#reading().timeZone);
  }

  /** Shows `date` again, in case the screen didn't accept the change. */
  #followHost(): void {
    afterNextRender(() => this.time.set(this.#given()), { injector: this.#injector });
  }
}
