import type { Deal } from '../deal';

type Card = Pick<Deal, 'db_key' | 'favorite'>;

/**
 * The card that a deal comes to stand before, when it is put down before the named one or, without a
 * name, at the end. Favorites stay at the top of their stage, wherever somebody lets go.
 */
export function followerOf<T extends Card>(cards: readonly T[], deal: Card, before?: string): T | undefined {
  const others = cards.filter((card) => card.db_key !== deal.db_key);
  const favorites = others.filter((card) => card.favorite).length;
  const named = others.findIndex((card) => card.db_key === before);
  const wanted = named < 0 ? others.length : named;
  return others[deal.favorite ? Math.min(wanted, favorites) : Math.max(wanted, favorites)];
}

/** A new deal, and one whose star has changed, stands where the favorites end. */
export function firstPlain<T extends Card>(cards: readonly T[], deal: Card): T | undefined {
  return cards.find((card) => !card.favorite && card.db_key !== deal.db_key);
}

/** What the server is told of a move. It keeps the order of favorites alone. */
export function moveUpdate(deal: Deal, stage: number, follower: Deal | undefined): Partial<Deal> | undefined {
  if (Number(deal.stage) === stage && !deal.favorite) return undefined;
  return {
    db_id: deal.db_key,
    stage,
    ...(deal.favorite && follower?.favorite && { deal_before_id: follower.db_id ?? follower.db_key }),
  };
}
