/*
 * Edits one filter without keeping a copy of it. Each control builds a new filter and emits it
 * through `changed`, and the row shows the change once the parent passes it back as `filter`. The
 * definition of the filter's field supplies the conditions and values on offer, while the filter's
 * `value_type` picks the control for the value. Choosing another field starts a fresh filter; the
 * other controls replace only their own part.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { type Choice, ChoiceFieldComponent, choicesOf } from '#widgets/forms/choice-field.component';
import type { ReportStructure } from '../report';
import { isDateCondition, type ReportFilter } from '../report-filter';
import { fieldKey, valueKey } from '../report-keys';
import { withPeriod } from '../report-period';
import { newFilter } from './report-draft';

/**
 * Names of fields whose value is typed into the currency input. They matter only if the type is
 * neither a choice nor a date, since the template checks those first.
 */
const CURRENCY_FIELDS = [
  'sale_value',
  'rental_value',
  'commission',
  'proposal_count',
  'monthly_income',
  'value',
  'entry_value',
];

/** One filter of a report: the field, the condition and the value. */
@Component({
  selector: 'report-filter-row',
  imports: [ChoiceFieldComponent, DayFieldComponent, InputFieldComponent, InputValueCurrencyComponent, TranslatePipe],
  template: `
    @let now = filter();
    <!-- Stored words are also shown if they aren't offered any more. -->
    <choice-field
      label="report_field"
      [options]="fields()"
      [value]="now.field"
      [otherwise]="fieldKey(structure().source, now.field)"
      (valueChange)="setField($event)"
    />
    <choice-field
      label="report_condition"
      placeholder="condition"
      [options]="conditions()"
      [otherwise]="conditionKey(now.condition)"
      [value]="now.condition"
      (valueChange)="change({ condition: $event })"
    />
    <div class="value">
      @if (now.value_type === 'select') {
        <choice-field
          label="value"
          [options]="values()"
          [value]="now.value"
          [otherwise]="valueName()"
          (valueChange)="setValue($event)"
        />
      } @else if (now.value_type !== 'date') {
        @if (isAmount()) {
          <input-value-currency
            [label]="'value' | translate"
            [value]="now.value ? +now.value : null"
            (valueChange)="type($event)"
          />
        } @else {
          <input-field [label]="'value' | translate" [value]="now.value" (valueChange)="type($event)" />
        }
      } @else if (period(); as days) {
        <p>{{ days[0] }} {{ 'à' | translate }} {{ days[1] }}</p>
      } @else {
        <day-field
          [allowBlankField]="true"
          [label]="'date' | translate"
          [value]="now.value || null"
          (valueChange)="type($event)"
        />
      }
    </div>
    <button
      type="button"
      class="icon-button"
      [attr.aria-label]="'report_filter_remove' | translate"
      (click)="removed.emit()"
    >
      <i class="icon" aria-hidden="true">close</i>
    </button>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr)) auto;
      align-items: start;
      gap: 8px;
    }
    p {
      margin: 16px 12px;
      color: var(--ink-second);
      font-variant-numeric: tabular-nums;
    }
    .icon-button {
      margin-block-start: calc((var(--field-height) - var(--button)) / 2);
    }
    @media (max-width: 719px) {
      :host {
        grid-template-columns: minmax(0, 1fr) auto;
        padding-block-start: 12px;
        border-block-start: 1px solid var(--line);
      }
      :host > * {
        grid-column: 1;
      }
      :host > .icon-button {
        grid-area: 1 / 2;
      }
      p {
        margin-block: 0;
      }
    }
  `,
  host: { role: 'group' },
})
export class FilterRowComponent {
  readonly filter = input.required<ReportFilter>();
  /**
   * Must belong to the report's source, because the translation keys of fields and values are
   * built from `source`.
   */
  readonly structure = input.required<ReportStructure>();
  /**
   * Offered for the field `pipeline_group` instead of the values in its definition. The references
   * are stored as the filter's value.
   */
  readonly pipelineGroups = input.required<readonly Choice[]>();
  /**
   * Carries the complete new filter, not just the difference, so the parent can put it in place of
   * the old one.
   */
  readonly changed = output<ReportFilter>();
  readonly removed = output();

  readonly #dates = inject(Dates);
  /**
   * Undefined if a stored filter uses a field that the structure doesn't offer. The lists below
   * then become empty, and the template falls back to the stored words.
   */
  readonly #definition = computed(() => this.structure().filters.find(({ field }) => field === this.filter().field));

  protected readonly fields = computed(() => {
    const { source, filters } = this.structure();
    return choicesOf(
      filters.map(({ field }) => field),
      (field) => fieldKey(source, field),
    );
  });
  protected readonly conditions = computed(() => {
    return choicesOf(this.#definition()?.conditions ?? [], (condition) => this.conditionKey(condition));
  });
  protected readonly values = computed(() => {
    const { field = '', values = [] } = this.#definition() ?? {};
    if (field === 'pipeline_group') return this.pipelineGroups();
    return choicesOf(values, (value) => valueKey(this.structure().source, field, value));
  });
  /**
   * The text for a value that is missing from the options. A pipeline group is stored by
   * reference, which says nothing to a reader, so the label saved with it is used. An empty value
   * stays empty instead of becoming a translation key.
   */
  protected readonly valueName = computed(() => {
    const { field, value, label } = this.filter();
    return field === 'pipeline_group' ? label : value && valueKey(this.structure().source, field, value);
  });
  protected readonly isAmount = computed(() => CURRENCY_FIELDS.includes(this.filter().field));
  /** The current days of a named period. The server works them out again whenever the report runs. */
  protected readonly period = computed(() => {
    // Both ends must exist, otherwise the result is undefined and the template shows the day
    // field. The first ten characters are the length of a day such as 2024-03-01, so a time behind
    // it is cut off.
    const { start_at, end_at } = withPeriod(this.filter(), this.#dates.today());
    return start_at && end_at
      ? [start_at, end_at].map((at) => this.#dates.format(at.slice(0, 10), 'dd/M/y'))
      : undefined;
  });

  protected readonly fieldKey = fieldKey;

  /**
   * Text filters show the same words whatever their condition is. Conditions that compare with a
   * day get their own key, so "equal" on a date becomes "report_day_equal", while a named period
   * such as "this_month" keeps its name as key.
   */
  protected conditionKey(condition: string): string {
    const { value_type } = this.filter();
    if (value_type === 'string') return 'contain_the_word';
    return value_type === 'date' && isDateCondition(condition) ? `report_day_${condition}` : condition;
  }

  /**
   * Nothing of the old filter is kept, as its condition and value may not fit the new field. The
   * new one starts with the first condition and today, the first value or an empty text, depending
   * on the type. The lookup relies on `field` coming from the options, which are built from the
   * same list.
   */
  protected setField(field: string): void {
    this.changed.emit(
      newFilter(
        this.structure().filters.find((one) => one.field === field)!,
        this.#dates.today(),
      ),
    );
  }

  /**
   * For a pipeline group the name is saved as `label` beside the reference, so that `valueName`
   * can still show it when the group is no longer offered. For other fields the spread adds
   * nothing.
   */
  protected setValue(value: string): void {
    const label = this.values().find(({ reference }) => reference === value)?.name;
    this.change({ value, ...(this.filter().field === 'pipeline_group' && { label }) });
  }

  /** Filters store plain values: an amount as a number, a date as a day. */
  protected type(value: string | number | null): void {
    // Only null and undefined become the empty text. An amount of 0 is stored as "0", which is a
    // truthy text, so the template turns it back into 0 and `lacksValue` accepts it.
    this.change({ value: String(value ?? '') });
  }

  /**
   * Keeps whatever isn't named in `changes`: a new condition leaves the value and its type as they
   * were.
   */
  protected change(changes: Partial<ReportFilter>): void {
    this.changed.emit({ ...this.filter(), ...changes });
  }
}
