import { Injectable } from '@angular/core';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { RegionSuggestions } from '#widgets/fields/suggestions/region-suggestions.service';

/** Stored like this, as contracts print them; other languages translate them for display. */
const MARITAL_STATUSES = ['Solteiro(a)', 'Casado(a)', 'União estável', 'Separado(a)', 'Divorciado(a)', 'Viúvo(a)'];

/** Suggestions for the text fields of a contact. */
@Injectable()
export class FieldSuggestions extends RegionSuggestions {
  readonly maritalStatus: readonly AutocompleteOption[] = MARITAL_STATUSES.map((value) => ({
    value,
    display_value: value,
  }));
}
