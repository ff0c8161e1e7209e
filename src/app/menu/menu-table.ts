import type { ScreenName } from '#core/navigation/names';
import { ruleLevel, type UserRules } from '#core/user/user-rules';

/** An entry of the side menu. A group is shown if at least one of its sub-entries is. */
export interface MenuPage {
  /** A translation key. It also identifies the entry, for example for its count. */
  title: string;
  /** The screen to open; missing for groups. */
  name?: ScreenName;
  icon: string;
  /** Names or addresses, without parameters, of other pages that belong to this entry. */
  componentIds?: readonly string[];
  subPages?: readonly MenuPage[];
  /** "action" doesn't leave the open page; "administrator" is disabled for all other users. */
  row?: 'action' | 'administrator';
  /** Hides the entry from users without these rights, except administrators. */
  needs?: (rules: UserRules) => boolean;
  /** Disables a sub-entry for users whose level for this right is not "read_write_delete". */
  rule?: { reference: keyof UserRules; permission: string };
  /** Can be used offline in the installed app. */
  offline?: boolean;
}

export const DASHBOARD = 'dashboard';
export const CONTRACTS = 'contracts_management_title';

/** Read access is enough to see the entry. The page itself checks further rights. */
function reads(reference: keyof UserRules, ...permissions: string[]): (rules: UserRules) => boolean {
  return (rules) =>
    permissions.some((right) => (ruleLevel(rules, reference, right) ?? 'without_permission') !== 'without_permission');
}
const readsLeases = reads('lease', 'lease_management');
const readsFinances = reads('finances', 'finances');
/** Whether the user may see the group of contracts, leases and finances. */
const erpEnabled = (rules: UserRules): boolean => readsLeases(rules) || readsFinances(rules);
const siteEnabled = reads('site', 'pages', 'contents', 'menus', 'popups', 'settings');
const site = (permission: string): MenuPage['rule'] => ({ reference: 'site', permission });

/** Shown if the agency has the integration for service invoices. */
export const notasFiscaisPage = {
  title: 'Notas Fiscais',
  name: 'notas-fiscais-page',
  icon: 'request_quote',
  componentIds: ['financial/notas-fiscais'],
  needs: readsLeases,
} satisfies MenuPage;

/** All entries in their order. */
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

/** Shows the current agency and opens the list of the user's agencies. */
export const accountPage: MenuPage = { title: 'account_real_estate', icon: 'apartment' };

export const logoutPage: MenuPage = { title: 'logout', icon: 'logout', row: 'action' };

/** Opens the chat with Kavori's support. */
export const supportPage: MenuPage = { title: 'support', icon: 'help_outline' };
