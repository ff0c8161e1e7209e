import { findField, toFieldValues } from '#core/fields/custom-field';
import type { Contact, EntryAction } from './contact';

/** Turns the grouped `fields` into the flat `field_values` that the server takes. */
export function prepareFields(contact: Partial<Contact>, unmask: (text: string | number) => number): Partial<Contact> {
  const { fields, ...rest } = contact;
  return { ...rest, field_values: toFieldValues(fields, unmask) };
}

const LISTS = ['bank_data', 'persons', 'persons_associated', 'organizations_associated'] as const;

/** Sends only the list entries that this update adds, changes or removes: other users may have changed the rest. */
export function changedEntries(contact: Partial<Contact>): Partial<Contact> {
  return Object.fromEntries(
    LISTS.filter((key) => contact[key]).map((key) => [
      key,
      (contact[key] as { action?: EntryAction }[]).filter(({ action }) => action),
    ]),
  );
}

/** The CPF of a person, the CNPJ of an organization. */
export function documentNumber({ type, fields }: Pick<Contact, 'type' | 'fields'>): string {
  const organization = type === 'organization';
  const field = findField(
    fields,
    organization ? 'cnpj' : 'cpf',
    organization ? 'group_company_data' : 'group_personal',
  );
  return String(field?.value ?? '');
}
