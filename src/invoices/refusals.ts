import { RequestError } from '#core/requests/request-error';
import { refusalTexts } from '#financial/refusals';

/** Like `refusalTexts`. The server already answers with a translation key if a rule of invoices is broken. */
export function invoiceRefusals(): (error: unknown, otherwise: string) => string {
  const refusalOf = refusalTexts();
  return (error, otherwise) => {
    const { message } = RequestError.from(error);
    return /^(invoice|nota_fiscal|dimob)_error_\w+$/.test(message) ? message : refusalOf(error, otherwise);
  };
}
