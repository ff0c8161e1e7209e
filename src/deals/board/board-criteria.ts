import { recordChoice } from '#core/choices/local-choices';
import type { DealBoardFilter } from '../deal-board';
import type { DealSearchType } from '../deal-enums';
import type { DealFilter } from '../deal-filter';
import { type DealProfileFilter, profileCriteria } from '../deal-profile-filter';
import type { PipelineGroup } from '../pipelines/pipeline';

/** What the filter panel sends to the board. */
export type BoardRequest =
  | { type: typeof DealSearchType.Filter; values: DealBoardFilter }
  | { type: typeof DealSearchType.Profile; values: DealProfileFilter };

/** The last filter, stored on the device. At first it shows the user's own deals. */
export const dealFilterParams = recordChoice<{ type: DealSearchType; values: DealBoardFilter }>(
  'dealFilterParams',
  'agency',
);

/** Shows all deals in progress. */
export const NO_FILTER: DealBoardFilter = { deal_type: 'all', deal_status: 'all', filter_id: '', user_id: 'all' };

export const dealTypeList = ['all', 'buy', 'rent', 'vacation_rental'] as const;
export const dealStatuses = ['all', 'win', 'lost', 'stagnant', 'out_of_date'] as const;

/**
 * Takes a filter over to another group. Saved filters belong to one group, and only real-estate groups have types of
 * deals and properties.
 */
export function inOtherGroup(filter: DealBoardFilter, group: PipelineGroup | undefined): DealBoardFilter {
  if (group?.pipeline_type === 'default') return { ...filter, filter_id: '' };
  const { deal_status = 'all', user_id = 'all' } = filter;
  return { ...NO_FILTER, deal_status, user_id };
}

/** The last chosen group, else the agency's default, else the first. */
export function pickGroup(groups: readonly PipelineGroup[], chosen?: PipelineGroup): PipelineGroup | undefined {
  return groups.find(({ db_id }) => db_id === chosen?.db_id) ?? groups.find((group) => group.default) ?? groups[0];
}

/** Boards of cards and their saved filters have their own words for won and lost. */
export function statusKey(status: string, cards: boolean): string {
  return cards && (status === 'win' || status === 'lost') ? `card_${status}` : status;
}

/** Translation keys for types, statuses and users. */
export const typeName = (type: string): string => `filter_${type}`;
export const statusName = (status: string): string =>
  status === 'all' ? 'in progress' : status === 'out_of_date' ? 'deal_out_of_date' : status;
export const mineName = (cards: boolean): string => (cards ? 'my_cards' : 'my_deals');

/** Applies the type, user and status of a saved filter. The server applies its other conditions by `filter_id`. */
export function withSavedFilter(criteria: DealBoardFilter, saved: DealFilter, uid: string): DealBoardFilter {
  const applied: DealBoardFilter = { ...criteria, filter_id: String(saved.db_id) };
  for (const { field, condition, value } of saved.filters) {
    const users: Record<string, string> = {
      my_deals: uid,
      my_cards: uid,
      all_users: 'all',
      define_user: String(value),
    };
    if (field === 'users') applied.user_id = users[condition] ?? condition;
    if (field === 'type_of_deal') applied.deal_type = value as (typeof dealTypeList)[number];
    if (field === 'others') applied.deal_status = String(value).replace('card_', '') as (typeof dealStatuses)[number];
  }
  return applied;
}

/** The query of a search by profile. Only stays have dates, which are sent with a time. */
export function profileQuery(profile: DealProfileFilter): object {
  const { initial_date, final_date } = profile.interest === 'vacation_rental' ? profile.vacation_rental_dates : {};
  const [from, to] = [initial_date, final_date].map((day) => (day ? `${day}T00:00:00.000Z` : null));
  return profileCriteria({ ...profile, vacation_rental_dates: { initial_date: from ?? null, final_date: to ?? null } });
}

/** One active condition of the filter. */
export interface BoardNarrowing {
  /** A translation key, or a name given by a user. */
  name: string;
  /** The filter without this condition. */
  without: DealBoardFilter;
}

export function narrowings(
  filter: DealBoardFilter,
  known: {
    uid: string;
    cards: boolean;
    saved: readonly DealFilter[];
    propertyNames: Readonly<Record<string, string>>;
    userName: (uid: string) => string;
  },
): BoardNarrowing[] {
  const { deal_type = 'all', deal_status = 'all', user_id, property_in = 'all', property_id } = filter;
  const { property_id: _id, property_in: _in, ...anyProperty } = filter;
  const saved = known.saved.find(({ db_id }) => String(db_id) === filter.filter_id);
  const found: BoardNarrowing[] = [];
  const add = (name: string, changes: DealBoardFilter): number =>
    found.push({ name, without: { ...filter, ...changes } });
  if (saved) add(saved.name, NO_FILTER);
  else {
    if (user_id && user_id !== 'all') {
      const other = user_id === 'without_user' ? user_id : known.userName(user_id) || 'user';
      add(user_id === known.uid ? mineName(known.cards) : other, { user_id: 'all' });
    }
    if (deal_type !== 'all') add(typeName(deal_type), { deal_type: 'all' });
    if (deal_status !== 'all') add(statusName(statusKey(deal_status, known.cards)), { deal_status: 'all' });
  }
  if (property_id || property_in !== 'all') {
    const name = property_id ? (known.propertyNames[property_id] ?? 'property') : `deals_property_${property_in}`;
    found.push({ name, without: anyProperty });
  }
  if (filter.only_new_properties) add('deals_with_new_properties', { only_new_properties: false });
  return found;
}
