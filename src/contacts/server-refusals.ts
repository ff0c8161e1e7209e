/*
 * Adds the refusals about contacts to the common ones, as one constant table from short keys to
 * English texts.
 */
import { commonRefusals } from '#core/requests/server-refusals';

/**
 * The common entries are spread first, so a key repeated below would replace the common text. `as
 * const` keeps each text below as a literal type.
 */
export const contactRefusals = {
  ...commonRefusals,
  genderMissing: "'Sexo' is required.",
  firstnameInvalid: 'Firstname is invalid',
  lastnameInvalid: 'Lastname is invalid',
  fullnameInvalid: 'Fullname is invalid',
  phoneTaken: 'Phone belongs to another contact',
  emailTaken: 'Email belongs to another contact',
  leadIsContact: 'Lead has become a contact',
  contactHasLease: 'Contact is linked to a lease',
  contactHasProperty: 'Contact is linked to a property',
  contactHasDeal: 'Contact is linked to a deal',
  contactHasReserve: 'Contact has a reserved property',
  contactHasVisit: 'Contact has a planned visit',
  contactHasContract: 'Contact is linked to a contract',
  contactHasInvoices: 'Contact has open invoices',
  contactHasBalance: 'Contact has a landlord balance',
} as const;
