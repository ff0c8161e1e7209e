import { messageContains } from '#core/requests/request-error';

const INSERT_REFUSALS: readonly [message: string, key: string][] = [
  ['Property code already exists', 'property_code_exists'],
  ['Invalid owners percentage', 'percentage_should_be_100'],
  ['Property is let', 'property_let_needs_owner'],
  ['Owner not found', 'property_owner_not_found'],
  ['Property not available', 'property_held_error'],
  ['User has no permission', 'property_insert_error_permission'],
];

const DELETE_REFUSALS: readonly [message: string, key: string][] = [
  ...['reserves', 'visits', 'lease', 'document'].map((what): [string, string] => [
    `property_has_${what}_error`,
    `property_has_${what}_error`,
  ]),
  ['Property has invoice', 'property_has_invoice_error'],
  ['Property has financial landlord transaction', 'property_has_financial_transactions_error'],
];

/** The key of the words for why a new property wasn't taken. */
export function insertErrorKey(message: string | undefined): string {
  return INSERT_REFUSALS.find(([known]) => messageContains(message, known))?.[1] ?? 'property_insert_error';
}

/** The key of the words for why a change wasn't taken. */
export function updateErrorKey(message: string | undefined): string {
  if (messageContains(message, 'Property not found')) return 'property_gone';
  const key = insertErrorKey(message);
  return key === 'property_insert_error_permission' ? 'property_update_error_permission' : key;
}

/** The key of the words for why a property can't go. */
export function deleteErrorKey(message: string | undefined): string {
  return DELETE_REFUSALS.find(([known]) => message === known)?.[1] ?? 'error_on_delete';
}
