import type { AccessLevel } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { StoredDocument } from './document-records.ts';

type Caller = Pick<Call, 'user' | 'rules'>;

/** The rules hold one level for the user's own documents and one for those of colleagues. */
export function levelOnDocument({ user, rules }: Caller, document: Pick<StoredDocument, 'user'>): AccessLevel {
  if (rules.admin) return 'admin';
  return (document.user === user.uid ? rules.document?.own : rules.document?.other) ?? 'without_permission';
}

export function requireOnDocument(
  call: Caller,
  document: Pick<StoredDocument, 'user'>,
  needed: AccessLevel,
): AccessLevel {
  const level = levelOnDocument(call, document);
  return allows(level, needed) ? level : refuse(403, 'notPermitted');
}

/** The condition for lists of users who may only see their own documents. */
export function onlyOwn({ user, rules }: Caller): { user?: string } {
  return rules.admin || allows(rules.document?.other, 'read') ? {} : { user: user.uid };
}
