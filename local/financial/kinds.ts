import { readableTypes, type TransactionType, transactionTypes } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';

export const kindsFor = ({ rules }: Pick<Call, 'rules'>): TransactionType[] => [...readableTypes(rules)];

export function requireKind(call: Pick<Call, 'rules'>, kind: TransactionType): void {
  if (!kindsFor(call).includes(kind)) refuse(403, 'notPermitted');
}

/** Balances contain all transactions, so users who may only see some types must not see them. */
export const seesBalances = (call: Pick<Call, 'rules'>): boolean => kindsFor(call).length === transactionTypes.length;
