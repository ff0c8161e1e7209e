/*
 * Presents one day field in two forms and hides the difference from the screen. Desktops render
 * the typed field at once; other devices load the picker in a deferred block, with an empty box in
 * its place and the typed field as the fallback. The value lives in a form field, in `value`, or
 * with the screen through `date`. The typed field binds to a form directly, while for the picker
 * this class copies the form's state in and the changes back out.
 */
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input, model, output } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { type Day, toDay } from '#core/dates/day';
import { screenType, ScreenType } from '#core/environment/screen-type';
import type { AnyDate } from './availability';
import { DateTimePickerComponent } from './date-time-picker.component';
import { InputDatePickerComponent } from './input-date-picker.component';

/**
 * A day that is typed on desktops, and picked from a calendar on phones and tablets, which alone load it. If that fails,
 * it is typed there, too. Used like `<input-date-picker>`; screens that pass `date` listen to `picked`.
 */
@Component({
  selector: 'day-field',
  imports: [DateTimePickerComponent, InputDatePickerComponent, NgTemplateOutlet],
  template: `
    <ng-template #typed>
      @if (formField(); as field) {
        <input-date-picker
          [controlName]="controlName()"
          [label]="label()"
          [format]="format()"
          [minDate]="minDate()"
          [maxDate]="maxDate()"
          [formField]="field"
        />
      } @else {
        <input-date-picker
          [label]="label()"
          [format]="format()"
          [minDate]="minDate()"
          [maxDate]="maxDate()"
          [required]="required()"
          [disabled]="disabled()"
          [allowBlankField]="allowBlankField()"
          [date]="date()"
          [(value)]="value"
          (emitDate)="pick($event)"
          (emitBlur)="emitBlur.emit()"
          (emitFocus)="calendarShown.emit(true)"
          (emitClose)="calendarShown.emit(false)"
        />
      }
    </ng-template>
    @if (isDesktop()) {
      <ng-container [ngTemplateOutlet]="typed" />
    } @else {
      @let state = formField()?.();
      @defer (on immediate) {
        <date-time-picker
          [dateDefault]="true"
          [showLabel]="true"
          [showHour]="false"
          [showClearDate]="clearable()"
          [label]="label()"
          [minDate]="minDate()"
          [maxDate]="maxDate()"
          [required]="state ? state.required() : required()"
          [disabled]="state ? state.disabled() : disabled()"
          [errors]="state?.errors() ?? []"
          [touched]="state?.touched() ?? false"
          [date]="date()"
          [value]="state ? state.value() : value()"
          (valueChange)="set($event)"
          (emitDate)="pick($event)"
          (touch)="state?.markAsTouched(); emitBlur.emit()"
        />
      } @placeholder {
        <div class="place"></div>
      } @error {
        <ng-container [ngTemplateOutlet]="typed" />
      }
    }
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
    .place {
      block-size: 52px;
    }
  `,
})
export class DayFieldComponent {
  /**
   * When given, its state replaces `value`, `required` and `disabled` in the template.
   */
  readonly formField = input<FieldTree<Day | null>>();
  readonly value = model<Day | null>(null);
  /**
   * Undefined means that the screen doesn't use `date`, and `value` counts. Null is a given date
   * that is empty, so the two must not be confused.
   */
  readonly date = input<AnyDate>();
  /** A translation key or a text. */
  readonly label = input.required<string>();
  readonly controlName = input('');
  /**
   * Reaches only the typed field. The picker writes its day in the fixed form of `dateDefault`.
   */
  readonly format = input('date');
  readonly minDate = input<AnyDate>();
  readonly maxDate = input<AnyDate>();
  readonly required = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  /** With `date`: the user may empty the field. */
  readonly allowBlankField = input(false, { transform: booleanAttribute });
  /** Emits complete days only, and null for an emptied field. */
  readonly picked = output<Day | null>();
  readonly emitBlur = output<void>();
  /** Whether the calendar of a typed day is open. */
  readonly calendarShown = output<boolean>();

  /**
   * Any type other than desktop gets the deferred picker.
   */
  protected readonly isDesktop = computed(() => screenType() === ScreenType.desktop);
  /**
   * Without `date`, a field can be cleared unless it is required, and a form's own rule wins over
   * the `required` input, even when that rule says false. With `date`, `required` plays no part
   * and `allowBlankField` decides.
   */
  protected readonly clearable = computed(() =>
    this.date() === undefined ? !(this.formField()?.().required() ?? this.required()) : this.allowBlankField(),
  );

  /**
   * Handles changes from the picker, including null from its clear button. The picker isn't bound
   * to the form, so the form's value and its dirty mark have to be set by hand here. Without a
   * form, both optional calls do nothing and only `value` changes.
   */
  protected set(day: Day | null): void {
    const state = this.formField()?.();
    state?.value.set(day);
    state?.markAsDirty();
    this.value.set(day);
  }

  /**
   * Both fields emit a `Date`, while screens expect a day. Null passes through as the sign of an
   * emptied field. The fields update their value before they emit the date, so a listener to
   * `picked` finds the new value in place.
   */
  protected pick(date: Date | null): void {
    this.picked.emit(date && toDay(date));
  }
}
