/*
 * Edits the part of a rule that says which leads and properties it covers. The rule is held in a
 * two-way model: each edit goes through change(), which puts a new object in place of the old one,
 * so the parent and the computed texts follow. Choices from fixed lists come from a dialog, codes
 * are typed freely and split up, and the suggestion functions give the name fields their options.
 * Names are translated only for display, while the rule keeps them as they were offered.
 */
import { Component, computed, inject, input, model, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { interests } from '#properties/inputs/filter/filter-options';
import { PropertiesService } from '#properties/properties.service';
import { NeighborhoodService } from '#settings/neighborhood.service';
import type { PropertyType } from '#settings/property-type';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { RegionSuggestions } from '#widgets/fields/suggestions/region-suggestions.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { PickerFieldComponent } from '#widgets/forms/picker-field.component';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';
import type { DealRotation } from '../deal-rotation';
import { DealProfileMoreFeaturesComponent } from '../inputs/deal-profile-more-features.component';
import { NameListComponent } from './name-list.component';

/** The leads and properties to which a rule applies. Empty fields set no limit. */
@Component({
  selector: 'deal-rotation-property-form',
  imports: [
    ChosenChipsComponent,
    DealProfileMoreFeaturesComponent,
    FormSectionComponent,
    InputFieldComponent,
    InputValueCurrencyComponent,
    NameListComponent,
    PickerFieldComponent,
    TranslatePipe,
  ],
  providers: [RegionSuggestions],
  templateUrl: './deal-rotation-property-form.component.html',
  styles: `
    :host {
      display: grid;
      align-content: start;
      gap: 12px;
    }
    :host(:empty) {
      display: none;
    }
    .pair {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: 8px;
    }
    p {
      margin: -4px 0 0;
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
  `,
})
export class DealRotationPropertyFormComponent {
  /**
   * Held as a member because an Angular template can reach only members of its class, not imports.
   * The same goes for interests below.
   */
  protected readonly hasProperties = hasProperties;
  readonly dealRotation = model.required<DealRotation>();
  readonly mediaSourcesPopover = input.required<readonly string[]>();
  readonly propertyTypes = input.required<readonly PropertyType[]>();
  readonly accountType = input('');

  readonly #properties = inject(PropertiesService);
  readonly #neighborhoods = inject(NeighborhoodService);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);

  protected readonly interests = interests;
  /**
   * Several property types can share one type, so the Set keeps each type once, in the order of
   * its first appearance.
   */
  protected readonly types = computed(() => [...new Set(this.propertyTypes().map(({ type }) => type))]);
  protected readonly interestInputValue = computed(() => this.#namesOf(this.dealRotation().interest));
  protected readonly propertyTypesInputValue = computed(() => this.#namesOf(this.dealRotation().property_types));
  /**
   * The text in the codes field that is not yet part of the rule. addCodes moves it there.
   */
  protected readonly codes = signal<FieldValue>('');

  /**
   * RegionSuggestions is provided by this component, so each form has its own instance. The
   * function is taken off the service and is called without it as receiver.
   */
  protected readonly getCities = inject(RegionSuggestions).getCities;
  /**
   * The name serves both as value and as shown text, so what the field hands on is the building's
   * name and not an id.
   */
  protected readonly getBuildings = (text: string): Observable<AutocompleteOption[]> =>
    this.#properties
      .getBuildingsFromSearch(text)
      .pipe(map((buildings) => buildings.map(({ name }) => ({ value: name, display_value: name }))));
  /** Neighborhoods with their city, because many cities have a "Centro". */
  protected readonly getNeighborhoods = (text: string): Observable<AutocompleteOption[]> =>
    this.#neighborhoods.getNeighborhoodsFromSearch(text).pipe(
      map(({ neighborhoods }) => neighborhoods.map(({ name, city }) => `${name}, ${city.name}`)),
      map((names) => names.map((value) => ({ value, display_value: value }))),
    );

  /**
   * Builds a new object instead of writing into the old one: a signal compares by reference, so a
   * change made in place would notify neither the parent nor the computed texts.
   */
  protected change(changes: Partial<DealRotation>): void {
    this.dealRotation.update((rule) => ({ ...rule, ...changes }));
  }

  /**
   * Lets the user pick several options for one of the three list fields, starting from the names
   * the rule already has.
   */
  protected async choose(
    title: string,
    field: 'interest' | 'property_types' | 'media_sources',
    options: readonly string[],
  ): Promise<void> {
    const choices = options.map((name) => ({ value: name, name }));
    const chosen = await this.#dialogs.chooseSeveral({ title }, choices, this.dealRotation()[field]);
    // No result leaves the rule as it is. An empty list does count as a result, since an empty
    // array is truthy, and it clears the field and thus its limit.
    if (chosen) this.change({ [field]: chosen });
  }

  /**
   * Adds the typed codes to those of the rule, keeping the order and dropping repeats. With "A1"
   * in the rule, typing "B2, A1;C3" gives A1, B2, C3.
   */
  protected addCodes(): void {
    // Spaces, commas and semicolons all separate codes. The fallback to '' keeps null from turning
    // into the text "null", which would be added as a code. Without any code the match is null and
    // the rule stays untouched.
    const typed = String(this.codes() ?? '').match(/[^\s,;]+/g);
    if (typed) this.change({ codes: [...new Set([...this.dealRotation().codes, ...typed])] });
    this.codes.set('');
  }
  /**
   * Joins the translated names in the order they were chosen. An empty list gives an empty text.
   */
  #namesOf(chosen: readonly string[]): string {
    return chosen.map((name) => this.#texts.translateKnown(name)).join(', ');
  }
}
