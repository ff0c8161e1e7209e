import type { FieldTree } from '@angular/forms/signals';
import { type ContactForm, formFields } from './contact-rules';

/** The form field that a refusal of the server concerns, if it names one. */
export function refusedField(form: ContactForm, message: string): FieldTree<unknown> | undefined {
  if (/_(first|full)name_/.test(message)) return form.firstname;
  if (message.includes('_lastname_')) return form.lastname;
  if (!message.includes('_gender_')) return undefined;
  const gender = formFields(form).find((field) => field().value().field_id === 'gender');
  return gender?.value as FieldTree<unknown> | undefined;
}
