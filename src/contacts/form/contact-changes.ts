import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { changedPart } from '#core/offline/changed-parts';
import type { PhoneEntry } from '#core/user/user-profile';
import {
  prepareContactFieldGroups,
  preparePhones,
  prepareSocialNetworks,
  type SocialNetworkEntry,
} from '#core/utils/contact-entries';
import { differ } from '#core/utils/differ';
import { NO_MEDIA_SOURCE } from '#settings/media-source';
import { type Contact, type EntryAction, fillContact, newBankAccount } from '../contact';
import { writeTaxNumber } from '#core/validation/tax-number';
import { preparePixKeys, withDefaultKey } from './fields/pix-keys';

/** Prepares a record for the form. */
export function toForm(contact: Contact): Contact {
  const filled = fillContact(contact);
  const { action: _, ...blankAccount } = newBankAccount();
  return {
    ...filled,
    media_source: filled.media_source || NO_MEDIA_SOURCE,
    bank_data: filled.bank_data.map((account) => ({ ...blankAccount, ...account })),
    pix: withDefaultKey(filled.pix),
    fields: filled.fields && prepareContactFieldGroups(filled.fields),
  };
}

/** Fills the empty fields of newly loaded field groups with known values. */
export function withKnownValues(groups: FieldGroups, known: Record<string, unknown>): FieldGroups {
  return changeFields(prepareContactFieldGroups(groups), (field) => {
    const isEmpty = Array.isArray(field.value) ? !field.value.length : !field.value;
    return isEmpty && known[field.field_id] ? { ...field, value: known[field.field_id] } : field;
  });
}

/** Prepares the edited record for saving: removes empty rows, and marks entries with what the server has to do. */
export function fromForm(contact: Contact, before: Contact): Contact {
  return {
    ...contact,
    // The device shows this name until the server has sent its own.
    fullname: `${contact.firstname} ${contact.lastname}`.trim(),
    fields: contact.fields && changeFields(contact.fields, asSaved),
    pix: preparePixKeys(contact.pix),
    bank_data: withActions(contact.bank_data, before.bank_data),
    persons: withActions(contact.persons, before.persons),
    persons_associated: withActions(contact.persons_associated, before.persons_associated),
  };
}

/** A stored record in the form in which changes are sent, to compare them. */
export const asStored = (contact: Contact): Contact => fromForm(contact, contact);

export function changesOf(contact: Contact, before: Contact): Partial<Contact> {
  return changedPart(fromForm(contact, before), asStored(before));
}

export function isChanged(contact: Contact, before: Contact): boolean {
  return comparable(fromForm(contact, before)) !== comparable(asStored(before));
}

/** Treats an emptied field like one that never had a value. */
function comparable(contact: Contact): string {
  return JSON.stringify(contact, (_, value: unknown) =>
    value === '' || value === null || (Array.isArray(value) && !value.length) ? undefined : value,
  );
}

/** Removes an entry. If the server knows it, the entry stays in the list, marked for deletion. */
export function withoutEntry<T extends { id?: string; action?: EntryAction }>(
  entries: readonly T[],
  index: number,
): T[] {
  return entries.flatMap((entry, i) => (i !== index ? entry : entry.id ? { ...entry, action: 'DELETE' } : []));
}

function changeFields(groups: FieldGroups, change: (field: CustomField) => CustomField): FieldGroups {
  return Object.fromEntries(Object.entries(groups).map(([key, rows]) => [key, rows.map((row) => row.map(change))]));
}

/** Removes empty rows, and formats numbers as leases, contracts and reports print them. */
function asSaved(field: CustomField): CustomField {
  const text = typeof field.value === 'string' ? field.value : '';
  switch (field.field_id) {
    case 'cpf':
    case 'cnpj':
      return text ? { ...field, value: writeTaxNumber(text) } : field;
    case 'zipcode':
      return text ? { ...field, value: text.replace(/^(\d{5})(\d{3})$/, '$1-$2') } : field;
    case 'phone':
      return { ...field, value: preparePhones(field.value as PhoneEntry[]) };
    case 'social_network':
      return { ...field, value: prepareSocialNetworks(field.value as SocialNetworkEntry[]) };
    case 'email':
      return { ...field, value: ((field.value as string[] | null) ?? []).map((email) => email.trim()).filter(Boolean) };
    default:
      return field;
  }
}

/** Marks edited entries that the server knows with "PUT". */
function withActions<T extends { id?: string; action?: EntryAction }>(
  entries: readonly T[],
  before: readonly T[],
): T[] {
  return entries.map((entry) => {
    const known = entry.id && before.find((other) => other.id === entry.id);
    return known && entry.action !== 'DELETE' && differ(known, entry) ? { ...entry, action: 'PUT' } : entry;
  });
}
