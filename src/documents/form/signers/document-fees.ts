import { sumMoney } from '#core/money/money';
import type { PriceLine } from '#core/money/price-list.component';
import type { DocumentFee, DocumentFeeValues, DocumentSigner } from '../../document';
import { type AuthMethod, remaining } from './signer-rules';

/** Adds the price of each signer's messages. E-mails are free. */
export function calculateDocumentFee(
  signers: readonly DocumentSigner[],
  { fee, values }: { fee: DocumentFee; values: { value: number }[] },
): DocumentFeeValues {
  const by = (method: AuthMethod): DocumentSigner[] =>
    remaining(signers).filter(({ authentication_method }) => authentication_method === method);
  const [sms, whats] = [by('sms'), by('whats')];
  return {
    values,
    sms_count: sms.length,
    sms_value: sumMoney(sms.map(() => fee.sms_value)),
    whatsapp_count: whats.length,
    whatsapp_value: sumMoney(whats.map(() => fee.whatsapp_value)),
  };
}

/** The price of the document itself, 0 if it is free. Undefined if the server didn't say it. */
export const priceOf = ({ values }: DocumentFeeValues, { free_document }: DocumentFee): number | undefined =>
  free_document ? 0 : values?.[0]?.value;

/** The price list for an electronic signature. Only the question before sending also names messages that cost nothing. */
export function feeLines(documentValue?: number, totals?: DocumentFeeValues, isQuestion = false): PriceLine[] {
  const messages = [
    { name: 'sms_values', count: totals?.sms_count, amount: totals?.sms_value ?? 0 },
    { name: 'whats_values', count: totals?.whatsapp_count, amount: totals?.whatsapp_value ?? 0 },
  ].filter(({ amount }) => amount || isQuestion);
  return [
    {
      name: 'electronic_signature',
      amount: documentValue ?? 0,
      style: 'document-fee-value',
      ...(documentValue === 0 && { free: 'document_free' }),
    },
    ...messages,
    { name: 'total', amount: sumMoney([documentValue ?? 0, ...messages.map(({ amount }) => amount)]) },
  ];
}
