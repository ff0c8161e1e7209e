/*
 * Gives names to refusal texts, adding those about landlords to the general financial ones.
 */
import { financialRefusals } from '#financial/server-refusals';

/**
 * The shared texts are spread first, so an entry below with the same key would replace the shared
 * one.
 */
export const landlordRefusals = {
  ...financialRefusals,
  entryNotSaved: 'Error on save transaction, try again',
  branchInvalid: 'Agência para pagamento inválida.',
  payoutIsTransferred: 'This item is linked to a transfer that was paid or sent to the bank',
  invoiceIsPaidOut: 'The payout of this invoice was already made',
  payoutWasSent: 'the onlending was sent to the bank',
  entryIsOfLease: 'necessary to remove it from the lease',
  itemIsSplit: 'Managed item has more than one account',
  balanceHasChanged: 'Landlord balance has changed',
} as const;
