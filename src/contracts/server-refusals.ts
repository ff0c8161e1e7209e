/*
 * Maps short keys to the server's texts for refused contracts, together with the common refusals.
 * The common ones are spread first, so an equal key here would win.
 */
import { commonRefusals } from '#core/requests/server-refusals';

export const contractRefusals = {
  ...commonRefusals,
  monthlyValueMissing: "'monthly_value' should be greater than zero.",
  dailyValueMissing: "'daily_value' should be greater than zero.",
  contractValueMissing: "'value' should be greater than zero.",
  partyMissing: 'The contract must have a contact',
  endsBeforeStart: "The params 'end_at' can not be less than params 'start_at'",
  soldHomeMissing: 'The params property is required',
  noFurtherInvoices: 'Contract has no further invoices',
  contractHasInvoice: 'Contract has invoice',
} as const;
