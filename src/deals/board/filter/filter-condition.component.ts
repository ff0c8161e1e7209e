/*
 * Edits one row of a saved filter and hands each change to the parent as a new row through the
 * `row` model. The row's field decides what can be chosen: a mandatory row takes its choices from
 * `mandatory`, another one from its entry in `definitions`, and dates have a list of conditions of
 * their own. `chooseField`, `chooseCondition` and `setValue` are the ways in which the row
 * changes, and everything on display is computed from it again. The rules for new rows and for
 * values come from `saved-filter-rules`, which the surrounding form uses too.
 */
import { Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { periodByCondition } from '#reports/report-period';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { PopoverItem } from '#widgets/popovers/popover-item';
import { type DealFilterCondition, type DealFilterFieldOption, isMandatory } from '../../deal-filter';
import { conditionOn, dateConditions, needsValue, withCondition } from './saved-filter-rules';

/** The options of a condition that every filter has. */
export interface MandatoryChoices {
  conditions: readonly string[];
  /**
   * `reference` is what the row stores as its value, and `name` is what the user sees.
   */
  values: readonly (PopoverItem & { reference: string })[];
}

/** Edits one condition of a saved filter: field, comparison and value. */
@Component({
  selector: 'filter-condition',
  imports: [InputDatePickerComponent, InputFieldComponent, SelectFieldComponent, TranslatePipe],
  template: `
    @let shown = row();
    @if (choices()) {
      <span class="field">{{ shown.field | translate }}</span>
    } @else {
      <select-field
        [label]="'deal_filter_field' | translate"
        [items]="fields()"
        [value]="fieldName()"
        (chosen)="chooseField($event.reference)"
      />
    }
    <select-field
      [class.alone]="!period() && !needsValue()"
      [label]="'deal_filter_condition' | translate"
      [items]="conditions()"
      [value]="shown.condition"
      (chosen)="chooseCondition($event.name)"
    />
    @if (period(); as days) {
      <span class="period">{{ days.from }} {{ 'à' | translate }} {{ days.to }}</span>
    } @else if (!needsValue()) {
      <!-- This condition needs no value. -->
    } @else if (shown.value_type === 'date') {
      <input-date-picker label="date" [required]="true" [value]="day()" (valueChange)="setValue($event)" />
    } @else if (choices() || shown.value_type === 'select') {
      <select-field
        required
        [label]="(shown.value_type === 'user' ? 'user' : 'value') | translate"
        [placeholder]="shown.value_type === 'user' ? ('select' | translate) : ''"
        [items]="values()"
        [value]="valueName()"
        (chosen)="setValue($event.reference)"
      />
    } @else {
      <input-field
        [required]="shown.value_type !== 'text'"
        [type]="shown.value_type"
        [label]="'value' | translate"
        [value]="shown.value === '' ? null : shown.value"
        (valueChange)="setValue($event)"
      />
    }
    @if (!choices()) {
      <button type="button" class="icon-button" [attr.aria-label]="'remove' | translate" (click)="removed.emit()">
        <i class="icon" aria-hidden="true">close</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr)) var(--button);
      align-items: start;
      gap: 8px;
    }
    .field,
    .period {
      display: flex;
      align-items: center;
      min-block-size: var(--field-height);
    }
    .field {
      font-weight: 550;
    }
    .alone {
      grid-column: 2 / 4;
    }
    .period {
      color: var(--ink-second);
      font-variant-numeric: tabular-nums;
    }
    .icon-button {
      margin-block-start: calc((var(--field-height) - var(--button)) / 2);
    }
    @media (max-width: 719px) {
      :host {
        grid-template-columns: minmax(0, 1fr) minmax(0, 1fr) auto;
        padding-block-end: 12px;
        border-block-end: 1px solid var(--line);
      }
      :host > :first-child {
        grid-column: 1 / 3;
        min-block-size: 0;
      }
      :host > :nth-child(2) {
        grid-column: 1;
      }
      :host > :nth-child(3) {
        grid-column: 2 / 4;
      }
      :host > .alone {
        grid-column: 1 / 4;
      }
      .icon-button {
        grid-area: 1 / 3;
      }
    }
  `,
  host: { role: 'group' },
})
export class FilterConditionComponent {
  readonly row = model.required<DealFilterCondition>();
  readonly definitions = input.required<readonly DealFilterFieldOption[]>();
  readonly mandatory = input.required<Record<string, MandatoryChoices>>();
  readonly removed = output();

  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);

  /**
   * Also tells the template what kind of row this is. With choices, the field is plain text and
   * there is no remove button.
   */
  protected readonly choices = computed(() =>
    isMandatory(this.row()) ? this.mandatory()[this.row().field] : undefined,
  );
  /**
   * A row with a `field_id` is found by that alone, so it survives a new name. A row without one
   * is matched by name, but only among definitions that have no id either, so a field with an id
   * and the same name isn't mistaken for it.
   */
  readonly #definition = computed(() => {
    const { field, field_id } = this.row();
    return this.definitions().find((one) =>
      field_id ? one.field_id === field_id : !one.field_id && one.field === field,
    );
  });
  /** Shows the field's current name: the agency may have renamed it. */
  protected readonly fieldName = computed(() => this.#definition()?.field ?? this.row().field);
  protected readonly fields = computed(() =>
    this.#sorted(this.definitions().map((reference) => ({ name: reference.field, reference }))),
  );
  /**
   * Dates come first, whatever the definition lists. Fixed lists keep their order, and only the
   * conditions from a definition are sorted. A field without a definition gets an empty list.
   */
  protected readonly conditions = computed(() => {
    const fixed = this.row().value_type === 'date' ? dateConditions : this.choices()?.conditions;
    return (
      fixed?.map((name) => ({ name })) ?? this.#sorted((this.#definition()?.conditions ?? []).map((name) => ({ name })))
    );
  });
  /**
   * Mandatory choices keep the order they were given in. A definition only has plain names, so
   * each name is also its own reference.
   */
  protected readonly values = computed(
    () =>
      this.choices()?.values ??
      this.#sorted((this.#definition()?.values ?? []).map((name) => ({ name, reference: name }))),
  );
  /**
   * References are strings, but a row's value may be a number, so it is converted before
   * comparing. For a value that is no longer listed, an optional row shows the value itself, while
   * a mandatory row shows nothing, since its value could be a bare user id.
   */
  protected readonly valueName = computed(() => {
    const value = String(this.row().value);
    return this.values().find(({ reference }) => reference === value)?.name ?? (this.choices() ? null : value);
  });
  protected readonly needsValue = computed(() => needsValue(this.row()));
  /**
   * The date picker takes null for "no day", where the row has ''.
   */
  protected readonly day = computed(() => String(this.row().value) || null);
  /** The first and last day of a period such as "last month", as of today. */
  protected readonly period = computed(() => {
    const { value_type, condition } = this.row();
    // A date row without a condition is treated as 'this_month'. If this gives null, the template
    // goes on to ask for a value instead of showing a period.
    const days = value_type === 'date' ? periodByCondition(condition || 'this_month', this.#dates.today()) : null;
    return days && { from: this.#dates.format(days[0], 'd/M/y'), to: this.#dates.format(days[1], 'd/M/y') };
  });

  protected chooseField(definition: DealFilterFieldOption): void {
    const { value, value_type } = this.row();
    const row = conditionOn(definition, this.#dates.today());
    // Keep what the user has typed if it fits the other field, too.
    this.row.set(row.value === '' && row.value_type === value_type ? { ...row, value } : row);
  }

  protected chooseCondition(condition: string): void {
    // Goes through `withCondition` instead of just setting the name, because the value may have to
    // change with the condition, and for that it also gets today's date.
    this.row.update((row) => withCondition(row, condition, this.#dates.today()));
  }

  protected setValue(value: string | number | null): void {
    // An emptied field reports null, but rows use '' for a missing value. The form's check looks
    // for exactly that when it refuses a row without a value.
    this.row.update((row) => ({ ...row, value: value ?? '' }));
  }

  #sorted<T extends PopoverItem>(items: T[]): T[] {
    // Sorts by the translated text, so the order fits what the user reads and not the keys. `sort`
    // works in place, which is fine here because callers pass arrays they have just made with
    // `map`, never an input's own array.
    return items.sort((one, other) =>
      this.#texts.translateKnown(one.name).localeCompare(this.#texts.translateKnown(other.name)),
    );
  }
}
