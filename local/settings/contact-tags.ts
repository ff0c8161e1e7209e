/*
 * Defines the collection of contact tags and the tags that a new agency receives. The name column
 * holds the lower-case name, so a lookup by that column has to use lower case too. startingTags
 * only builds the records; its caller translates names and inserts them.
 */
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

export interface StoredTag extends Stored {
  name: string;
  /** Built-in tags can't be changed or deleted. */
  default: boolean;
  color?: string;
}

/** The tags of contacts. Contacts store them by name. */
export const contactTags = openOnce<StoredTag>({
  name: 'contact_tag',
  columns: { name: (tag) => tag.name.toLowerCase(), default: (tag) => tag.default },
  orders: [['name']],
});

/**
 * These names are stored as written, without translation, so changing one here doesn't change the
 * tags that contacts already store by name.
 */
const BUILT_IN: readonly [name: string, color: string][] = [
  ['contact', '#5E6F7C'],
  ['lead', '#8F5A06'],
  ['client', '#0B7A5F'],
  ['customer', '#0B7A5F'],
  ['property-owner', '#23425A'],
  ['renter', '#3F6B8E'],
  ['guarantor', '#6B4E8F'],
  ['seller', '#7A5230'],
  ['provider', '#8F5A06'],
  ['realtor', '#23425A'],
  ['listing broker', '#3F6B8E'],
  ['photographer', '#6B4E8F'],
  ['indicator', '#7A5230'],
  ['property inspector', '#5E6F7C'],
  ['janitor', '#5E6F7C'],
  ['condo manager', '#3F6B8E'],
];
const OWN: Record<string, readonly [name: string, color: string][]> = {
  estate_agent: [
    ['VIP', '#B3362A'],
    ['Investidor', '#0B7A5F'],
    ['Primeira compra', '#3F6B8E'],
    ['Permuta', '#8F5A06'],
    ['Mudança urgente', '#B3362A'],
    ['Indica amigos', '#6B4E8F'],
  ],
  saas: [
    ['Síndico profissional', '#23425A'],
    ['Assembleia marcada', '#8F5A06'],
  ],
};

/** The tags that an agency starts with. */
export function startingTags(accountType: string): Omit<StoredTag, 'db_id' | 'code'>[] {
  // An account type without an entry in OWN gets just the built-in tags. For 'saas' the result is
  // 16 built-in tags plus 2 of its own.
  const own = OWN[accountType] ?? [];
  return [
    ...BUILT_IN.map(([name, color]) => ({ name, color, default: true })),
    ...own.map(([name, color]) => ({ name, color, default: false })),
  ];
}
