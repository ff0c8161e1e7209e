/*
 * Words the text of a simulated statement line from the payment method, the direction of the money
 * as one account sees it, and the name of the other party.
 */
import { signedValue, type StoredTransaction } from '../transaction-records.ts';

const WORDS: Record<string, [income: string, expense: string]> = {
  Pix: ['PIX RECEBIDO', 'PIX ENVIADO'],
  TED: ['TED RECEBIDA', 'TED ENVIADA'],
  Boleto: ['LIQUIDACAO BOLETO', 'PAGTO BOLETO'],
  'Débito em conta': ['CREDITO EM CONTA', 'DEB AUTOMATICO'],
  'Cartão de Crédito': ['CREDITO CARTAO', 'PAGTO CARTAO CREDITO'],
  Dinheiro: ['DEPOSITO', 'SAQUE'],
};

/** The text of a statement line for a transaction, for example "PIX ENVIADO LIMPA FACIL". */
export function bankWords(transaction: StoredTransaction, account: number): string {
  const { transaction_type, payment_method, contact, description } = transaction;
  const out = signedValue(transaction, account) < 0;
  if (transaction_type === 'transference') return out ? 'TRANSF ENTRE CONTAS ENVIADA' : 'TRANSF ENTRE CONTAS RECEBIDA';
  const [received, sent] = WORDS[payment_method] ?? ['CREDITO', 'DEBITO'];
  // NFD splits "á" into a letter and a combining accent, which the pattern then removes. Without a
  // contact name the description is used.
  const who = (contact?.name || description).normalize('NFD').replace(/\p{M}/gu, '').toUpperCase();
  return `${out ? sent : received} ${who.slice(0, 24).trim()}`;
}
