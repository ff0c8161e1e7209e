import { fitsField } from '#core/agency/field-pattern';
import { type Day, readDay } from '#core/dates/day';
import { isNumberText } from '#core/masks/number-format';
import { getCheckboxFieldText } from '#core/utils/contact-entries';
import type { CustomField } from './custom-field';

/** The kind of input in which a configurable field is edited. */
export type FieldInput =
  'date' | 'currency' | 'decimal' | 'integer' | 'number_text' | 'choice' | 'choices' | 'long_text' | 'text';

export function choicesOf({ configuration }: CustomField): string[] {
  // Fields for numbers and dates have one empty option.
  return (configuration.values ?? []).filter(Boolean);
}

export function inputOf(field: CustomField): FieldInput {
  const { type, typevalue, mask, multiple } = field.configuration;
  const hasChoices = choicesOf(field).length > 0;
  if (type === 'Checkbox' || (multiple && hasChoices)) return 'choices';
  if (type === 'Date' || typevalue === 'date') return 'date';
  if (type === 'Currency' || mask === 'currency') return 'currency';
  if (typevalue === 'float') return 'decimal';
  if (typevalue === 'int') return 'integer';
  if (typevalue === 'long') return 'number_text';
  if (hasChoices) return 'choice';
  return typevalue === 'text' ? 'long_text' : 'text';
}

/** A date as fields of that type may store it; nobody types this. */
const STORED_DATE = /^\d{4}-\d\d-\d\dT\d\d:\d\d/;

const isText = (value: unknown): boolean => typeof value === 'string' && !STORED_DATE.test(value);
const isNumber = (value: unknown): boolean =>
  typeof value === 'number' || (typeof value === 'string' && Number.isFinite(Number(value)));

/**
 * Whether the value has the type that the field takes. A value from before the agency changed the field's type may not.
 */
export function fitsInput(field: CustomField): boolean {
  const { value } = field;
  if (value === null || value === undefined || value === '' || (Array.isArray(value) && !value.length)) return true;
  switch (inputOf(field)) {
    case 'date':
      return typeof value === 'string' && !!readDay(value);
    case 'currency':
    case 'decimal':
    case 'integer':
      return isNumber(value);
    case 'number_text':
      return typeof value === 'number' || (typeof value === 'string' && isNumberText(value));
    case 'choices':
      return typeof value === 'string' || Array.isArray(value);
    case 'text':
      return isText(value) || typeof value === 'number';
    default:
      return isText(value);
  }
}

/** The text of a value that doesn't fit the field. */
export function oldValueText({ value }: CustomField, writeDay: (day: Day) => string): string {
  const day = typeof value === 'string' && STORED_DATE.test(value) ? readDay(value) : null;
  return day ? writeDay(day) : getCheckboxFieldText({ value });
}

/** The translation key of what is wrong with the value; undefined if it is valid. */
export function inputFault(field: CustomField): string | undefined {
  const { value, configuration } = field;
  // Don't let old values of another type keep the user from saving.
  if (!fitsInput(field)) return undefined;
  const input = inputOf(field);
  if (input === 'integer' || (input === 'number_text' && typeof value === 'number'))
    return Number.isInteger(Number(value ?? 0)) ? undefined : 'number_not_whole';
  const isText = ['text', 'long_text', 'number_text'].includes(input) && typeof value === 'string' && value !== '';
  return isText && !fitsField(configuration.validate ?? '', value) ? 'field_invalid' : undefined;
}
