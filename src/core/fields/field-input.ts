import { fitsField } from '#core/agency/field-pattern';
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

/** What is wrong with a value that somebody has entered, as the key of the message. */
export function inputFault(field: CustomField): string | undefined {
  const { value, configuration } = field;
  const input = inputOf(field);
  if (input === 'integer') return Number.isInteger(Number(value ?? 0)) ? undefined : 'number_not_whole';
  const isText = (input === 'text' || input === 'long_text') && typeof value === 'string' && value !== '';
  return isText && !fitsField(configuration.validate ?? '', value) ? 'field_invalid' : undefined;
}
