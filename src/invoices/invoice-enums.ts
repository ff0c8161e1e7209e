/** What has become of an invoice. Each is the key of its name. */
export const invoiceStatuses = ['pending', 'paid', 'partially_paid', 'expired', 'canceled', 'deleted'] as const;
export type InvoiceStatus = (typeof invoiceStatuses)[number];

/** How the payer is asked for the money; after "invoice_receipt_method_" each is the key of its name. */
export const invoiceReceiptMethods = ['bank_slip', 'money', 'transference'] as const;
export type InvoiceReceiptMethod = (typeof invoiceReceiptMethods)[number];

export const InvoiceChannel = { Email: 'email', Whatsapp: 'whatsapp' } as const;
export type InvoiceChannel = (typeof InvoiceChannel)[keyof typeof InvoiceChannel];

/** What the cash book calls a payment that came as it was asked for. */
export const paymentMethodOf: Record<InvoiceReceiptMethod, string> = {
  bank_slip: 'Boleto',
  money: 'Dinheiro',
  transference: 'Transferência',
};
