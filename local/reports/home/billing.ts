/*
 * Works out twelve months of sales, rentals, commissions and new deals for the billing card. The
 * deals are read once and grouped twice, by month of creation and by month of winning, and each
 * month then looks itself up in both maps.
 */
import { addMonths, firstOfMonth } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { agencyDay } from '#local/settings/agency-day';
import { onOpenBoards } from '#local/deals/deal-access';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import { onlyOwn } from '#local/deals/deal-rights';
import { businessGroups, stagesOf } from '#local/deals/pipelines/pipeline-records';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { UserBilling } from '#reports/dashboard-answers';
import type { Reader } from '../sources/report-source.ts';

const MONTHS = 12;

const worth = (deals: readonly StoredDeal[]): number => sumMoney(deals.map((deal) => deal.value));
/**
 * An empty date stays empty, and no month looks up that key.
 */
const monthOf = (at: string): string => at && firstOfMonth(agencyDay(at));

/** The last twelve months, counted from the same deals as the user's reports. */
export function billingsOf(services: Services, reader: Reader, query: Record<string, string>): UserBilling[] {
  const { database, user, rules } = reader;
  const group = query['pipeline_group_id'];
  const where = {
    ...(query['all_users'] === 'true' ? onlyOwn(reader) : { user: user.uid }),
    group: group ? Number(group) : businessGroups(services, database),
  };
  const deals = dealRecords(services).all(database, where, [], { either: onOpenBoards(services, reader) });
  const made = Map.groupBy(deals, (deal) => monthOf(deal.created_at));
  // Deals that aren't won all land under '', so they drop out of the figures.
  const won = Map.groupBy(deals, (deal) => (deal.status === 'win' ? monthOf(deal.date_close) : ''));
  const groups = [...new Set(deals.map((deal) => deal.group))];
  // Relies on stagesOf returning the stages in their order, since the last one counts as close to
  // winning.
  const lastStages = new Set(groups.map((id) => stagesOf(services, database, id).at(-1)?.db_id));
  const closing = deals.filter((deal) => deal.status === 'in progress' && lastStages.has(deal.stage));
  // Without a rule on commissions they are shown; a reader who may not see them gets 0.
  const seesCommissions = rules.admin === true || allows(rules.deal?.commission ?? 'read', 'read');
  const running = firstOfMonth(agencyDay());

  return Array.from({ length: MONTHS }, (_, i) => {
    // Oldest first: with March 2027 running, i = 0 gives April 2026 and i = 11 gives March 2027.
    const month = addMonths(running, i + 1 - MONTHS);
    const done = won.get(month) ?? [];
    return {
      month,
      total_sale: worth(done.filter((deal) => deal.interest === 'buy')),
      total_rent: worth(done.filter((deal) => deal.interest !== 'buy')),
      month_prevision: month === running ? worth([...done, ...closing]) : 0,
      total_commission: seesCommissions ? sumMoney(done.map((deal) => deal.commission)) : 0,
      new_deals: made.get(month)?.length ?? 0,
    };
  });
}
