import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  model,
  output,
  viewChild,
} from '@angular/core';
import { disabled, type FieldTree, form, FormField, required, type SchemaPath, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { type Day, toDay } from '#core/dates/day';
import { Dates } from '#core/dates/dates.service';
import { Navigation } from '#core/navigation/navigation.service';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { type AnyDate, availability, type Limits } from './availability';
import { clockOf, dateAt, type DateReading } from './wall-clock';

/** Validates a typed day against the limits of the calendar. For use in the schema of a form. */
export function availableDay(path: SchemaPath<Day | null>, limits: () => Limits): void {
  validate(path, ({ value }) => {
    const day = value();
    return day && !availability(limits())(day)
      ? { kind: 'date_not_available', message: 'date_not_available' }
      : undefined;
  });
}

/**
 * A date that is typed, or chosen from the calendar behind its icon. Edits a day ("2026-03-01") through `[formField]`
 * or `[(value)]`. Alternatively a screen passes `date` and listens to `emitDate`.
 */
@Component({
  selector: 'input-date-picker',
  imports: [FormField, InputFieldComponent, TranslatePipe],
  template: `
    <input-field
      [formField]="field()"
      [controlName]="controlName()"
      [mask]="mask()"
      [label]="label() | translate"
      [placeholder]="label() ? '' : (placeholder() | translate)"
      [helperText]="helperText() | translate"
      [style.--field-line]="noLines() ? 'transparent' : null"
      (valueChange)="onTyped($event)"
      (blur)="leave()"
      (keydown)="onKey($event)"
    >
      @if (written(); as text) {
        <span class="written" [class.with-label]="label()" aria-hidden="true">{{ text }}</span>
      } @else if (label() && dayFirst() && input().focused() && !input().hasText()) {
        <span class="written with-label order" aria-hidden="true">{{ 'date_order' | translate }}</span>
      }
      @if (showIcon()) {
        <button
          type="button"
          class="icon-button leading"
          aria-haspopup="dialog"
          [disabled]="isDisabled()"
          [attr.aria-label]="'open_calendar' | translate"
          (click)="openCalendar()"
        >
          <i class="icon" aria-hidden="true">event</i>
        </button>
      }
    </input-field>
  `,
  styles: `
    :host {
      display: block;
    }
    .icon-button.leading {
      z-index: 1;
      /* Overlaps the text's margin, so that a whole date fits into half the width of a phone. */
      margin-inline: 0 -8px;
    }
    .icon {
      font-size: 22px;
    }
    @media (max-width: 389px) {
      .icon-button.leading {
        inline-size: 36px;
        margin-inline-end: -12px;
      }
    }
    .written {
      position: absolute;
      inset: 1px 0 1px calc(var(--button) - 8px);
      padding: 15px 12px 0;
      overflow: hidden;
      background: var(--field);
      text-overflow: ellipsis;
      white-space: nowrap;
      pointer-events: none;
    }
    .written.with-label {
      inset-block-start: 22px;
      padding-block-start: 2px;
    }
    /* The caret stands below. */
    .written.order {
      background: none;
      color: var(--ink-quiet);
    }
  `,
})
export class InputDatePickerComponent {
  readonly formField = input<FieldTree<Day | null>>();
  readonly value = model<Day | null>(null);
  readonly date = input<AnyDate>();
  /** "mediumDate" shows the month's name while the field has no focus. In English all fields do. */
  readonly format = input<'date' | 'mediumDate' | (string & {})>('date');
  readonly mask = input('date');
  readonly controlName = input('');
  /** Translation keys or texts. */
  readonly label = input('');
  readonly placeholder = input('');
  readonly helperText = input('');
  readonly minDate = input<AnyDate>();
  readonly maxDate = input<AnyDate>();
  readonly noLines = input(false);
  readonly disabled = input(false);
  readonly required = input(false);
  /** With `date`: emits null when the user empties the field. Otherwise the old date comes back. */
  readonly allowBlankField = input(false);
  /** `date` is a text whose day is shown as written, without regard to time zones. */
  readonly dateWithoutTimezone = input(false);
  readonly showIcon = input(true);
  readonly emitDate = output<Date | null>();
  readonly emitBlur = output<void>();
  /** The calendar was opened. */
  readonly emitFocus = output<void>();
  readonly emitClose = output<void>();

  readonly #dates = inject(Dates);
  readonly #navigation = inject(Navigation);
  readonly #injector = inject(Injector);
  readonly #life = inject(DestroyRef);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly input = viewChild.required(InputFieldComponent);

  readonly #reading = computed((): DateReading => ({
    hasTime: false,
    asWritten: this.dateWithoutTimezone(),
    timeZone: this.#dates.style().timeZone,
  }));
  readonly #given = computed(() => clockOf(this.date() === undefined ? this.value() : this.date(), this.#reading()));
  readonly #limits = computed((): Limits => ({ minDate: this.minDate(), maxDate: this.maxDate() }));
  /** Apart from the time, so that another time doesn't replace a text that isn't a day yet. */
  readonly #givenDay = computed(() => this.#given()?.day ?? null);
  readonly #day = linkedSignal(this.#givenDay);
  readonly #own = form(this.#day, (path) => {
    disabled(path, () => this.disabled());
    required(path, { when: () => this.required() });
    availableDay(path, this.#limits);
  });
  protected readonly field = computed(() => (this.formField() ?? this.#own) as FieldTree<FieldValue>);
  readonly #state = computed(() => this.field()());
  protected readonly isDisabled = computed(() => this.#state().disabled() || this.#state().readonly());
  /** Many users of English expect the month first, so "01/05/2027" alone could be either day. */
  protected readonly dayFirst = computed(() => this.#dates.style().language.startsWith('en'));
  protected readonly written = computed(() => {
    const format = this.format() === 'date' && this.dayFirst() ? 'mediumDate' : this.format();
    return format === 'date' || this.input().focused() || this.input().showsError()
      ? ''
      : this.#dates.format(this.#state().value(), format);
  });

  async openCalendar(): Promise<void> {
    if (this.isDisabled()) return;
    // Most dates are typed, so load the calendar on demand. The user may close the form meanwhile.
    const { CalendarPopoverComponent } = await import('./calendar-popover.component');
    if (this.#life.destroyed) return;
    this.emitFocus.emit();
    const params = {
      selected: String(this.#state().value() ?? '') || null,
      minDate: this.minDate(),
      maxDate: this.maxDate(),
    };
    const date = await this.#navigation.openPopover(CalendarPopoverComponent, params, {
      element: this.#host,
      style: 'datepicker-popover',
    });
    if (date) {
      const day = toDay(date);
      this.#state().value.set(day);
      this.#state().markAsDirty();
      this.value.set(day);
      this.#report(day);
    }
    this.emitClose.emit();
  }

  protected onKey(event: KeyboardEvent): void {
    if (event.key !== 'ArrowDown') return;
    event.preventDefault();
    void this.openCalendar();
  }

  protected onTyped(day: FieldValue): void {
    this.value.set(day as Day | null);
    if (day || this.#isEmptied()) this.#report(day as Day | null);
  }

  protected leave(): void {
    if (!this.allowBlankField() && this.#isEmptied()) this.#followHost();
    this.emitBlur.emit();
  }

  /** `value` is also null while the typed text isn't a date yet. */
  #isEmptied(): boolean {
    return !this.#host.querySelector('input')!.value;
  }

  #report(day: Day | null): void {
    // Keep the time: an appointment that moves to another day stays at its hour.
    const time = this.#given()?.time ?? '00:00:00';
    if (day ? !availability(this.#limits())(day) : this.date() && !this.allowBlankField()) return;
    this.emitDate.emit(day ? dateAt({ day, time }, this.#reading()) : null);
    this.#followHost();
  }

  /** Shows `date` again, in case the screen didn't accept the change. */
  #followHost(): void {
    if (this.date() !== undefined) afterNextRender(() => this.#day.set(this.#givenDay()), { injector: this.#injector });
  }
}
