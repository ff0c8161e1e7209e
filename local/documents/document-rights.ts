import type { AccessLevel } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { StoredDocument } from './document-records.ts';

type Caller = Pick<Call, 'user' | 'rules'>;

/** The user's level on a document: their own, or somebody else's. */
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

/** Whose documents a list may show; nothing for those who see all. */
export function onlyOwn({ user, rules }: Caller): { user?: string } {
  return rules.admin || allows(rules.document?.other, 'read') ? {} : { user: user.uid };
}
