import { netCommission } from '#deals/commission-amounts';
import { contactRecords } from '#local/contacts/contact-records';
import { bookCommissions } from '#local/deals/commission-booking';
import { takeNumber } from '#local/deals/deal-codes';
import { stageIn } from '#local/deals/board/deal-places';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import { DealView } from '#local/deals/deal-view';
import { pipelineGroups, usualGroup } from '#local/deals/pipelines/pipeline-records';
import { letReservesFollow } from '#local/deals/reserves/reserve-changes';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { tellHistory } from './history.ts';
import { keepRevision, lastState, revises } from './revisions.ts';

export function revisesDeals(services: Services): void {
  const records = dealRecords(services);
  revises<StoredDeal>(services, 'deal', {
    title: (deal) => deal.title,
    code: (deal) => String(deal.number),
    columns: (deal) => ({
      code: String(deal.number),
      name: deal.title,
      status: deal.status,
      value: deal.value,
      lost_reason: deal.lost_reason,
    }),
    show: (call, deal) => new DealView(services, call).details(deal),
    restore: (call, state) => {
      const { database, user } = call;
      if (state.contact_id && !contactRecords(services).get(database, state.contact_id))
        refuse(400, 'it is necessary to restore contact first.');
      const before = records.get(database, state.db_id);
      const last = before ?? lastState<StoredDeal>(services, database, 'deal', state.db_id);
      const after = records.putBack(database, {
        ...state,
        ...booked(last, state),
        ...placeOf(services, database, state),
        favorite: before?.group === state.group ? before.favorite : 0,
        updated_at: new Date().toISOString(),
      });
      if (before && before.status !== after.status) letReservesFollow(services, call, after);
      // A deleted deal has left the books like a lost one.
      const status = before?.status ?? 'lost';
      if (last && status !== after.status) bookCommissions(services, database, { ...last, status }, after);
      const saved = records.get(database, after.db_id)!;
      keepRevision(services, database, { kind: 'deal', id: saved.db_id, before, after: saved, by: user.uid });
      tellHistory(services, database, {
        of: [['deal', after.db_id]],
        type: 'system',
        details: { title: 'revision_restored' },
        by: user.uid,
      });
      return { type: 'deal', details: { db_key: String(after.db_id) } };
    },
  });
}

/** Commissions that have reached the books stay there as they are, or the next win would book them once more. */
function booked(
  now: StoredDeal | undefined,
  then: StoredDeal,
): Pick<StoredDeal, 'commissions' | 'net_commission' | 'last_entry'> {
  const inBooks = now?.commissions.filter((commission) => commission.has_transaction) ?? [];
  const open = then.commissions
    .filter(({ db_id }) => !inBooks.some((commission) => commission.db_id === db_id))
    .map((commission) => ({ ...commission, has_transaction: false }));
  const commissions = [...inBooks, ...open].sort((one, other) => one.db_id - other.db_id);
  return {
    commissions,
    net_commission: netCommission({ ...then, commissions }),
    // A key that was given since isn't given again.
    last_entry: Math.max(now?.last_entry ?? 0, then.last_entry),
  };
}

/** The board may have lost the stage since, or the agency the whole board. */
function placeOf(
  services: Services,
  database: string,
  deal: StoredDeal,
): Pick<StoredDeal, 'group' | 'number' | 'stage'> {
  const known = pipelineGroups(services).get(database, deal.group);
  const group = known?.db_id ?? usualGroup(services, database)?.db_id ?? refuse(400, 'Pipeline group not found');
  return {
    group,
    number: known ? deal.number : takeNumber(services, database, group),
    stage: stageIn(services, database, group, deal.stage).db_id,
  };
}
