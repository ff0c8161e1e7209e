import { Injectable } from '@angular/core';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { RegionSuggestions } from '#widgets/fields/suggestions/region-suggestions.service';

/** As contracts write them; the texts of other languages translate them. */
const MARITAL_STATUSES = ['Solteiro(a)', 'Casado(a)', 'União estável', 'Separado(a)', 'Divorciado(a)', 'Viúvo(a)'];

/** What the fields of a contact suggest while a person types. */
@Injectable()
export class FieldSuggestions extends RegionSuggestions {
  readonly maritalStatus: readonly AutocompleteOption[] = MARITAL_STATUSES.map((value) => ({
    value,
    display_value: value,
  }));
}
