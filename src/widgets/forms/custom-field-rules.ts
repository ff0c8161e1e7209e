/*
 * Validates a field's value by the settings stored in the same entry: its own `required` flag
 * first decides whether a value must exist, then `inputFault` judges the content.
 */
import { required, schema, type SchemaPath, validate } from '@angular/forms/signals';
import type { CustomField } from '#core/fields/custom-field';
import { inputFault } from '#core/fields/field-input';

/** Validates the value of a configurable field by the agency's rules. */
export const customFieldRules = schema<CustomField>((field) => {
  const value = field.value as SchemaPath<unknown>;
  required(value, { when: ({ valueOf }) => !!valueOf(field).required });
  validate(value, ({ valueOf }) => {
    const entry = valueOf(field);
    // An empty list ends here with the kind `required`, before `inputFault` is asked.
    if (entry.required && Array.isArray(entry.value) && !entry.value.length) return { kind: 'required' };
    const message = inputFault(entry);
    return message ? { kind: 'validateInput', message } : undefined;
  });
});
