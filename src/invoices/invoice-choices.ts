import type { Invoice } from './invoice';

export const invoiceActionIcons = {
  invoice_pay_off: 'task_alt',
  send_email: 'mail',
  send_whatsapp: 'assets/images/whatsapp-blue.svg',
  invoice_document: 'picture_as_pdf',
  edit: 'edit',
  duplicate: 'content_copy',
  invoice_reverse: 'undo',
  invoice_cancel: 'block',
  delete: 'delete',
} as const;
export type InvoiceAction = keyof typeof invoiceActionIcons;

/** The translation key of why an action is disabled; '' if it isn't. */
export const obstacleTo = (action: InvoiceAction, { reversal_obstacle }: Pick<Invoice, 'reversal_obstacle'>): string =>
  action === 'invoice_reverse' ? reversal_obstacle : '';

export const isOwed = ({ status }: Pick<Invoice, 'status'>): boolean =>
  status === 'pending' || status === 'expired' || status === 'partially_paid';

/** The actions that the status and the user's rights allow, in the order of the menu. */
export function actionsOf(
  invoice: Pick<Invoice, 'status' | 'payments'>,
  may: { write: boolean; delete: boolean },
): InvoiceAction[] {
  const [owed, paid] = [may.write && isOwed(invoice), invoice.payments.length > 0];
  const offered: Record<InvoiceAction, boolean> = {
    invoice_pay_off: owed,
    send_email: owed,
    send_whatsapp: owed,
    invoice_document: isOwed(invoice) || invoice.status === 'paid',
    edit: owed,
    duplicate: may.write,
    invoice_reverse: may.write && paid,
    // Invoices that discounts cover are paid without a payment.
    invoice_cancel: !paid && (owed || (may.write && invoice.status === 'paid')),
    delete: may.delete && invoice.status === 'canceled',
  };
  return (Object.keys(offered) as InvoiceAction[]).filter((action) => offered[action]);
}
