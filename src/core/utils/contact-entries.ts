import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import type { PhoneEntry } from '#core/user/user-profile';

export interface SocialNetworkEntry {
  name: string;
  account: string;
}

const LISTS = new Set<string>(['phone', 'email', 'social_network', 'Checkbox']);

/** Gives every field a value: an empty list or null. New definitions have none. */
export function prepareContactFieldGroups(groups: FieldGroups): FieldGroups {
  const fill = (field: CustomField): CustomField => ({ ...field, value: field.value ?? emptyValue(field) });
  return Object.fromEntries(Object.entries(groups).map(([key, rows]) => [key, rows.map((row) => row.map(fill))]));
}

function emptyValue({ configuration }: CustomField): [] | null {
  return configuration.multiple || LISTS.has(configuration.type) ? [] : null;
}

/** The text of a field with several choices. */
export function getCheckboxFieldText({ value }: { value?: unknown }): string {
  return (Array.isArray(value) ? value : [value])
    .filter((choice) => choice !== null && choice !== undefined && choice !== '')
    .join(', ');
}

/** The phones to save, without empty rows. */
export function preparePhones(entries: readonly PhoneEntry[] | null | undefined): PhoneEntry[] {
  return (entries ?? []).map((entry) => ({ ...entry, number: entry.number.trim() })).filter(({ number }) => number);
}

/** The accounts to save, without empty rows. */
export function prepareSocialNetworks(entries: readonly SocialNetworkEntry[] | null | undefined): SocialNetworkEntry[] {
  return (entries ?? []).map((entry) => ({ ...entry, account: entry.account.trim() })).filter(({ account }) => account);
}
