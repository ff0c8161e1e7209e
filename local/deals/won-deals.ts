/*
 * Computes figures from deals for three routes: a ranking of users by won deals, the ten won deals
 * closed last, and the share of deals in progress in each stage. The ranking narrows won deals by
 * kind and period, adds former users to the staff, and leaves counting and sorting to `ranked`.
 * `onlyOwn` goes into the conditions of each route, so a caller limited to their own deals gets
 * figures of those alone.
 */
import { sumMoney } from '#core/money/money';
import { percentages } from '#core/money/percentages';
import type { UserProfile } from '#core/user/user-profile';
import type { Deal } from '#deals/deal';
import type { PipelineStageSummary, RankedUser } from '#deals/deal-board';
import type { Services } from '#local/services';
import { staffOf } from '#local/users/user-records';
import { agencyDay } from '#local/settings/agency-day';
import { onOpenBoards } from './deal-access.ts';
import { dealRecords, type StoredDeal } from './deal-records.ts';
import { onlyOwn } from './deal-rights.ts';
import { DealView } from './deal-view.ts';
import { businessGroups, openGroups, pipelineGroups, stagesOf, usualGroup } from './pipelines/pipeline-records.ts';

const LATEST = 10;
const MONTHS = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
];

/** The beginning of all closing dates in the period: "2026-03", "2026", or an empty text for all time. */
function periodText(year = '', month = ''): string {
  // A name gives its place in the list, so "march" becomes 3. Other texts give 0 here and are read
  // as numbers, so "3" and "03" work too. An empty or unknown month ends as 0 or NaN, and the
  // whole year counts. Without a year the month is ignored.
  const number = MONTHS.findIndex((name) => name.toLowerCase() === month.toLowerCase()) + 1 || Number(month);
  return year && number ? `${year}-${String(number).padStart(2, '0')}` : year;
}

/** Sorts users by the number of won deals, then by their value. */
function ranked(
  users: readonly Omit<RankedUser, 'total' | 'value'>[],
  won: readonly Pick<StoredDeal, 'user' | 'value'>[],
): RankedUser[] {
  // Starts from the users, so those without a won deal stay in the list with zero. Three deals
  // worth 100 in all rank above two worth 900, as value only decides between equal counts.
  const deals = Map.groupBy(won, (deal) => deal.user);
  return users
    .map((user) => {
      const own = deals.get(user.db_id) ?? [];
      return { ...user, total: own.length, value: sumMoney(own.map((deal) => deal.value)) };
    })
    .sort((a, b) => b.total - a.total || b.value - a.value || a.name.localeCompare(b.name));
}

/** Routes for figures: the ranking of users, the last won deals, and the deals in progress by stage. */
export function registerDealFigures(services: Services): void {
  const { api } = services;
  const records = dealRecords(services);

  api.get('/users/ranking', {}, (call) => {
    const { database, query } = call;
    const { deal_interest: interest, year, month } = query;
    const period = periodText(year, month);
    const estate = new Set(
      pipelineGroups(services)
        .all(database)
        .filter((group) => group.pipeline_type === 'default')
        .map((group) => group.db_id),
    );
    // Sales and rentals only count in groups for real estate. All other deals are "other".
    const kind = (deal: StoredDeal): string =>
      estate.has(deal.group) && deal.interest !== 'vacation_rental' ? deal.interest : 'other';
    // Undefined if the caller isn't limited to their own deals; the filter of the staff then lets
    // everyone pass.
    const { user: only } = onlyOwn(call);
    // The period is compared with the agency's day of closing, not with the stored instant. A
    // missing `deal_interest` equals no kind, so all users then show zero. Vacation rentals are
    // found under "other".
    const won = records
      .all(database, { status: 'win', group: businessGroups(services, database), ...onlyOwn(call) }, [], {
        either: onOpenBoards(services, call),
      })
      .filter((deal) => kind(deal) === interest && agencyDay(deal.date_close).startsWith(period));
    // Users who may only see their own deals get a ranking of themselves alone.
    const staff = staffOf(services, database).filter(({ uid }) => !only || uid === only);
    // Former users stay in the ranking of their time.
    const gone = [...new Set(won.map((deal) => deal.user))]
      .filter((uid) => !staff.some((user) => user.uid === uid))
      .flatMap((uid) => services.documents.get<UserProfile>('usersProfile', uid) ?? []);
    // Former users without a stored profile are already gone here, because the empty list in
    // `flatMap` drops them.
    const users = [...staff, ...gone].map(({ uid, fullname, profile_image_url = null }) => ({
      db_id: uid,
      name: fullname,
      image_url: profile_image_url,
    }));
    return ranked(users, won);
  });

  api.get('/deals/done', { area: 'deal' }, (call) => {
    const view = new DealView(services, call);
    const { rows } = records.page(call.database, {
      where: { status: 'win', group: businessGroups(services, call.database), ...onlyOwn(call) },
      either: onOpenBoards(services, call),
      order: ['closed'],
      descending: true,
      limit: LATEST,
    });
    return rows.map((deal) => view.card(deal) as Deal);
  });

  api.get('/deals/stages-summary', { area: 'deal' }, (call): PipelineStageSummary[] => {
    const { database, query, user } = call;
    const group = query['pipeline_group_id']
      ? Number(query['pipeline_group_id'])
      : (usualGroup(services, database)?.db_id ?? 0);
    // Asking for all users only works in a group that is open to the caller. In other cases the
    // counts cover the caller's own deals.
    const all_users = query['all_users'] === 'true' && openGroups(services, call).has(group);
    const whose = all_users ? onlyOwn(call) : { user: user.uid };
    const counts = stagesOf(services, database, group).map((stage) => ({
      stage: stage.name,
      count: records.count(database, { group, stage: stage.db_id, status: 'in progress', ...whose }),
    }));
    // Shares depend on the total, so all counts must be known first. Counts of 2, 1 and 1 give 50,
    // 25 and 25. The index ties each share to its stage.
    const shares = percentages(counts.map(({ count }) => count));
    return counts.map(({ stage, count }, i) => ({ stage, count, percentage: shares[i]! }));
  });
}
