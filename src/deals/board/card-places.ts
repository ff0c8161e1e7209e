import type { Deal } from '../deal';

type Card = Pick<Deal, 'db_key' | 'favorite'>;

/**
 * Returns the card that will follow the deal if it is dropped before the card `before`, or at the end. Favorites always
 * stay above the other cards.
 */
export function followerOf<T extends Card>(cards: readonly T[], deal: Card, before?: string): T | undefined {
  const others = cards.filter((card) => card.db_key !== deal.db_key);
  const favorites = others.filter((card) => card.favorite).length;
  const named = others.findIndex((card) => card.db_key === before);
  const wanted = named < 0 ? others.length : named;
  return others[deal.favorite ? Math.min(wanted, favorites) : Math.max(wanted, favorites)];
}

/**
 * The first card that is no favorite. New deals, and deals that become or cease to be favorites, are placed before it.
 */
export function firstPlain<T extends Card>(cards: readonly T[], deal: Card): T | undefined {
  return cards.find((card) => !card.favorite && card.db_key !== deal.db_key);
}

/**
 * The update to send for a move; undefined if there is nothing to save. The server only stores the order of favorites.
 */
export function moveUpdate(deal: Deal, stage: number, follower: Deal | undefined): Partial<Deal> | undefined {
  if (Number(deal.stage) === stage && !deal.favorite) return undefined;
  return {
    db_id: deal.db_key,
    stage,
    ...(deal.favorite && follower?.favorite && { deal_before_id: follower.db_id ?? follower.db_key }),
  };
}
