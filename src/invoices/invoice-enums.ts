/** Each is a translation key. */
export const invoiceStatuses = ['pending', 'paid', 'partially_paid', 'expired', 'canceled', 'deleted'] as const;
export type InvoiceStatus = (typeof invoiceStatuses)[number];

/** How the payer is asked to pay. With the prefix "invoice_receipt_method_" each is a translation key. */
export const invoiceReceiptMethods = ['bank_slip', 'money', 'transference'] as const;
export type InvoiceReceiptMethod = (typeof invoiceReceiptMethods)[number];

export const InvoiceChannel = { Email: 'email', Whatsapp: 'whatsapp' } as const;
export type InvoiceChannel = (typeof InvoiceChannel)[keyof typeof InvoiceChannel];

/** The name of the payment method in the cash book. */
export const paymentMethodOf: Record<InvoiceReceiptMethod, string> = {
  bank_slip: 'Boleto',
  money: 'Dinheiro',
  transference: 'Transferência',
};
