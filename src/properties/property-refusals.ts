/*
 * Turns the message of a failed save or deletion into a translation key. Deletions have their own
 * table of reasons, while new properties and changes share one, and whatever matches nothing ends
 * in a general key. Callers can therefore translate the result without checking it first.
 */
import { findRefusal } from '#core/requests/find-refusal';
import { messageContains } from '#core/requests/request-error';
import { propertyRefusals } from './server-refusals';

/**
 * Updates read this table too, so a reason added here also appears for refused changes.
 */
const INSERT_REFUSALS = {
  propertyCodeTaken: 'property_code_exists',
  ownersNotWhole: 'percentage_should_be_100',
  propertyIsLet: 'property_let_needs_owner',
  ownerNotFound: 'property_owner_not_found',
  contactNotFound: 'contact_not_found',
  homeIsHeld: 'property_held_error',
  notPermitted: 'property_insert_error_permission',
};

const DELETE_REFUSALS = {
  propertyHasReserves: 'property_has_reserves_error',
  propertyHasVisits: 'property_has_visits_error',
  propertyHasLease: 'property_has_lease_error',
  propertyHasDocument: 'property_has_document_error',
  propertyHasInvoice: 'property_has_invoice_error',
  propertyHasEntries: 'property_has_financial_transactions_error',
};

/** The translation key for a refused new property. */
export function insertErrorKey(message: string | undefined): string {
  return findRefusal(message, propertyRefusals, INSERT_REFUSALS) ?? 'property_insert_error';
}

/** The translation key for a refused change. */
export function updateErrorKey(message: string | undefined): string {
  // Checked first because the shared table has no entry for a property that is missing.
  if (messageContains(message, propertyRefusals.propertyNotFound)) return 'property_gone';
  // This message is itself the key, so it passes through unchanged.
  if (message === 'owners_changed_meanwhile') return message;
  const key = insertErrorKey(message);
  // Only the permission reason has separate wording for changes; other keys are the same for both.
  return key === 'property_insert_error_permission' ? 'property_update_error_permission' : key;
}

/** The translation key for a refused deletion. */
export function deleteErrorKey(message: string | undefined): string {
  return findRefusal(message, propertyRefusals, DELETE_REFUSALS, { exact: true }) ?? 'error_on_delete';
}
