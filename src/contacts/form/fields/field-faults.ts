/*
 * Turns a field's value into the translation key of its fault, or undefined if it has none.
 * Emptiness is settled first, so the format checks only see values with some content.
 */
import type { CustomField } from '#core/fields/custom-field';
import { inputFault, inputOf } from '#core/fields/field-input';
import { isCnpj, isCpf, isEmail } from '#core/validation/validation-rules';
import { isShown, widgetOf } from './field-widget';

/** The gender is always required, other fields if the agency says so. */
export function needsValue(field: CustomField): boolean {
  return field.field_id === 'gender' || (!!field.required && isShown(field));
}

/** A list is empty if all its rows are. */
function isEmpty(value: unknown): boolean {
  if (Array.isArray(value)) return value.every(isEmpty);
  if (typeof value === 'string') return !value.trim();
  const { number, account } = (value ?? {}) as { number?: string; account?: string };
  // A row counts by its number, or by its account if it has no number, so { number: ' ' } is
  // empty, but the plain number 0 isn't.
  return value === null || value === undefined || (typeof value === 'object' && isEmpty(number ?? account ?? null));
}

/** The translation key of the field's error. */
export function fieldFault(field: CustomField): string | undefined {
  if (isEmpty(field.value)) return needsValue(field) ? 'field_required' : undefined;
  const text = typeof field.value === 'string' ? field.value : '';
  switch (widgetOf(field)) {
    case 'cpf':
      return isCpf(text) ? undefined : 'cpf_invalid';
    case 'cnpj':
      return isCnpj(text) ? undefined : 'cnpj_invalid';
    case 'phones':
      // A list with no filled row has already returned above. This catches the mixed case: a
      // required field with one number and one blank row.
      return needsValue(field) && (field.value as unknown[]).some(isEmpty) ? 'field_required' : undefined;
    case 'emails':
      return (field.value as string[]).every((email) => isEmpty(email) || isEmail(email.trim()))
        ? undefined
        : 'email_invalid';
    default:
      return widgetOf(field) === inputOf(field) ? inputFault(field) : undefined;
  }
}
