/*
 * Describes as plain data which cards the rules editor shows, with their rows in display order.
 * Two small builders turn objects of rule and label into rows. The card component later uses a
 * row's rule to read and write the value, so these keys have to match the fields of the rules.
 */
import { RuleResource } from '../user-enums';

export interface RuleRow {
  /**
   * A plain string, so a misspelt key still compiles and its value reads as undefined. It is also
   * the tracking key, which must be unique within a card.
   */
  rule: string;
  /** A translation key. */
  label: string;
  /**
   * A level is one choice from several, a switch is on or off, and types is a selection of many.
   */
  kind: 'level' | 'switch' | 'types';
}

/** One area of the rules, as the editor shows it. */
export interface RuleCard {
  /**
   * The editor tracks the daily cards by this value, so a resource should appear once in that
   * list.
   */
  resource: RuleResource;
  /** A translation key. */
  title: string;
  rows: RuleRow[];
}

/**
 * Rows keep the order in which the labels are written. For example, { own: 'rule_own_reserve' }
 * with kind level gives one row with rule own.
 */
const rows = (kind: RuleRow['kind'], labels: Record<string, string>): RuleRow[] =>
  Object.entries(labels).map(([rule, label]) => ({ rule, label, kind }));
/**
 * Levels come first and further rows follow. Finances passes accounts_and_banks as a further row,
 * although it is a level, so that it stands after the transaction types.
 */
const card = (resource: RuleResource, title: string, levels: Record<string, string>, ...more: RuleRow[]): RuleCard => ({
  resource,
  title,
  rows: [...rows('level', levels), ...more],
});

/**
 * Kept by name because the editor places these cards one by one, and shows adverts, property,
 * reserve and analysis just for accounts with properties.
 */
export const ruleCards = {
  adverts: card(RuleResource.Adverts, 'adverts', {}, ...rows('switch', { adverts: 'rule_allow_manage_adverts' })),
  property: card(
    RuleResource.Property,
    'properties',
    {
      own: 'rule_own_properties',
      other: 'rule_other_brokers_properties',
      without_link: 'rule_properties_without_links',
    },
    ...rows('switch', {
      hide_property_address: 'rule_hide_property_address',
      hide_property_owner: 'rule_hide_property_owner',
      pending: 'rule_property_pending',
    }),
  ),
  reserve: card(RuleResource.Reserve, 'reserve_permission_title', { own: 'rule_own_reserve' }),
  lease: card(RuleResource.Lease, 'lease_management_title', { lease_management: 'lease_management_permission' }),
  finances: card(
    RuleResource.Finances,
    'finances',
    { finances: 'account_entries' },
    ...rows('types', { transaction_type: 'transaction_type' }),
    ...rows('level', { accounts_and_banks: 'financial_accounts_and_banks' }),
  ),
  analysis: card(RuleResource.Analysis, 'analysis_financing', {
    own: 'rule_own_analysis',
    other: 'rule_other_brokers_analysis',
  }),
  site: card(RuleResource.Site, 'site', {
    contents: 'site_contents',
    pages: 'site_pages',
    settings: 'site_settings',
    popups: 'site_pop_ups',
    menus: 'site_menu',
  }),
};

/** The areas of a broker's daily work. */
export const dailyCards: readonly RuleCard[] = [
  card(RuleResource.Contact, 'contacts', {
    own: 'rule_own_contacts',
    without_link: 'rule_contacts_without_links',
    other: 'rule_other_brokers_contacts',
    other_private: 'rule_other_brokers_contacts_private',
  }),
  card(RuleResource.Lead, 'leads', {
    own: 'rule_own_leads',
    without_link: 'rule_leads_without_links',
    other: 'rule_other_brokers_leads',
  }),
  card(RuleResource.Deal, 'deals', {
    own: 'rule_own_deal',
    other: 'rule_other_brokers_deal',
    commission: 'rule_commission_apportionment',
  }),
  card(RuleResource.DealRotation, 'rotations_and_redistributions', { other: 'rotations_and_redistributions' }),
  card(RuleResource.Calendar, 'calendar', { own: 'rule_own_calendar', other: 'rule_other_brokers_calendar' }),
  card(RuleResource.Document, 'documents_and_signers', {
    own: 'rule_own_document',
    other: 'rule_other_brokers_document',
  }),
];
