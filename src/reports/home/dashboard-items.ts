import { hasProperties } from '#core/agency/has-properties';
import type { DashboardItem } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';

/** The kind of deal that the ranking counts. */
export const RankingDealStateEnum = { Sales: 0, Leases: 1, Others: 2 } as const;
export type RankingDealStateEnum = (typeof RankingDealStateEnum)[keyof typeof RankingDealStateEnum];

type Rule = 'deal' | 'contact' | 'property' | 'calendar';

interface CardKind {
  /** The name of an icon, or the address of a picture. */
  icon: string;
  /** The card needs the right to read one of these areas; with `others`, also the records of other users. */
  reads?: Rule[];
  others?: true;
  /** Not for agencies of services, which have no properties. */
  ofProperties?: true;
  /** Half as high as other cards. */
  low?: true;
}

/** In the order that new users see. */
const KINDS = {
  billing: { icon: 'trending_up', reads: ['deal'] },
  schedule: { icon: 'event', reads: ['calendar'] },
  sales_pipeline: { icon: 'filter_alt', reads: ['deal'] },
  x_ray: { icon: 'insights' },
  ranking: { icon: 'emoji_events', reads: ['deal'] },
  radar: { icon: 'assets/icon/arrow-in-the-target-green.svg', reads: ['deal'], ofProperties: true },
  news: { icon: 'auto_awesome', reads: ['contact', 'property'] },
  done_deal: { icon: 'handshake', reads: ['deal'] },
  birthdays: { icon: 'assets/icon/cake_24px.svg', reads: ['contact'] },
  team: { icon: 'groups', reads: ['deal'], others: true },
  media_source: { icon: 'campaign', reads: ['contact'] },
  properties: { icon: 'home_work', reads: ['property'], ofProperties: true },
  listing_properties: { icon: 'add_home', reads: ['property'], ofProperties: true },
  site: { icon: 'language', reads: ['property'], ofProperties: true },
  trainova: { icon: 'school', low: true },
} satisfies Record<string, CardKind>;

/** The page adds this card while there is product news. It is never stored with the user's cards. */
export const PRODUCT_NEWS = 'kavori-news';

export type StoredCardName = keyof typeof KINDS;
export type CardName = StoredCardName | typeof PRODUCT_NEWS;
export const cardNames = Object.keys(KINDS) as StoredCardName[];

export const kindOf = (name: string): CardKind =>
  (KINDS as Record<string, CardKind>)[name] ?? { icon: 'info', low: true };

export function mayRead(rules: UserRules, rule: Rule, whose: 'own' | 'other' = 'own'): boolean {
  return rules.admin === true || !!rules[rule]?.[whose]?.startsWith('read');
}

/** The known cards of the catalogue, in the order of `KINDS`. */
export function sortDashboardItems(items: readonly DashboardItem[]): DashboardItem[] {
  return cardNames.flatMap((name) => items.find((item) => item.name === name) ?? []);
}

/** The known cards that fit the kind of agency and the user's rights. */
export function offeredItems(items: readonly DashboardItem[], accountType: string, rules: UserRules): DashboardItem[] {
  return items.filter(({ name }) => {
    if (!(name in KINDS)) return false;
    const { reads, others, ofProperties } = kindOf(name);
    if (ofProperties && !hasProperties(accountType)) return false;
    return reads?.some((rule) => mayRead(rules, rule, others ? 'other' : 'own')) ?? true;
  });
}

const haveItem = (items: readonly DashboardItem[], { name }: DashboardItem): boolean =>
  items.some((item) => item.name === name);

/**
 * The cards that the page shows. On desktops the product news stands above the last card of a column, and never alone.
 */
export function shownItems(userItems: readonly DashboardItem[], hasNews: boolean): DashboardItem[] {
  const shown = userItems.filter((item) => item.show !== false);
  if (!hasNews || !shown.length) return shown;
  return shown.toSpliced(shown.length > 3 ? -3 : shown.length, 0, { name: PRODUCT_NEWS });
}

/** Distributes the cards from left to right, so that each column keeps their order. */
export function inColumns<T>(cards: readonly T[], count: number): T[][] {
  return Array.from({ length: count }, (_, column) => cards.filter((_card, i) => i % count === column));
}

/**
 * The cards in the settings: first the user's own in their order, then the others, switched off. A list as long as the
 * catalogue is complete.
 */
export function showDashboardItems(
  userItems: readonly DashboardItem[],
  catalogue: readonly DashboardItem[],
): DashboardItem[] {
  const own = userItems.map((item) => ({ ...item, show: item.show ?? true }));
  if (own.length === catalogue.length) return own;
  return [...own, ...catalogue.filter((item) => !haveItem(own, item)).map((item) => ({ ...item, show: false }))];
}

/** The user has one list for all agencies, so cards that this agency doesn't offer keep their places. */
export function withArranged(userItems: readonly DashboardItem[], arranged: readonly DashboardItem[]): DashboardItem[] {
  const rest = [...arranged];
  const placed = userItems.map((item) =>
    haveItem(arranged, item) ? rest.shift() : { ...item, show: item.show ?? true },
  );
  return [...placed.flatMap((item) => item ?? []), ...rest];
}
