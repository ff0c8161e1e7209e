/*
 * Makes deals restorable, including those that were deleted. A restore compares three things: the
 * chosen state, the deal as it is now, and the last stored state, which stands in for a deleted
 * deal. It first works out the commission split, the people and the place on the boards, then
 * writes the deal, and only then lets reserves, responsible user and booked commissions follow.
 * The new revision comes after these steps, and whatever could not be brought back is returned as
 * remarks.
 */
import { pick } from '#core/utils/pick';
import { netCommission } from '#deals/commission-amounts';
import { contactRecords } from '#local/contacts/contact-records';
import { bookCommissions } from '#local/deals/commission-booking';
import { takeNumber } from '#local/deals/deal-codes';
import { stageIn } from '#local/deals/board/deal-places';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import { DealView } from '#local/deals/deal-view';
import { passOn } from '#local/deals/pass-on';
import { pipelineGroups, usualGroup } from '#local/deals/pipelines/pipeline-records';
import { reserveRecords, type StoredReserve } from '#local/deals/reserves/reserve-records';
import { letReservesFollow } from '#local/deals/reserves/reserve-changes';
import { letReservesReturn, putReservesBack } from '#local/deals/reserves/reserve-restoring';
import { fixedParts, paidParts } from '#local/financial/deal-commissions';
import { propertyRecords } from '#local/properties/property-records';
import { refuse } from '#local/refusal';
import { renamedInDeal } from '#local/deals/renamed';
import type { Services } from '#local/services';
import { successorOf } from '#local/users/hand-over';
import { tellHistory } from './history.ts';
import { keepRevision, lastState, registerRevisedRecords, revisionRecords } from './revisions.ts';

interface Parts {
  reserves: StoredReserve[];
}

export function registerDealRevisions(services: Services): void {
  const records = dealRecords(services);
  registerRevisedRecords<StoredDeal, Parts>(services, 'deal', {
    title: (deal) => deal.title,
    // Stored as the bare number, without the key of the board, which is why the search by code has
    // to split the two.
    code: (deal) => String(deal.number),
    // "VND-12" becomes the key "vnd" and the number "12"; the greedy pattern splits at the last
    // hyphen. Numbers can recur on different boards, so the group in each state must match too. A
    // deal that has since moved is still found through its older revisions, and its key may be
    // returned more than once.
    findByCode: (database, code) => {
      const [, key = '', record_code = ''] = /^(.+)-(\d+)$/.exec(code) ?? [];
      const groups = pipelineGroups(services).all(database, { key: key.toLowerCase() });
      return revisionRecords(services)
        .all(database, { kind: 'deal', record_code })
        .filter(({ state }) => groups.some(({ db_id }) => db_id === state['group']))
        .map(({ record }) => record);
    },
    // The list formats numeric columns as money, so the deal's number is passed as text and only
    // the value stays a number.
    columns: (deal) => ({
      code: String(deal.number),
      name: deal.title,
      status: deal.status,
      value: deal.value,
      lost_reason: deal.lost_reason,
    }),
    show: (call, deal) => new DealView(services, call).details(deal),
    renamed: renamedInDeal,
    parts: (database, id) => ({ reserves: reserveRecords(services).all(database, { deal: id }, ['start']) }),
    restore: (call, state, parts) => {
      const { database, user } = call;
      const before = records.get(database, state.db_id);
      // Must be read before a new revision is stored, or it would return the state being restored.
      const last = lastState<StoredDeal, Parts>(services, database, 'deal', state.db_id);
      const now = before ?? last?.state;
      const split = splitThen(services, database, now, state);
      // Gets the present deal, not the last state: for a deleted deal no payee counts as booked,
      // so each one must still exist.
      requirePeople(services, database, { ...state, ...split }, before);
      const participants = state.participants.filter((one) => isKnown(services, database, one.participant_id));
      // The favorite mark survives only on the same board. Links to deals that no longer exist are
      // left out, and the spread of the place overrides the earlier group, number and stage.
      const after = records.putBack(database, {
        ...state,
        ...split,
        ...placeOf(services, database, state),
        participants,
        ...(state.user && { user: successorOf(services, database, state.user) }),
        links: state.links.filter(({ deal_id }) => records.get(database, deal_id)),
        favorite: before?.group === state.group ? before.favorite : 0,
        updated_at: new Date().toISOString(),
      });
      // Only a deleted deal needs this. It takes the reserves from the last stored state rather
      // than from the chosen revision.
      const gone = before ? [] : putReservesBack(services, database, after, last?.parts?.reserves ?? []);
      if (now) letReservesFollow(services, database, after, now);
      if (now && now.user !== after.user) passOn(services, database, after, now.user, user.uid);
      // For a deleted deal the former status is undefined, so this runs as well, here with the
      // reserves of the chosen revision.
      if (before?.status !== after.status) letReservesReturn(services, call, after, parts?.reserves);
      // Deleting a deal removes its commissions from the books, as losing it does.
      const status = before?.status ?? 'lost';
      if (now) bookCommissions(services, database, { ...now, status }, after);
      // Read again so that the revision holds the deal as stored after the steps above, which may
      // have written to it.
      const saved = records.get(database, after.db_id)!;
      keepRevision(services, database, { kind: 'deal', id: saved.db_id, before, after: saved, by: user.uid });
      tellHistory(services, database, {
        of: [['deal', after.db_id]],
        type: 'system',
        details: { title: 'revision_restored' },
        by: user.uid,
      });
      const homes = gone.map(({ property_id }) => propertyRecords(services).get(database, property_id)?.code ?? '–');
      const remarks = [
        ...(homes.length ? [{ text: 'revision_without_proposals', names: homes }] : []),
        ...(participants.length < state.participants.length
          ? [{ text: 'revision_without_participants', names: [] }]
          : []),
      ];
      return { type: 'deal', details: { db_key: String(after.db_id), ...(remarks.length && { remarks }) } };
    },
  });
}

/** Whether the id belongs to an existing contact or user. */
const isKnown = (services: Services, database: string, id: string | number): boolean =>
  !!contactRecords(services).get(database, id) || !!services.documents.get('usersProfile', String(id));

/** Refuses deals whose contact was deleted, or the payee of a commission, unless it is booked for this payee. */
function requirePeople(services: Services, database: string, state: StoredDeal, now: StoredDeal | undefined): void {
  const booked = now?.commissions.filter((one) => one.has_transaction).map((one) => one.contact_id) ?? [];
  const payees = state.commissions.map((one) => one.contact_id).filter((id) => !booked.includes(id));
  // A deal may lack a contact, and a commission a payee; such empty ids are not looked up.
  const needed = [state.contact_id, ...payees].filter((id) => !!id) as (string | number)[];
  if (!needed.every((id) => isKnown(services, database, id))) refuse(400, 'contactIsDeleted');
}

/**
 * The earlier split of the commission. Parts that are paid by now stay as they are. Other booked ones keep their due
 * date, and their amount if it was changed in the cash book.
 */
function splitThen(
  services: Services,
  database: string,
  now: StoredDeal | undefined,
  then: StoredDeal,
): Pick<StoredDeal, 'commissions' | 'net_commission' | 'last_entry'> {
  const paid = now ? paidParts(services, database, now) : [];
  const fixed = now ? fixedParts(services, database, now) : [];
  // These are paid, but have been removed from the split since.
  const paidThen = paidParts(services, database, then);
  // If part 1 is paid now and the earlier split had 1 and 2, part 1 comes from today's deal and
  // only 2 from the earlier one. The check on paidThen compares object identity, so paidParts has
  // to return the very elements of the earlier split.
  const open = then.commissions
    .filter(({ db_id }) => !paid.some((part) => part.db_id === db_id))
    .map((part) => {
      // A booked part due on 1 June in the earlier state and on 10 June now keeps 10 June. Its
      // percentage and value return to the earlier ones unless the part is among the fixed ones.
      const booked = now?.commissions.find(({ db_id, has_transaction }) => db_id === part.db_id && has_transaction);
      return {
        ...part,
        has_transaction: !!booked || paidThen.includes(part),
        ...(booked && pick(booked, fixed.includes(part.db_id) ? ['percentage', 'value', 'due_date'] : ['due_date'])),
      };
    });
  const commissions = [...paid, ...open].sort((one, other) => one.db_id - other.db_id);
  return {
    commissions,
    net_commission: netCommission({ ...then, commissions }),
    // Don't reuse the keys of newer entries.
    last_entry: Math.max(now?.last_entry ?? 0, then.last_entry),
  };
}

/** The deal's place on the boards. Its stage or its whole board may have been deleted. */
function placeOf(
  services: Services,
  database: string,
  deal: StoredDeal,
): Pick<StoredDeal, 'group' | 'number' | 'stage'> {
  // If the board is gone, the usual one takes its place; without that either, the restore is
  // refused.
  const known = pipelineGroups(services).get(database, deal.group);
  const group = known?.db_id ?? usualGroup(services, database)?.db_id ?? refuse(400, 'Pipeline group not found');
  const taken = dealRecords(services).all(database, { group, number: deal.number });
  // Number 12 is kept if no other deal in the group has it. If another one does, or the board was
  // replaced, the deal takes a new number.
  const keeps = known && taken.every(({ db_id }) => db_id === deal.db_id);
  return {
    group,
    number: keeps ? deal.number : takeNumber(services, database, group),
    stage: stageIn(services, database, group, deal.stage).db_id,
  };
}
