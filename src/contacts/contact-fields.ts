import { findField, toFieldValues } from '#core/fields/custom-field';
import type { Contact, EntryAction } from './contact';

/** The record with its field values flattened, as the server takes it. The given record stays as it is. */
export function prepareFields(contact: Partial<Contact>, unmask: (text: string | number) => number): Partial<Contact> {
  const { fields, ...rest } = contact;
  return { ...rest, field_values: toFieldValues(fields, unmask) };
}

const LISTS = ['bank_data', 'persons', 'persons_associated', 'organizations_associated'] as const;

/** The lists of an update with the entries alone that it adds, changes or removes: others may have changed the rest. */
export function changedEntries(contact: Partial<Contact>): Partial<Contact> {
  return Object.fromEntries(
    LISTS.filter((key) => contact[key]).map((key) => [
      key,
      (contact[key] as { action?: EntryAction }[]).filter(({ action }) => action),
    ]),
  );
}

/** The tax number of a person or an organization, as its fields hold it. */
export function documentNumber({ type, fields }: Pick<Contact, 'type' | 'fields'>): string {
  const organization = type === 'organization';
  const field = findField(
    fields,
    organization ? 'cnpj' : 'cpf',
    organization ? 'group_company_data' : 'group_personal',
  );
  return String(field?.value ?? '');
}
