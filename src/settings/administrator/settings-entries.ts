/*
 * Lists the settings of an agency and tells which of them open as modals. Both the cards and the
 * plain items pass through the same filter, which drops entries meant for agencies with
 * properties. The administrator page looks up its page parameter in the result, so a dropped entry
 * can't be opened through it either.
 */
import { hasProperties } from '#core/agency/has-properties';
import type { TextKey } from '#core/language/key-part';
import type { ScreenName } from '#core/navigation/names';

/**
 * The list serves at run time for isModal and, through "as const", as the source of the
 * SettingsModal type, so the two can't drift apart.
 */
const settingsModals = ['real-estate-edit', 'watermark', 'user-migration-data', 'lease', 'sales', 'codes'] as const;
export type SettingsModal = (typeof settingsModals)[number];
type SettingsPage = Extract<ScreenName, `settings/${string}` | 'backup'>;

export interface SettingsEntry {
  title: TextKey;
  component: SettingsModal | SettingsPage;
  icon?: string;
  /** Only for agencies with properties. */
  ofProperties?: true;
}

/**
 * The cast only satisfies the parameter type of includes. Any text may be passed, and a true
 * result narrows it to a modal name.
 */
export const isModal = (target: string): target is SettingsModal => settingsModals.includes(target as SettingsModal);

const ITEMS: readonly SettingsEntry[] = [
  { title: 'neighborhoods', component: 'settings/neighborhoods', ofProperties: true },
  { title: 'property_features_admin', component: 'settings/property-features', ofProperties: true },
  { title: 'codes_and_others', component: 'codes' },
  { title: 'custom_fields', component: 'settings/custom-fields' },
  { title: 'media_source', component: 'settings/media-sources' },
  { title: 'property_type_admin', component: 'settings/property-types', ofProperties: true },
  { title: 'texts_and_templates', component: 'settings/text-templates' },
  { title: 'backup', component: 'backup' },
  { title: 'deal_lost_reason', component: 'settings/deal-lost-reason' },
  { title: 'tags', component: 'settings/tags' },
  { title: 'financial_categories', component: 'settings/financial-categories' },
];

/** The settings for a kind of agency. */
export function settingsEntries(accountType: string): Record<'cardList' | 'itemList', SettingsEntry[]> {
  const saas = !hasProperties(accountType);
  const cards: SettingsEntry[] = [
    { title: 'users_and_teams', icon: 'group', component: 'settings/users' },
    { title: 'company', icon: 'store', component: 'real-estate-edit' },
    { title: 'watermark', icon: 'panorama', component: 'watermark', ofProperties: true },
    { title: 'transfer_title', icon: 'compare_arrows', component: 'user-migration-data' },
    { title: 'lease', icon: 'vpn_key', component: 'lease', ofProperties: true },
    { title: saas ? 'signature_and_contracts' : 'signature_and_sale', icon: 'description', component: 'sales' },
  ];
  // Drops an entry only if it needs properties and the agency has none. Such an agency keeps four
  // of the six cards and eight of the eleven items.
  const offered = ({ ofProperties }: SettingsEntry): boolean => !(saas && ofProperties);
  return { cardList: cards.filter(offered), itemList: ITEMS.filter(offered) };
}
