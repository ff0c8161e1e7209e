import { allFields } from '#core/fields/custom-field';
import { digitsOf } from '#core/texts/digits';
import { plainTaxNumber } from '#core/validation/tax-number';
import { foldAccents } from '#core/texts/fold-accents';
import { type Contact, type ContactSearchType, contactName } from './contact';

/** Whether a contact on the device is one that somebody looks for, by the same signs as the server's search. */
export function matchesSearch(contact: Contact, type: ContactSearchType, text: string): boolean {
  const values = allFields(contact.fields).flatMap(({ value }) => textsIn(value));
  switch (type) {
    case 'cpf':
    case 'cnpj':
      return !!plainTaxNumber(text) && values.some((value) => plainTaxNumber(value).includes(plainTaxNumber(text)));
    case 'phone_number':
      return !!digitsOf(text) && values.some((value) => digitsOf(value).includes(digitsOf(text)));
    case 'email':
    case 'site':
      return [contact.email, ...contact.emails, ...values].some((value) =>
        value.toLowerCase().includes(text.toLowerCase()),
      );
    default: {
      const words = foldAccents(`${contactName(contact)} ${contact.code === '0' ? '' : contact.code}`).split(/\s+/);
      return foldAccents(text.trim())
        .split(/\s+/)
        .every((wanted) => words.some((word) => word.startsWith(wanted)));
    }
  }
}

/** Phones and social networks are lists of records. */
function textsIn(value: unknown): string[] {
  if (typeof value === 'string') return [value];
  return value && typeof value === 'object' ? Object.values(value).flatMap(textsIn) : [];
}
