/*
 * Changes and reads the property form's field tree, and declares which inputs are required,
 * disabled, limited in length or tested against a pattern. Conditions read other fields through
 * `valueOf`, so a changed finality, country or withheld address updates the rules that depend on
 * it.
 */
import {
  applyEach,
  disabled,
  type FieldTree,
  maxLength,
  required,
  type SchemaPath,
  type SchemaPathTree,
  validate,
} from '@angular/forms/signals';
import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { customFieldRules } from '#widgets/forms/custom-field-rules';
import type { Property } from '../property';
import { countryRules } from './sections/address-rules';
import { META_DESCRIPTION_LENGTH, TITLE_LENGTH } from './site-texts/automatic-texts';

/** The form's field tree, which each section gets. */
export type PropertyForm = FieldTree<Property>;

/**
 * The merge is shallow: a key in `changes` replaces the whole old value, so a nested object such
 * as `fields` must be passed complete.
 */
export function change(form: PropertyForm, changes: Partial<Property>): void {
  form().value.update((property) => ({ ...property, ...changes }));
}

/** The custom fields of one group. */
export function fieldsOf(form: PropertyForm, group: string): FieldTree<CustomField>[] {
  // An unknown group gives an empty list. Otherwise the rows are flattened in order: [[a, b], [c]]
  // becomes [a, b, c].
  const rows = (form.fields as FieldTree<FieldGroups>)[group];
  return rows ? [...rows].flatMap((row) => [...row]) : [];
}

/** The rules for single fields. `propertyFault` checks the record as a whole. */
export function propertyFormRules(property: SchemaPathTree<Property>, countsCodes: () => boolean): void {
  required(property.building_name, { when: ({ valueOf }) => valueOf(property.building) });
  // An address marked as withheld may stay empty, or the form couldn't be submitted.
  required(property.address, { when: ({ valueOf }) => !valueOf(property).withheld?.address });
  required(property.neighborhood);
  required(property.city);
  required(property.finality);
  required(property.property_type);
  disabled(property.property_type, { when: ({ valueOf }) => !valueOf(property.finality) });
  disabled(property.state, { when: ({ valueOf }) => countryRules(valueOf(property.country)).disableInputUF });
  validate(property.zipcode, ({ value, valueOf }) =>
    !value() || countryRules(valueOf(property.country)).zipcode.test(value())
      ? undefined
      : { kind: 'pattern', message: 'zipcode_invalid' },
  );
  disabled(property.new_code, { when: countsCodes });
  maxLength(property.site_title, TITLE_LENGTH);
  maxLength(property.site_meta_description, META_DESCRIPTION_LENGTH);
  // Each group is a list of rows, so the outer `applyEach` walks the rows and the inner one a
  // row's fields.
  for (const group of ['additional_values', 'other_information'])
    applyEach((property.fields as SchemaPathTree<FieldGroups>)[group] as SchemaPath<CustomField[][]>, (row) =>
      applyEach(row, customFieldRules),
    );
}
