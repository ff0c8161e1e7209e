import { type RuleLevel, type TransactionType, transactionTypes, type UserRules } from '#core/user/user-rules';
import type { RuleResource } from './user-enums';

/** The keys of the areas in a user's rules, indexed by `RuleResource`. */
const RESOURCES = [
  'property',
  'contact',
  'lead',
  'calendar',
  'deal',
  'adverts',
  'lease',
  'finances',
  'document',
  'deal_rotation',
  'analysis',
  'reserve',
  'site',
] as const;
type ResourceName = (typeof RESOURCES)[number];
/** Areas whose rules are access levels. */
export type GradedArea = Exclude<ResourceName, 'adverts'>;

export function getResourceName(rule: RuleResource): ResourceName {
  return RESOURCES[rule];
}

/** From least to most access. */
const ruleLevels: readonly RuleLevel[] = ['without_permission', 'read', 'read_write', 'read_write_delete'];

const LABELS: Record<string, string> = {
  without_permission: 'rule_without_permission',
  read: 'rule_read',
  read_write: 'rule_read_write',
  read_write_delete: 'rule_read_write_delete',
  income: 'financial_revenues',
  expense: 'financial_expenses',
  transference: 'transaction_type_transference',
};

/** The translation key of a level or a type of transaction. Other values are returned unchanged. */
export function getRuleLevelTranslateKey(value: string): string {
  return LABELS[value] ?? value;
}

/** Translation keys of the types of transactions that a user may handle; "all" if there is no restriction. */
export function transactionTypeKeys(types: readonly string[]): string[] {
  return !types.length || types[0] === 'all' ? ['all'] : types.map(getRuleLevelTranslateKey);
}

/** The levels that the editor offers for a rule. */
export function offeredLevels(area: ResourceName, rule: string): RuleLevel[] {
  if (area === 'site') return ['without_permission', 'read_write_delete'];
  if (area === 'reserve') return ['read_write', 'read_write_delete'];
  if (area === 'deal' && rule === 'commission') return ['read', 'read_write_delete'];
  if (rule !== 'own') return [...ruleLevels];
  return ruleLevels.slice(area === 'calendar' || area === 'deal' ? 2 : 1);
}

/** A user's rules with every area filled. Rules that were never set are null. */
export interface FilledRules {
  admin: boolean;
  adverts: boolean;
  property: Record<'own' | 'other' | 'without_link', RuleLevel | null> &
    Record<'hide_property_address' | 'hide_property_owner' | 'pending', boolean | null>;
  contact: Record<'own' | 'without_link' | 'other' | 'other_private', RuleLevel | null>;
  lead: Record<'own' | 'without_link' | 'other', RuleLevel | null>;
  calendar: Record<'own' | 'other', RuleLevel | null>;
  deal: Record<'own' | 'other' | 'commission', RuleLevel | null>;
  document: Record<'own' | 'other', RuleLevel | null>;
  analysis: Record<'own' | 'other', RuleLevel | null>;
  reserve: { own: RuleLevel | null; other: RuleLevel | null } & Record<
    'extend_limit' | 'new_reserve_after' | 'time_limit' | 'max_reserves_active',
    number | null
  >;
  lease: { lease_management: RuleLevel };
  finances: { finances: RuleLevel; accounts_and_banks: RuleLevel; transaction_type: TransactionType[] };
  deal_rotation: { other: RuleLevel | null };
  site: Record<'contents' | 'pages' | 'settings' | 'popups' | 'menus', RuleLevel | null>;
}

const NONE: RuleLevel = 'without_permission';
const OWN_AND_OTHER = { own: NONE, other: NONE };

/** Fills the rules for the editor. A missing area means no access. */
export function fillRules(rules: UserRules): FilledRules {
  const area = <K extends GradedArea>(key: K, unset: FilledRules[K], missing: object = OWN_AND_OTHER): FilledRules[K] =>
    ({ ...unset, ...(rules[key] ?? missing) }) as FilledRules[K];
  const { finances } = rules;
  return {
    // Services may know more areas.
    ...rules,
    admin: rules.admin === true,
    adverts: rules.adverts === true,
    property: area('property', {
      own: null,
      other: null,
      without_link: null,
      hide_property_address: null,
      hide_property_owner: null,
      pending: null,
    }),
    contact: area('contact', { own: null, without_link: null, other: null, other_private: null }),
    lead: area('lead', { own: null, without_link: null, other: null }),
    calendar: area('calendar', { own: null, other: null }),
    deal: {
      ...area('deal', { own: null, other: null, commission: null }),
      commission: rules.deal?.commission ?? 'read_write_delete',
    },
    document: area('document', { own: null, other: null }),
    analysis: area('analysis', { own: null, other: null }),
    reserve: area('reserve', {
      own: null,
      other: null,
      extend_limit: null,
      new_reserve_after: null,
      time_limit: null,
      max_reserves_active: null,
    }),
    lease: { lease_management: rules.lease?.lease_management || NONE },
    finances: {
      finances: finances?.finances || NONE,
      accounts_and_banks: finances?.accounts_and_banks || NONE,
      transaction_type: finances?.transaction_type ?? [...transactionTypes],
    },
    deal_rotation: area('deal_rotation', { other: null }, { other: NONE }),
    site: area('site', { contents: null, pages: null, settings: null, popups: null, menus: null }, siteAt(NONE)),
  };
}

function siteAt(level: RuleLevel): FilledRules['site'] {
  return { contents: level, pages: level, settings: level, popups: level, menus: level };
}

/** Switches of the property area that have no meaning under its other rules. The editor locks them. */
export function propertyLocks({ property }: Pick<FilledRules, 'property'>): { hide: boolean; pending: boolean } {
  return {
    hide: !!property.other && property.other !== 'read',
    pending: property.own === 'read_write' || property.own === 'read_write_delete',
  };
}

/** Changes one rule and turns off the switches that this locks. */
export function withRule<A extends GradedArea, K extends keyof FilledRules[A]>(
  rules: FilledRules,
  area: A,
  rule: K,
  value: FilledRules[A][K],
): FilledRules {
  return withLocks({ ...rules, [area]: { ...rules[area], [rule]: value } });
}

/** Turns off the locked switches. */
export function withLocks(rules: FilledRules): FilledRules {
  const { hide, pending } = propertyLocks(rules);
  const property = {
    ...rules.property,
    ...(hide && { hide_property_address: false, hide_property_owner: false }),
    ...(pending && { pending: false }),
  };
  return { ...rules, property };
}
