/*
 * Builds the columns of a deal board, each with one page of cards, a cursor, a count and a total.
 * A request without a search or in-memory tests is paged by the database, stage by stage.
 * Otherwise the deals are loaded, spread over columns, then sorted and cut here. Both ways must
 * use the same order and cursor format, because a cursor may be read back by either. Access to the
 * group is checked before deals are read, and users limited to their own deals are held to that in
 * both the filter and the search.
 */
import { sumMoney } from '#core/money/money';
import type { Deal } from '#deals/deal';
import { type DealsGroup, OTHER_DEALS, type StageDeals } from '#deals/deal-board';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { readCursor, writeCursor } from '#local/store/collection';
import type { Conditions } from '#local/store/conditions';
import { criteriaOf } from './board-criteria.ts';
import { seesDeal } from '../deal-access.ts';
import { dealByCode } from '../deal-codes.ts';
import { dealRecords, rankOf, type StoredDeal } from '../deal-records.ts';
import { onlyOwn } from '../deal-rights.ts';
import { DealView } from '../deal-view.ts';
import { mayOpen, pipelineGroups, stagesOf, usualGroup } from '../pipelines/pipeline-records.ts';
import { reserveRecords } from '../reserves/reserve-records.ts';

const PAGE = 20;

/** The order within a stage: favorites first, then the deals that moved last. */
const ORDER = ['rank', 'moved'];
/**
 * Has the parts of `ORDER` plus the id, which separates deals with equal rank and time. The time
 * is negated so that ascending order puts the latest move first.
 */
type Place = [rank: number, moved: number, id: number];
const placeOf = (deal: StoredDeal): Place => [rankOf(deal), -Date.parse(deal.moved.at), deal.db_id];

/**
 * The first part that differs decides: [1, -200, 5] comes before [1, -100, 3], because -200 is
 * less than -100 and the ids are no longer looked at.
 */
function compare(one: Place, other: Place): number {
  const at = one.findIndex((part, i) => part !== other[i]);
  return at < 0 ? 0 : one[at]! < other[at]! ? -1 : 1;
}

/** The cursor has the stage and the position of its last deal. No deal is left out if others move between two pages. */
const cursorIn = (stage: string, after: string): string => after && `${stage}~${after}`;

/**
 * A cursor whose position `readCursor` doesn't accept gives undefined, and the board then starts
 * from the first page of its stages.
 */
function readPlace(cursor = ''): { stage: string; after: string } | undefined {
  const [stage = '', after = ''] = cursor.split('~');
  return readCursor(after, 3) && { stage, after };
}

/** Returns the deals of a pipeline group by stage, or the next page of one stage. */
export function readBoard(services: Services, call: Call): DealsGroup {
  const { database, query } = call;
  const asked = query['pipeline_group_id'];
  const group =
    (asked ? pipelineGroups(services).get(database, asked) : usualGroup(services, database)) ??
    refuse(404, 'Not found');
  if (!mayOpen(services, call, group)) refuse(403, 'notPermitted');
  const view = new DealView(services, call);
  const next = readPlace(query['cursor']);
  // Kept as texts, since they serve as keys of the result and are compared with the stage in the
  // cursor.
  const stages = stagesOf(services, database, group.db_id).map((stage) => String(stage.db_id));

  const found = isSearch(query) ? search(services, call) : undefined;
  // These conditions apply only without a search. Search results skip `where` and `fits`, so they
  // can include closed deals and those of other groups.
  const { where, fits } = criteriaOf(services, call, view);
  const within = { ...seenOf(call, where), group: group.db_id, ...(next && { stage: Number(next.stage) }) };
  if (!found && !fits) {
    // With a cursor, only its stage is returned, so the client can add the page to that column.
    // Stages without deals still get an entry.
    const shown = stages.filter((stage) => !next || stage === next.stage);
    return Object.fromEntries(
      shown.map((stage) => [
        stage,
        pageOfStage(services, database, { ...within, stage: Number(stage) }, view, next?.after),
      ]),
    );
  }
  // Filled with the group's stages in advance, so that empty columns appear too and keep their
  // order.
  const columns = new Map<string, StoredDeal[]>(stages.map((stage) => [stage, []]));
  // `fits` is defined here whenever `found` is not, because the case without both has already
  // returned.
  for (const deal of found ?? dealRecords(services).all(database, within).filter(fits!)) {
    const column = deal.group === group.db_id ? String(deal.stage) : OTHER_DEALS;
    // `mayOpen` has only covered the requested group. Deals that a search finds in other groups
    // need a check of their own.
    if (column === OTHER_DEALS && !seesDeal(services, call, deal)) continue;
    if (!columns.has(column)) columns.set(column, []);
    columns.get(column)!.push(deal);
  }
  const shown = [...columns].filter(([column]) => !next || column === next.stage);
  return Object.fromEntries(shown.map(([column, deals]) => [column, page(column, deals, view, next?.after)]));
}

/** Without conditions for `fits`, the database pages and sums the deals itself. */
function pageOfStage(services: Services, database: string, where: Conditions, view: DealView, cursor = ''): StageDeals {
  const records = dealRecords(services);
  const { rows, cursor: next, count } = records.page(database, { where, order: ORDER, limit: PAGE, cursor });
  const deals = rows.map((deal) => view.card(deal) as Deal);
  // Count and total come from the conditions without the cursor, so they describe the whole stage
  // and not just this page.
  return {
    deals,
    cursor: cursorIn(String(where['stage']), next),
    count,
    total: records.sum(database, 'value', { where }),
  };
}

/**
 * Does in memory what `pageOfStage` leaves to the database. `deals` must be the complete column,
 * because count and total are taken from it before the cut.
 */
function page(column: string, deals: StoredDeal[], view: DealView, cursor?: string): StageDeals {
  const placed = deals.map((deal) => ({ deal, place: placeOf(deal) })).sort((a, b) => compare(a.place, b.place));
  const after = readCursor(cursor, 3) as Place | undefined;
  // Strictly greater, so the last deal of the previous page isn't shown twice. The comparison also
  // works if that deal has since left the column.
  const rest = after ? placed.filter(({ place }) => compare(place, after) > 0) : placed;
  const rows = rest.slice(0, PAGE);
  return {
    deals: rows.map(({ deal }) => view.card(deal) as Deal),
    cursor: rest.length > PAGE ? cursorIn(column, writeCursor(rows.at(-1)!.place)) : '',
    count: deals.length,
    total: sumMoney(deals.map((deal) => deal.value)),
  };
}

/** Users who may only see their own deals get an empty list if they filter by another user. */
function seenOf(call: Call, where: Conditions): Conditions {
  const { user } = onlyOwn(call);
  // An empty `user`, which asks for deals without a user, counts as another user here and gives an
  // empty list as well.
  if (user && where['user'] !== undefined && where['user'] !== user) return { db_id: [] };
  return { ...where, ...(user && { user }) };
}

const SEARCHES = ['search_text', 'contact_id', 'reserve_code'];
/**
 * Reads the raw query, from which `criteriaOf` hasn't removed "null", so it has to check for that
 * itself.
 */
const isSearch = (query: Record<string, string>): boolean =>
  SEARCHES.some((name) => query[name] && query[name] !== 'null');

/** The conditions for a contact's deals: as their client, and as a participant if the query asks for it. */
export const rolesOf = (contact: string, query: Record<string, string>): Conditions[] => [
  { contact: Number(contact) },
  ...(query['with_participant'] === 'true' ? [{ participants: { has: contact } }] : []),
];

/** Searches deals of any status and group. */
function search(services: Services, call: Call): StoredDeal[] {
  const { database, query } = call;
  const { search_text: text, contact_id: contact, reserve_code: code } = query;
  // These conditions go into each lookup below, so a search can't widen what a limited user sees.
  const own = onlyOwn(call);
  if (contact) return dealRecords(services).all(database, own, [], { either: rolesOf(contact, query) });
  if (code) {
    const reserve = reserveRecords(services).byCode(database, code);
    return reserve?.deal_id ? dealRecords(services).all(database, { ...own, db_id: reserve.deal_id }) : [];
  }
  // A text is tried as a deal code first. If it is one, that deal is the only candidate, and a
  // limited user who doesn't own it gets an empty list instead of a text search.
  const coded = dealByCode(services, database, text!);
  return coded
    ? [coded].filter((deal) => !own.user || deal.user === own.user)
    : dealRecords(services).all(database, own, [], { search: text! });
}
