import type { TransactionType } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';

const EVERY_KIND: readonly TransactionType[] = ['income', 'expense', 'transference'];

/** The transaction types that the user may see. No rule, an empty one and "all" allow every type. */
export function kindsFor({ rules }: Pick<Call, 'rules'>): TransactionType[] {
  const rule: readonly string[] = rules.finances?.transaction_type ?? [];
  return rules.admin || !rule.length || rule.includes('all')
    ? [...EVERY_KIND]
    : EVERY_KIND.filter((kind) => rule.includes(kind));
}

export function requireKind(call: Pick<Call, 'rules'>, kind: TransactionType): void {
  if (!kindsFor(call).includes(kind)) refuse(403, 'notPermitted');
}

/** Balances contain all transactions, so users who may only see some types must not see them. */
export const seesBalances = (call: Pick<Call, 'rules'>): boolean => kindsFor(call).length === EVERY_KIND.length;
