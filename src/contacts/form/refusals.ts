import type { FieldTree, ValidationError } from '@angular/forms/signals';
import { findField, type FieldGroups } from '#core/fields/custom-field';
import type { ContactForm } from './contact-rules';

/** Where a refused save went wrong, as far as the server tells. */
export function refusedField(form: ContactForm, message: string): ValidationError.WithOptionalFieldTree {
  const field = fieldOf(form, message);
  return { kind: 'refused', message, ...(field && { fieldTree: field }) };
}

function fieldOf(form: ContactForm, message: string): FieldTree<unknown> | undefined {
  if (/_(first|full)name_/.test(message)) return form.firstname;
  if (message.includes('_lastname_')) return form.lastname;
  if (!message.includes('_gender_')) return undefined;
  const groups = form.fields as FieldTree<FieldGroups>;
  const gender = findField(groups().value(), 'gender');
  const all = Object.keys(groups().value() ?? {}).flatMap((key) => [...groups[key]!].flatMap((row) => [...row]));
  return all.find((field) => field().value() === gender)?.value as FieldTree<unknown> | undefined;
}
