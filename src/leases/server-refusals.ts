/*
 * Gathers under short keys the texts with which the server refuses lease requests. Common and
 * property refusals are spread first, so a lease key of the same name would win. `as const` keeps
 * the texts as literal types.
 */
import { commonRefusals } from '#core/requests/server-refusals';
import { homeRefusals } from '#properties/server-refusals';

export const leaseRefusals = {
  ...commonRefusals,
  ...homeRefusals,
  homeNotActive: 'Property not active',
  homeWithoutOwner: 'Property has not owner',
  payeeWithoutAccount: 'Beneficiary bank account is required',
  installmentIsPast: 'installment due date must be greater than current date',
  barcodeInvalid: 'código de barras',
  billIsOverdue: 'pagamento excedido',
  leaseCodeTaken: 'There is already a lease with this code',
  insurerIsOff: 'migraseguros_not_enabled',
  invoicedMeanwhile: 'Lease was invoiced meanwhile',
  leaseHasInvoice: 'lease_delete_error_invoice',
  leaseHasInsurance: 'lease_delete_error_insurance',
  leaseNotFound: 'Lease not found',
} as const;
