/*
 * Turns a search text into the draft of a contact and splits or joins names to suit its type. A
 * text counts as a phone, an e-mail address or a name, and just one of these is filled.
 */
import type { CustomField } from '#core/fields/custom-field';
import type { PhoneEntry } from '#core/user/user-profile';
import { isEmail } from '#core/validation/validation-rules';
import { splitPhone } from '#widgets/fields/phone/countries';
import type { Contact } from '../contact';
import { newContact } from './new-contact';

export const listField = (field_id: 'phone' | 'email', value: readonly unknown[]): CustomField => ({
  field_id,
  name: field_id,
  value,
  configuration: { type: field_id, typevalue: 'string', multiple: true, showingroup: true },
});

/** Creates a contact from a search text, which may be a name, a phone or an e-mail address. */
export function quickContact(
  text: string,
  type: 'person' | 'organization',
  home: Pick<PhoneEntry, 'country_code' | 'alpha2Code'>,
): Contact {
  const typed = text.trim();
  const email = isEmail(typed) ? [typed] : [];
  // At least eight digits and no characters but digits, whitespace and ( ) + . -, so "(11)
  // 98114-2050" passes, while "Ana 98114-2050" is a name.
  const isPhone = typed.replace(/\D/g, '').length >= 8 && !/[^\d\s()+.-]/.test(typed);
  const abroad = splitPhone(typed);
  // "+351 912 345 678" is stored with its own country and the number "912345678". If no country is
  // recognized, the home country and the typed text are used.
  const phone = isPhone ? [{ ...(abroad?.country ?? home), number: abroad?.digits ?? typed, type: '' }] : [];
  const name = isPhone || email.length ? '' : typed;
  return {
    ...withNames(newContact(type), name),
    fields: { group_contact: [[listField('phone', phone)], [listField('email', email)]] },
  };
}

/** Splits a person's name into first and last name. */
export function withNames(contact: Contact, name: string): Contact {
  if (contact.type === 'organization') return { ...contact, name, firstname: '', lastname: '' };
  // Expects trimmed text, since a leading space would leave the first name empty. A single word
  // leaves the last name empty.
  const [firstname = '', ...rest] = name.split(/\s+/);
  return { ...contact, name: '', firstname, lastname: rest.join(' ') };
}
