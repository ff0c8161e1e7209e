import type { FieldTree } from '@angular/forms/signals';
import { type ContactForm, formFields } from './contact-rules';

/** The field that a refusal of the server is about, as far as it tells. */
export function refusedField(form: ContactForm, message: string): FieldTree<unknown> | undefined {
  if (/_(first|full)name_/.test(message)) return form.firstname;
  if (message.includes('_lastname_')) return form.lastname;
  const id = ['gender', 'phone', 'email'].find((name) => message.includes(`_${name}_`));
  const refused = formFields(form).find((field) => field().value().field_id === id);
  return refused?.value as FieldTree<unknown> | undefined;
}
