import { RequestError } from '#core/requests/request-error';
import { refusalOf } from '#financial/refusals';

/** The translation key for a failure. The server already answers with a key if a rule of invoices is broken. */
export function invoiceRefusal(error: unknown, otherwise: string): string {
  const { message } = RequestError.from(error);
  return /^(invoice|nota_fiscal|dimob)_error_\w+$/.test(message) ? message : refusalOf(error, otherwise);
}
