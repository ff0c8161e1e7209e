/*
 * Edits the description, period, value and notes of an insurance without storing anything: the
 * fields show `insurance`, and edits leave as partial objects through `changed`, for the parent to
 * merge and pass back. The two dates go through `withStart` and `withEnd`, which get the whole
 * insurance, because a change to one end of the term can concern the other. A cleared date emits
 * nothing, so the record keeps its last one.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { type InsuranceTerm, withEnd, withStart } from './insurance-term';

export interface TypedInsurance extends InsuranceTerm {
  description: string;
  /**
   * A cleared field is emitted as 0, and 0 is passed to the field as null.
   */
  value: number;
  notes: string;
}

/** The fields of an insurance that is entered by hand. */
@Component({
  selector: 'insurance-fields',
  imports: [
    InputAutocompleteComponent,
    DayFieldComponent,
    InputTextareaComponent,
    InputValueCurrencyComponent,
    TranslatePipe,
  ],
  template: `
    @let shown = insurance();
    <div class="fields">
      <input-autocomplete
        class="wide"
        noMatchFoundText="item_own_description"
        [label]="'description' | translate"
        [dataSource]="suggestions()"
        [maxNumList]="4"
        [showAllItemsOnFocus]="!shown.description"
        [value]="description()"
        (valueChange)="changed.emit({ description: $event ?? '' })"
        (valueSelected)="typeChosen.emit($event.display_value)"
      />
      <day-field
        label="start_at"
        [required]="true"
        [date]="shown.start_at"
        (valueChange)="$event && changed.emit(withStart(shown, $event))"
        (calendarShown)="calendarShown.emit($event)"
      />
      <day-field
        label="end_at"
        [required]="true"
        [date]="shown.end_at"
        (valueChange)="$event && changed.emit(withEnd(shown, $event))"
        (calendarShown)="calendarShown.emit($event)"
      />
      <input-value-currency
        class="wide"
        [label]="'value' | translate"
        [value]="shown.value || null"
        (valueChange)="changed.emit({ value: +($event ?? 0) })"
      />
    </div>
    <input-textarea
      name="notes"
      fullwidth
      [label]="'notes' | translate"
      [maxHeight]="80"
      [value]="shown.notes"
      (valueChange)="changed.emit({ notes: $event ?? '' })"
    />
  `,
  styleUrl: '../blocks.css',
})
export class InsuranceFieldsComponent {
  readonly insurance = input.required<TypedInsurance>();
  /** Suggestions for the description: translation keys. */
  readonly insuranceTypes = input<readonly string[]>(['insurance', 'fire_insurance']);
  /**
   * May hold more than one field, so merge all of it: `withStart` and `withEnd` decide what a new
   * date changes.
   */
  readonly changed = output<Partial<TypedInsurance>>();
  /** Emits the key of the chosen suggestion, after its text was set as description. */
  readonly typeChosen = output<string>();
  /**
   * Passes on the event of both day fields, without telling which calendar it was.
   */
  readonly calendarShown = output<boolean>();

  readonly #texts = inject(TranslateUtils);
  protected readonly withStart = withStart;
  protected readonly withEnd = withEnd;
  /**
   * The stored description may be a translation key or the user's own words, so it is translated
   * only for display. The record itself isn't changed by this.
   */
  protected readonly description = computed(() => this.#texts.translateKnown(this.insurance().description));
  /**
   * `value` holds the translated text and `display_value` the key. The template relies on this
   * when it emits `display_value` as the chosen type, so the two can't be swapped.
   */
  protected readonly suggestions = computed(() =>
    this.insuranceTypes().map((key) => ({ value: this.#texts.getTranslation(key), display_value: key })),
  );
}
