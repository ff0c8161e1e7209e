import { bankMethods } from '#financial/transaction-status';
import { isCnpj, isCpf, isEmail } from '#core/validation/validation-rules';
import { contactRecords } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import type { StoredTransaction } from './transaction-records.ts';

/** The answer to a payment order. The local services simulate the bank. */
export interface BankAnswer {
  operation_id: string | null;
  /** The reason for a refusal; empty if the bank pays. */
  status: string;
  simulated: true;
}

const KEYS: Record<string, (key: string) => boolean> = {
  cpf_cnpj: (key) => isCpf(key) || isCnpj(key),
  email: isEmail,
  phone: (key) => /^\+?\d{10,13}$/.test(key.replace(/[\s()-]/g, '')),
};

/** Whether an account with a linked bank sends this payment automatically. */
export function goesToBank({
  transaction_type,
  payment_method,
  pix_key,
  qrcode,
  payee,
}: Pick<StoredTransaction, 'transaction_type' | 'payment_method' | 'pix_key' | 'qrcode' | 'payee'>): boolean {
  return transaction_type !== 'income' && bankMethods.includes(payment_method) && !!(pix_key || qrcode || payee?.db_id);
}

/** Whether the bank account of the payee was removed from the contact after it was chosen. */
export function hasLostAccount(
  services: Pick<Services, 'db'>,
  database: string,
  contactId: string | number | undefined,
  payee: StoredTransaction['payee'],
): boolean {
  const contact = payee?.db_id && contactRecords(services).get(database, contactId ?? 0);
  return !!contact && !contact.bank_data.some(({ id }) => id === payee.db_id);
}

export const lostAccount: BankAnswer = {
  operation_id: null,
  status: 'Conta bancária removida do contato',
  simulated: true,
};

export function orderPayment({
  pix_key,
  pix_key_type,
}: Pick<StoredTransaction, 'pix_key' | 'pix_key_type'>): BankAnswer {
  const known = !pix_key || (KEYS[pix_key_type]?.(pix_key) ?? true);
  if (!known) return { operation_id: null, status: 'Chave Pix não encontrada', simulated: true };
  return { operation_id: `SIM${crypto.randomUUID().slice(0, 8).toUpperCase()}`, status: '', simulated: true };
}
