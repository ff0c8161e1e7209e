import { RequestError } from '#core/requests/request-error';
import { refusalOf } from '#financial/refusals';

/** The key of the words for a failure. What the rules of invoices forbid, the server says by a key already. */
export function invoiceRefusal(error: unknown, otherwise: string): string {
  const { message } = RequestError.from(error);
  return /^(invoice|nota_fiscal|dimob)_error_\w+$/.test(message) ? message : refusalOf(error, otherwise);
}
