/*
 * Builds the board of a pipeline group, with one column for each stage and up to 20 cards in each.
 * Deals come either from a search, which looks beyond the group, or from the filters, and are then
 * spread over the columns, sorted and cut into pages. A cursor leads back in through the same path
 * but returns only the column it names. Rights are checked for the group, for deals of other
 * groups and, through `onlyOwn`, for the deals of other users.
 */
import { sumMoney } from '#core/money/money';
import type { Deal } from '#deals/deal';
import { type DealsGroup, OTHER_DEALS, type StageDeals } from '#deals/deal-board';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { criteriaOf } from './board-criteria.ts';
import { dealByCode } from './deal-codes.ts';
import { dealRecords, type StoredDeal } from './deal-records.ts';
import { onlyOwn } from './deal-rights.ts';
import { DealView } from './deal-view.ts';
import { mayOpen, pipelineGroups, stagesOf, usualGroup } from './pipeline-records.ts';
import { reserveRecords } from './reserve-records.ts';

const PAGE = 20;

/** Where a deal stands in its stage: favourites in their order, then what has moved last. */
type Place = [rank: number, moved: number, id: number];
/**
 * The smallest place comes first. Deals without a rank get Infinity and so follow the favourites,
 * the negated time puts the latest move on top, and the id settles ties, so no two deals share a
 * place.
 */
const placeOf = ({ favorite, moved, db_id }: StoredDeal): Place => [favorite || Infinity, -Date.parse(moved.at), db_id];

function compare(one: Place, other: Place): number {
  const at = one.findIndex((part, i) => part !== other[i]);
  return at < 0 ? 0 : one[at]! < other[at]! ? -1 : 1;
}

/** A stage's cursor names the stage and the last place that was read, so whatever moves meanwhile, no deal is left out. */
const writeCursor = (stage: string, place: Place): string => [stage, ...place].join('~');

function readCursor(cursor = ''): { stage: string; after: Place } | undefined {
  const [stage = '', ...place] = cursor.split('~');
  const after = place.map(Number);
  // A cursor without exactly three numbers is ignored, and the whole board is returned. "Infinity"
  // is read back as a number, so deals without a rank work too.
  return after.length === 3 && !after.some(Number.isNaN) ? { stage, after: after as Place } : undefined;
}

/** The deals of a pipeline group by stage, or one stage's next page. */
export function readBoard(services: Services, call: Call): DealsGroup {
  const { database, query } = call;
  const asked = query['pipeline_group_id'];
  const group = (asked ? pipelineGroups(services).get(database, asked) : usualGroup(services, database)) ?? refuse(404, 'Not found');
  if (!mayOpen(services, call, group)) refuse(403, 'User has no permission');
  const view = new DealView(services, call);
  const next = readCursor(query['cursor']);
  const stages = stagesOf(services, database, group.db_id).map((stage) => String(stage.db_id));

  const found = isSearch(query) ? search(services, call) : undefined;
  // Each stage gets its column beforehand, so that empty ones are shown as well.
  const columns = new Map<string, StoredDeal[]>(stages.map((stage) => [stage, []]));
  for (const deal of found ?? filtered(services, call, view, group.db_id, next?.stage)) {
    // Only a search can find deals of other groups. They share one column, and those in groups
    // that the user may not open are left out.
    const column = deal.group === group.db_id ? String(deal.stage) : OTHER_DEALS;
    if (column === OTHER_DEALS && !mayOpen(services, call, view.group(deal.group)!)) continue;
    if (!columns.has(column)) columns.set(column, []);
    columns.get(column)!.push(deal);
  }
  // With a cursor the other columns may be empty only because they weren't read, so they must not
  // be returned.
  const shown = [...columns].filter(([column]) => !next || column === next.stage);
  return Object.fromEntries(shown.map(([column, deals]) => [column, page(column, deals, view, next?.after)]));
}

function page(column: string, deals: StoredDeal[], view: DealView, after?: Place): StageDeals {
  const placed = deals.map((deal) => ({ deal, place: placeOf(deal) })).sort((a, b) => compare(a.place, b.place));
  // Compares places instead of counting rows, so the deal that the cursor names may have moved
  // away since.
  const rest = after ? placed.filter(({ place }) => compare(place, after) > 0) : placed;
  const rows = rest.slice(0, PAGE);
  // Count and total cover the whole column, not just the page. Of 45 deals the pages hold 20, 20
  // and 5; the cursor is set only while more than a page is left.
  return {
    deals: rows.map(({ deal }) => view.card(deal) as Deal),
    cursor: rest.length > PAGE ? writeCursor(column, rows.at(-1)!.place) : '',
    count: deals.length,
    total: sumMoney(deals.map((deal) => deal.value)),
  };
}

function filtered(services: Services, call: Call, view: DealView, group: number, stage?: string): StoredDeal[] {
  const { where, fits } = criteriaOf(services, call, view);
  const { user } = onlyOwn(call);
  // Without this, the user's own id would replace the one that was asked for, and the answer would
  // show the wrong person's deals.
  if (user && where['user'] !== undefined && where['user'] !== user) return [];
  return dealRecords(services)
    .all(call.database, { ...where, ...(user && { user }), group, ...(stage && { stage: Number(stage) }) })
    .filter(fits);
}

const SEARCHES = ['search_text', 'contact_id', 'reserve_code'];
/**
 * The text "null" counts as not given.
 */
const isSearch = (query: Record<string, string>): boolean => SEARCHES.some((name) => query[name] && query[name] !== 'null');

/** What a search finds, whatever its status and group. */
function search(services: Services, call: Call): StoredDeal[] {
  const { database, query } = call;
  const { search_text: text, contact_id: contact, reserve_code: code } = query;
  const own = onlyOwn(call);
  // If several are given, the contact goes before the reserve code, and that before the text.
  if (contact) return dealRecords(services).all(database, { ...own, contact: Number(contact) });
  if (code) {
    const reserve = reserveRecords(services).byCode(database, code);
    return reserve?.deal_id ? dealRecords(services).all(database, { ...own, db_id: reserve.deal_id }) : [];
  }
  const coded = dealByCode(services, database, text!);
  // A text that is a deal's code finds just this deal. The lookup by code takes no user, so the
  // limit to own deals is applied here.
  return coded ? [coded].filter((deal) => !own.user || deal.user === own.user) : dealRecords(services).all(database, own, [], { search: text! });
}
