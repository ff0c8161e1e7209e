import { fitsField } from '#core/agency/field-pattern';
import { readDay } from '#core/dates/day';
import type { CustomField } from './custom-field';

/** How a configurable field is edited, by its kind of value. */
export type FieldInput = 'date' | 'currency' | 'decimal' | 'integer' | 'choice' | 'choices' | 'long_text' | 'text';

export function choicesOf({ configuration }: CustomField): string[] {
  // Numbers and dates carry one empty choice.
  return (configuration.values ?? []).filter(Boolean);
}

export function inputOf(field: CustomField): FieldInput {
  const { type, typevalue, mask, multiple } = field.configuration;
  const hasChoices = choicesOf(field).length > 0;
  if (type === 'Checkbox' || (multiple && hasChoices)) return 'choices';
  if (type === 'Date' || typevalue === 'date') return 'date';
  if (type === 'Currency' || mask === 'currency') return 'currency';
  if (typevalue === 'float') return 'decimal';
  if (typevalue === 'int' || typevalue === 'long') return 'integer';
  if (hasChoices) return 'choice';
  return typevalue === 'text' ? 'long_text' : 'text';
}

const isNumber = (value: unknown): boolean =>
  typeof value === 'number' || (typeof value === 'string' && Number.isFinite(Number(value)));

/** Whether the value is of the kind that the field takes. One that was written before the field changed its kind may not be. */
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
    case 'choices':
      return typeof value === 'string' || Array.isArray(value);
    case 'text':
      return typeof value === 'string' || typeof value === 'number';
    default:
      return typeof value === 'string';
  }
}

/** What is wrong with a value that somebody has entered, as the key of the message. */
export function inputFault(field: CustomField): string | undefined {
  const { value, configuration } = field;
  // What was stored before the field changed holds no form up.
  if (!fitsInput(field)) return undefined;
  const input = inputOf(field);
  if (input === 'integer') return Number.isInteger(Number(value ?? 0)) ? undefined : 'number_not_whole';
  const isText = (input === 'text' || input === 'long_text') && typeof value === 'string' && value !== '';
  return isText && !fitsField(configuration.validate ?? '', value) ? 'field_invalid' : undefined;
}
