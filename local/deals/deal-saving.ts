import { dealRefusals } from '#deals/server-refusals';
import { contactRecords } from '#local/contacts/contact-records';
import { requireLinkable, requireOnContact } from '#local/contacts/contact-rights';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { successorOf } from '#local/users/hand-over';
import { historyRecords, tellHistory } from '#local/timeline/history';
import { keepRevision, statesOf } from '#local/timeline/revisions';
import { bookCommissions } from './commission-booking.ts';
import { requireDeal } from './deal-access.ts';
import { contentOf, type SentDeal } from './deal-changes.ts';
import { takeNumber } from './deal-codes.ts';
import { commissionBooks } from './deal-hooks.ts';
import { dealRecords, newDeal, type StoredDeal } from './deal-records.ts';
import { openGroup, placeFavorite, placementOf, stageIn } from './board/deal-places.ts';
import { splitsCommissions } from './deal-rights.ts';
import { releaseLease } from './lease-release.ts';
import { passOn } from './pass-on.ts';
import { pipelineGroups, pipelineStages, type StoredGroup, usualGroup } from './pipelines/pipeline-records.ts';
import { letReservesFollow, removeReserve, updateReserves, winningReserve } from './reserves/reserve-changes.ts';
import { pricedAt, reserveRecords, type StoredReserve } from './reserves/reserve-records.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

const requireValue = (value: unknown, { pipeline_type }: Pick<StoredGroup, 'pipeline_type'>): void => {
  if (pipeline_type !== 'cards' && !(Number(value) > 0)) refuse(400, `Kavori Error: ${dealRefusals.valueMissing}`);
};

export function createDeal(services: Services, call: Caller, sent: SentDeal): StoredDeal {
  const { database, user, rules } = call;
  if (!rules.admin && !allows(rules.deal?.own, 'read_write')) refuse(403, 'notPermitted');
  const id = sent.pipeline_group_id ?? usualGroup(services, database)?.db_id ?? refuse(400, 'Pipeline group not found');
  const group = openGroup(services, call, id);
  requireValue(sent.value ?? 0, group);
  return services.db.transaction(() => {
    const stage = stageIn(services, database, group.db_id, sent.stage).db_id;
    const blank = { ...newDeal({ group: group.db_id, number: 0, stage }, user.uid), db_id: 0, code: '' };
    const content = contentOf(sent, blank, splitsCommissions(call));
    requireLinks(services, call, blank, { ...blank, ...content });
    assignContact(services, call, { ...blank, ...content }, sent);
    const number = takeNumber(services, database, group.db_id);
    const { db_id: _id, code: _code, ...deal } = { ...blank, ...content, number };
    const stored = dealRecords(services).insert(database, deal);
    tellOfDeal(services, database, stored, 'deal_created', user.uid);
    keepRevision(services, database, { kind: 'deal', id: stored.db_id, after: stored, by: user.uid });
    passOn(services, database, stored, '', user.uid);
    // Users can also enter a deal that is already won or lost.
    if (sent.status && sent.status !== 'in progress')
      return changeDeal(services, call, stored, { status: sent.status, date_close: sent.date_close ?? '' });
    bookCommissions(services, database, stored, stored, sent.generate_financial_transactions);
    return dealRecords(services).get(database, stored.db_id)!;
  });
}

/** Callers must check first that the user may edit the deal. */
export function changeDeal(services: Services, call: Caller, before: StoredDeal, sent: SentDeal): StoredDeal {
  const { database, user } = call;
  return services.db.transaction(() => {
    const now = new Date().toISOString();
    const placement = placementOf(services, call, before, sent, now);
    if (closesAgain(before, sent, placement.status)) refuse(409, 'dealHasEnded');
    const fixed = commissionBooks.get(services)?.fixed(database, before);
    const wins = before.status !== 'win' && placement.status === 'win';
    const isValued = sent.value !== undefined && Number(sent.value) !== before.value;
    const price = wins && !isValued ? wonPrice(services, database, before) : undefined;
    const content = contentOf(
      price === undefined ? sent : atPrice(sent, price),
      before,
      splitsCommissions(call),
      fixed,
    );
    const reopens = before.status !== 'in progress' && placement.status === 'in progress';
    // The deal's user may have left since, and given only the open deals away.
    if (reopens) content.user = successorOf(services, database, content.user ?? before.user);
    if (content.value !== undefined && content.value !== before.value)
      requireValue(content.value, pipelineGroups(services).get(database, placement.group)!);
    requireLinks(services, call, before, { ...before, ...content });
    assignContact(services, call, { ...before, ...content }, sent);
    const after = dealRecords(services).update(database, before.db_id, { ...content, ...placement, updated_at: now })!;
    placeFavorite(services, database, before, after, sent);
    letReservesFollow(services, database, after, before);
    if (after.status !== before.status) updateReserves(services, call, after);
    bookCommissions(services, database, before, after, sent.generate_financial_transactions);
    tellMove(services, database, before, after, user.uid);
    if (sent.send_for_lease_online) releaseLease(services, call, after);
    if (after.user !== before.user) passOn(services, database, after, before.user, user.uid);
    const saved = dealRecords(services).get(database, after.db_id)!;
    keepRevision(services, database, { kind: 'deal', id: saved.db_id, before, after: saved, by: user.uid });
    return saved;
  });
}

/**
 * The price of the proposal with which the deal is won, unless users have changed the deal's value since. The value of a
 * reopened deal may be the price of another property's proposal, with which it was won before.
 */
export function wonPrice(services: Services, database: string, { db_id, value }: StoredDeal): number | undefined {
  const won = winningReserve(services, database, db_id);
  if (!won?.proposal) return undefined;
  const states = statesOf<StoredDeal, { reserves: StoredReserve[] }>(services, database, 'deal', db_id);
  const former = states.findLastIndex(({ state }) => state.value !== value);
  const change = former < 0 ? undefined : states[former + 1];
  const cameWithWin = change?.parts?.reserves.some((one) => one.status === 'deal_win' && one.value === value);
  return cameWithWin || pricedAt(won) > (change?.at ?? '') ? won.value : undefined;
}

/** The sent record at another price. Its commission would be that of the value before. */
function atPrice(sent: SentDeal, value: number): SentDeal {
  const { commission: _, commission_percent: _percent, net_commission: _net, commissions: _parts, ...rest } = sent;
  return { ...rest, value };
}

/**
 * Whether the request closes a closed deal again. Forms always send the status with the whole record; such a record has
 * `updated_at`.
 */
const closesAgain = (before: StoredDeal, sent: SentDeal, status: StoredDeal['status']): boolean =>
  before.status !== 'in progress' &&
  status !== 'in progress' &&
  (status !== before.status || (!!sent.status && sent.updated_at === undefined));

/**
 * Deletes a deal with its proposals and unpaid commissions. Reserves remain without their deal, and a sold or rented
 * property keeps its status.
 */
export function deleteDeal(services: Services, database: string, deal: StoredDeal, by: string): void {
  services.db.transaction(() => {
    bookCommissions(services, database, deal, { ...deal, status: 'lost' });
    const last = dealRecords(services).get(database, deal.db_id)!;
    // Keep the revision first, because it includes the proposals.
    keepRevision(services, database, { kind: 'deal', id: deal.db_id, before: last, by });
    for (const reserve of reserveRecords(services).all(database, { deal: deal.db_id })) {
      if (reserve.status === 'deal_win') continue;
      if (reserve.proposal) removeReserve(services, database, reserve);
      else reserveRecords(services).update(database, reserve.db_id, { deal_id: null });
    }
    for (const entry of historyRecords(services).all(database, { type: 'deal', of: { has: `deal:${deal.db_id}` } }))
      historyRecords(services).remove(database, entry.db_id);
    dealRecords(services).remove(database, deal.db_id);
  });
}

/** Refuses new links to contacts and deals that the user may not see: the deal would show them. */
function requireLinks(services: Services, call: Caller, before: StoredDeal, after: StoredDeal): void {
  const people = ({ participants, commissions }: StoredDeal): (string | number)[] => [
    ...participants.map((one) => one.participant_id),
    ...commissions.map((one) => one.contact_id),
  ];
  // Check the contact and the people separately: the deal may hide its contact from the user, and adding the same
  // contact as a participant would show it.
  requireLinkable(services, call, [after.contact_id], [before.contact_id]);
  requireLinkable(services, call, people(after), people(before));
  for (const { deal_id } of after.links) {
    const linked = dealRecords(services).get(call.database, deal_id);
    if (linked && !before.links.some((link) => link.deal_id === deal_id)) requireDeal(services, call, linked, 'read');
  }
}

/** Makes the deal's new user the manager of its contact, if the request asks for it. */
function assignContact(
  services: Services,
  call: Caller,
  { contact_id }: Pick<StoredDeal, 'contact_id'>,
  { user }: SentDeal,
): void {
  const contact =
    user?.contact_manager && contact_id ? contactRecords(services).get(call.database, contact_id) : undefined;
  if (!contact || contact.manager === user!.contact_manager) return;
  requireOnContact(call, contact, 'read_write');
  contactRecords(services).update(call.database, contact.db_id, { manager: user!.contact_manager! });
}

/** Adds an entry to the histories of the deal and its contact. */
export function tellOfDeal(
  services: Services,
  database: string,
  deal: StoredDeal,
  title: string,
  by: string,
  { at = new Date().toISOString(), description = '', status = deal.status as string } = {},
): void {
  const contact = deal.contact_id ? contactRecords(services).get(database, deal.contact_id) : undefined;
  tellHistory(services, database, {
    of: [['deal', deal.db_id], ...(contact ? [[contact.type, contact.db_id] as [typeof contact.type, number]] : [])],
    type: 'deal',
    details: {
      title,
      deal_key: String(deal.db_id),
      deal_title: deal.title,
      deal_description: description,
      deal_pipeline_group_name: pipelineGroups(services).get(database, deal.group)?.name ?? '',
      deal_status: status,
      ...(deal.lost_reason && status === 'lost' && { deal_lost_reason: deal.lost_reason }),
    },
    by,
    at,
  });
}

function tellMove(services: Services, database: string, before: StoredDeal, after: StoredDeal, by: string): void {
  if (after.status !== before.status) {
    const title = { win: 'deal_win', lost: 'deal_lost', 'in progress': 'deal_reopened' }[after.status];
    tellOfDeal(services, database, after, title, by, {
      status: after.status === 'in progress' ? 'reopen' : after.status,
      description: after.lost_comment,
    });
  } else if (after.stage !== before.stage) {
    const name = (stage: number): string => pipelineStages(services).get(database, stage)?.name ?? '–';
    tellOfDeal(services, database, after, 'deal_stage_changed', by, {
      description: `${name(before.stage)} → ${name(after.stage)}`,
    });
  }
}
