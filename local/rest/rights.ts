/*
 * Turns a user's rules into one access level for an area and ranks the levels. levelOn looks up
 * the area's rule, and allows compares a level with the one that is needed.
 */
import type { AccessLevel, RuleLevel, UserRules } from '#core/user/user-rules';

/** The rule that decides the level for each area. */
const RULES = {
  contact: (rules: UserRules) => rules.contact?.own,
  lead: (rules: UserRules) => rules.lead?.own,
  property: (rules: UserRules) => rules.property?.own,
  calendar: (rules: UserRules) => rules.calendar?.own,
  deal: (rules: UserRules) => rules.deal?.own,
  document: (rules: UserRules) => rules.document?.own,
  analysis: (rules: UserRules) => rules.analysis?.own,
  reserve: (rules: UserRules) => rules.reserve?.own,
  lease_management: (rules: UserRules) => rules.lease?.lease_management,
  invoices: (rules: UserRules) => rules.lease?.lease_management,
  finances: (rules: UserRules) => rules.finances?.finances,
  accounts_and_banks: (rules: UserRules) => rules.finances?.accounts_and_banks,
  deal_rotation: (rules: UserRules) => rules.deal_rotation?.other,
  // Any truthy value gives read_write_delete, with no steps in between.
  adverts: (rules: UserRules) => (rules.adverts ? 'read_write_delete' : 'without_permission'),
  site: (rules: UserRules) => rules.site?.contents,
} satisfies Record<string, (rules: UserRules) => RuleLevel | undefined>;

export type RuledArea = keyof typeof RULES;

/**
 * From weakest to strongest, because allows compares positions: 'read' (1) doesn't cover
 * 'read_write' (2), but 'admin' (4) does.
 */
const ORDER: readonly AccessLevel[] = ['without_permission', 'read', 'read_write', 'read_write_delete', 'admin'];

/**
 * Admins skip the area's rule, even one that denies access. A rule that isn't set counts as no
 * permission.
 */
export function levelOn(rules: UserRules, area: RuledArea): AccessLevel {
  return rules.admin ? 'admin' : (RULES[area](rules) ?? 'without_permission');
}

export function allows(level: AccessLevel | undefined, needed: AccessLevel): boolean {
  return ORDER.indexOf(level ?? 'without_permission') >= ORDER.indexOf(needed);
}
