/*
 * Pairs readable keys with the literal texts and codes of refusals that concern properties. `as
 * const` keeps the exact strings as types, so a changed text also changes the type.
 */
import { commonRefusals } from '#core/requests/server-refusals';

/** Refusals because another record holds the property. */
export const homeRefusals = {
  homeIsHeld: 'Property not available',
  homeIsHeldThen: 'Property unavailable in this date',
} as const;

/**
 * The shared groups are spread first, so a key repeated further down would replace theirs.
 */
export const propertyRefusals = {
  ...commonRefusals,
  ...homeRefusals,
  propertyNotFound: 'Property not found',
  propertyCodeTaken: 'Property code already exists',
  ownersNotWhole: 'Invalid owners percentage',
  ownerNotFound: 'Owner not found',
  propertyIsLet: 'Property is let',
  propertyHasReserves: 'property_has_reserves_error',
  propertyHasVisits: 'property_has_visits_error',
  propertyHasLease: 'property_has_lease_error',
  propertyHasDocument: 'property_has_document_error',
  propertyHasInvoice: 'Property has invoice',
  propertyHasEntries: 'Property has financial landlord transaction',
  tooManyClones: 'property_clone_too_many',
  coverIsInner: 'Cover photo private cannot be public',
  aiIsOff: 'ChatGPT integration disabled',
} as const;
