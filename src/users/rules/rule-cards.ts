import type { GradedArea } from '../access-rules';

export interface RuleRow {
  rule: string;
  /** A translation key. */
  label: string;
  kind: 'level' | 'switch' | 'types';
}

/** One area of the rules, as the editor shows it. */
export interface RuleCard {
  area: GradedArea;
  /** A translation key. */
  title: string;
  rows: RuleRow[];
  /** Only shown in agencies that work with properties. */
  ofProperties?: true;
}

const rows = (kind: RuleRow['kind'], labels: Record<string, string>): RuleRow[] =>
  Object.entries(labels).map(([rule, label]) => ({ rule, label, kind }));
const card = (area: GradedArea, title: string, levels: Record<string, string>, ...more: RuleRow[]): RuleCard => ({
  area,
  title,
  rows: [...rows('level', levels), ...more],
});

export const ruleCards: readonly RuleCard[] = [
  {
    ...card(
      'property',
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
    ofProperties: true,
  },
  { ...card('reserve', 'reserve_permission_title', { own: 'rule_own_reserve' }), ofProperties: true },
  card('contact', 'contacts', {
    own: 'rule_own_contacts',
    without_link: 'rule_contacts_without_links',
    other: 'rule_other_brokers_contacts',
    other_private: 'rule_other_brokers_contacts_private',
  }),
  card('lead', 'leads', {
    own: 'rule_own_leads',
    without_link: 'rule_leads_without_links',
    other: 'rule_other_brokers_leads',
  }),
  card('deal', 'deals', {
    own: 'rule_own_deal',
    other: 'rule_other_brokers_deal',
    commission: 'rule_commission_apportionment',
  }),
  card('deal_rotation', 'rotations_and_redistributions', { other: 'rotations_and_redistributions' }),
  card('calendar', 'calendar', { own: 'rule_own_calendar', other: 'rule_other_brokers_calendar' }),
  card('document', 'documents_and_signers', { own: 'rule_own_document', other: 'rule_other_brokers_document' }),
  card('lease', 'lease_management_title', { lease_management: 'lease_management_permission' }),
  card(
    'finances',
    'finances',
    { finances: 'account_entries' },
    ...rows('types', { transaction_type: 'transaction_type' }),
    ...rows('level', { accounts_and_banks: 'financial_accounts_and_banks' }),
  ),
  {
    ...card('analysis', 'analysis_financing', { own: 'rule_own_analysis', other: 'rule_other_brokers_analysis' }),
    ofProperties: true,
  },
  card('site', 'site', {
    contents: 'site_contents',
    pages: 'site_pages',
    settings: 'site_settings',
    popups: 'site_pop_ups',
    menus: 'site_menu',
  }),
];
