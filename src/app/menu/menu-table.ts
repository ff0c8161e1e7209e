import type { ScreenName } from '#core/navigation/names';
import { ruleLevel, type UserRules } from '#core/user/user-rules';

/** One entry of the side menu. A group shows when one of its entries does. */
export interface MenuPage {
  /** A translation key; the entry's identity everywhere, also for its counter. */
  title: string;
  /** The screen that it opens; groups have none. */
  name?: ScreenName;
  icon: string;
  /** Navigation names and addresses (without parameters) of the other pages that belong to it. */
  componentIds?: readonly string[];
  subPages?: readonly MenuPage[];
  /** An "action" opens its screen as a panel above the page; an "administrator" row is inactive for everybody else. */
  row?: 'action' | 'administrator';
  /** Who isn't an administrator sees it only with these rights. */
  needs?: (rules: UserRules) => boolean;
  /** A sub-entry that works only with the full right: the area of the rules and the right in it. */
  rule?: { reference: keyof UserRules; permission: string };
  /** Works without a connection, on the installed app. */
  offline?: boolean;
}

export const DASHBOARD = 'dashboard';
export const CONTRACTS = 'contracts_management_title';

/** Reading is enough to be let in; the page itself knows what else may be done. */
function reads(reference: keyof UserRules, ...permissions: string[]): (rules: UserRules) => boolean {
  return (rules) =>
    permissions.some((right) => (ruleLevel(rules, reference, right) ?? 'without_permission') !== 'without_permission');
}
const readsLeases = reads('lease', 'lease_management');
const readsFinances = reads('finances', 'finances');
/** Whether the menu offers contracts, rentals and money. */
const erpEnabled = (rules: UserRules): boolean => readsLeases(rules) || readsFinances(rules);
const siteEnabled = reads('site', 'pages', 'contents', 'menus', 'popups', 'settings');
const site = (permission: string): MenuPage['rule'] => ({ reference: 'site', permission });

/** It follows the transactions, in agencies that issue service invoices. */
export const notasFiscaisPage = {
  title: 'Notas Fiscais',
  name: 'notas-fiscais-page',
  icon: 'request_quote',
  componentIds: ['financial/notas-fiscais'],
  needs: readsLeases,
} satisfies MenuPage;

/** The whole menu, in its order. */
export const menuTable: readonly MenuPage[] = [
  { title: DASHBOARD, name: 'home', icon: 'home' },
  { title: 'notifications', name: 'NotificationsComponent', icon: 'notifications', row: 'action' },
  { title: 'social_networking', name: 'networks', icon: 'hub', componentIds: ['network-details'] },
  { title: 'leads', name: 'leads-page', icon: 'person_search', offline: true },
  { title: 'contacts', name: 'contacts-page', icon: 'people', offline: true },
  { title: 'emails', name: 'mails', icon: 'email' },
  { title: 'crewTalk', name: 'chats', icon: 'forum' },
  {
    title: 'properties',
    name: 'properties-page',
    icon: 'home_work',
    componentIds: ['property/show', 'property/new', 'property/edit'],
    offline: true,
  },
  {
    title: 'deals',
    name: 'deals',
    icon: 'view_kanban',
    componentIds: ['deal/details', 'deal/details/property-details', 'PipelineGroupFormPage', 'settings/pipelines'],
  },
  { title: 'calendar', name: 'calendar', icon: 'event' },
  { title: 'documents', name: 'documents', icon: 'description', needs: reads('document', 'own', 'other') },
  { title: 'reports', name: 'reports-page', icon: 'insights', componentIds: ['reports'] },
  {
    title: CONTRACTS,
    icon: 'account_balance',
    needs: erpEnabled,
    subPages: [
      { title: 'leases', name: 'leases-page', icon: 'vpn_key', needs: readsLeases },
      { title: 'signatures_and_sales', name: 'contracts-page', icon: 'assignment', needs: readsLeases },
      { title: 'invoices', name: 'invoices-page', icon: 'receipt_long', needs: readsLeases },
      {
        title: 'financial_transactions',
        name: 'financial-transaction-page',
        icon: 'payments',
        needs: readsFinances,
      },
      {
        title: 'financial_accounts',
        name: 'financial-accounts-page',
        icon: 'account_balance_wallet',
        needs: reads('finances', 'accounts_and_banks'),
      },
      { title: 'landlord_accounts', name: 'financial-landlord-page', icon: 'real_estate_agent', needs: readsLeases },
      { title: 'federal_income', name: 'federal-income', icon: 'gavel', needs: readsLeases },
    ],
  },
  {
    title: 'analysis_financing',
    name: 'analysis-financing',
    icon: 'fact_check',
    needs: reads('analysis', 'own', 'other'),
  },
  {
    title: 'site_management',
    icon: 'language',
    needs: siteEnabled,
    subPages: [
      { title: 'menu_site_layout', name: 'site-configuration', icon: 'web', rule: site('pages') },
      { title: 'menu_site_contents', name: 'site-contents', icon: 'article', rule: site('contents') },
      { title: 'menu_site_menus', name: 'site-menu', icon: 'list', rule: site('menus') },
      { title: 'menu_site_popups', name: 'site-popups', icon: 'web_asset', rule: site('popups') },
      { title: 'menu_site_settings', name: 'settings/site', icon: 'tune', rule: site('settings') },
    ],
  },
  {
    title: 'adverts_and_rotations',
    icon: 'campaign',
    subPages: [
      { title: 'adverts', name: 'adverts', icon: 'ads_click' },
      { title: 'deals_rotations', name: 'deals-rotation', icon: 'swap_horiz' },
    ],
  },
  { title: 'digital_real_estate', name: 'digital-real-estate-settings', icon: 'devices', row: 'administrator' },
  { title: 'integrations', name: 'integrations', icon: 'extension', row: 'administrator' },
  {
    title: 'administrator',
    name: 'settings',
    icon: 'settings',
    row: 'administrator',
    componentIds: [
      'backup',
      'settings/custom-fields',
      'settings/deal-lost-reason',
      'settings/financial-categories',
      'settings/media-sources',
      'settings/neighborhoods',
      'settings/property-features',
      'settings/property-types',
      'settings/tags',
      'settings/users',
    ],
  },
];

/** Shows the agency in use and leads to the others. */
export const accountPage: MenuPage = { title: 'account_real_estate', icon: 'apartment' };

/** Opens the conversation with Kavori's own people. */
export const supportPage: MenuPage = { title: 'support', icon: 'help_outline' };
