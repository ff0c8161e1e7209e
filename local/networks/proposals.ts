/*
 * Handles the proposals that an agency makes on a property or deal shared by a partner in a
 * network. One POST route serves both sides: without a db_key it stores a proposal through propose
 * and keepProposal, with one it passes the owning agency's answer on to settleProposal. An answer
 * settles all proposals of the proposing agency on that item, adds to the item's history, calls
 * proposalAnswered and notifies the proposers. Proposals of all agencies lie together under
 * EVERYBODY, so code that reads them has to narrow by owner or member_database itself.
 */
import { escapeHtml } from '#core/markup/escape-html';
import type { UserProfile } from '#core/user/user-profile';
import type { AccessLevel } from '#core/user/user-rules';
import { findDeal } from '#local/deals/deal-codes';
import { dealRecords } from '#local/deals/deal-records';
import { levelOnBoard } from '#local/deals/deal-access';
import { DealView } from '#local/deals/deal-view';
import { propertyRecords } from '#local/properties/property-records';
import { knownProperty, levelOnProperty } from '#local/properties/property-rights';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { Hook } from '#local/store/hook';
import { tellHistory } from '#local/timeline/history';
import { whoIsThere } from '#local/users/user-records';
import type { NetworkProposal, ProposalLists, ProposalStatus } from '#networks/network-proposal';
import { tell as tellMember } from './memberships.ts';
import { agenciesOf, EVERYBODY, isAgencyIn, networkOf, type StoredNetwork } from './network-records.ts';
import { partnerOf } from './partners.ts';
import { type ProposedKind, proposalRecords, proposalsBy, type StoredProposal } from './proposal-records.ts';
import { isSharedDeal } from './shared-deals.ts';
import { isOffered } from './shared-properties.ts';

interface Sent {
  proposal?: { network_group_database?: string; message?: string; db_key?: string; status?: ProposalStatus };
}

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

/** Called when a proposal is answered, so that the chat can update its message. Set by the chat area. */
export const proposalAnswered = new Hook<(proposal: StoredProposal) => void>();

export function registerProposals(services: Services): void {
  const { api } = services;
  const records = proposalRecords(services);

  /** The user's level on an item of their own agency; undefined if it was deleted. */
  const levelOn = (call: Caller, kind: ProposedKind, item: number): AccessLevel | undefined => {
    if (kind === 'property') {
      const property = propertyRecords(services).get(call.database, item);
      return property && levelOnProperty(call, property);
    }
    const deal = dealRecords(services).get(call.database, item);
    return deal && levelOnBoard(services, call, deal);
  };

  const list = (call: Call, kind: ProposedKind, item?: number): ProposalLists => {
    const found = records.all(EVERYBODY, { owner: call.database, kind, ...(item !== undefined && { item }) }, ['age']);
    // The filter has to come first: levelOn gives undefined for a deleted item, while shown reads
    // the item without checking that it exists.
    const seen = found
      .filter((proposal) => allows(levelOn(call, kind, proposal.item), 'read'))
      .map((proposal) => shown(services, call, proposal));
    return {
      pending: seen.filter(({ status }) => status === 'pending'),
      active: seen.filter(({ status }) => status === 'accepted'),
      proposals: seen,
    };
  };

  const answer = (call: Call<Sent>, kind: ProposedKind, item: string): object => {
    const { db_key = '', status } = call.body.proposal!;
    const proposal = records.get(EVERYBODY, db_key);
    // An unknown key also ends here, as the owner is then undefined. The item in the path must
    // name the proposal's own item, so a key can't be used under another one.
    if (proposal?.owner !== call.database || proposal.kind !== kind || !isNamed(services, proposal, item))
      refuse(404, 'Proposal not found');
    if (!allows(levelOn(call, kind, proposal.item), 'read_write')) refuse(403, 'notPermitted');
    if (status !== 'accepted' && status !== 'refused') refuse(400, 'Invalid status');
    // Accept the same answer again: the reply to the first one may have been lost.
    if (proposal.status === status) return {};
    if (proposal.status !== 'pending') refuse(409, 'Proposal already answered');
    // Only accepting needs the item to be still shared; a proposal that is over can still be
    // refused.
    if (status === 'accepted' && !isStillOffered(services, proposal)) refuse(410, 'Proposal is over');
    settleProposal(services, proposal, status, call.user.uid);
    return {};
  };

  for (const kind of ['property', 'deal'] as const) {
    api.get(`/proposal/${kind}/`, { area: kind }, (call) => list(call, kind));
    api.get(`/proposal/${kind}/:item`, { area: kind }, (call) =>
      list(call, kind, ownItem(services, call.database, kind, call.params['item'] ?? '') ?? refuse(404, 'Not found')),
    );
    api.post<Sent>(`/proposal/${kind}/:item`, { area: kind, needs: 'read' }, (call) => {
      const { proposal: sent } = call.body;
      const item = call.params['item'] ?? '';
      // Goes before the network lookup: an answer relies on the network kept in the proposal, not
      // on one in the body. The route asks for no more than 'read', so answer itself checks for
      // 'read_write' on the item.
      if (sent?.db_key) return answer(call, kind, item);
      const network = networkOf(services, sent?.network_group_database ?? '');
      if (!network || !isAgencyIn(services, network, call.database)) refuse(403, 'User is no member of the network');
      const made = propose(services, network, {
        kind,
        item,
        database: call.database,
        user_id: call.user.uid,
        message: sent?.message ?? '',
      });
      return { db_key: String(made.db_id) };
    });
  }
}

/**
 * Turns a key or code into the item's numeric key, or undefined if nothing fits. For a property a
 * key wins over a code: if '7' is the key of one and the code of another, the first is meant.
 */
function ownItem(services: Services, database: string, kind: ProposedKind, id: string): number | undefined {
  if (kind === 'deal') return findDeal(services, database, id)?.db_id;
  const records = propertyRecords(services);
  return (records.get(database, id) ?? records.byCode(database, id))?.db_id;
}

/** The chat names an item by its key, or by its code if it has no key. */
function isNamed(services: Services, { kind, item, owner }: StoredProposal, id: string): boolean {
  const code =
    kind === 'property'
      ? propertyRecords(services).get(owner, item)?.code
      : String(dealRecords(services).get(owner, item)?.number);
  // The code is compared directly as well, because ownItem prefers keys. If item 12 has code '7'
  // and another property has key 7, ownItem gives 7 for '7', yet '7' still names item 12.
  return [String(item), code].includes(id) || ownItem(services, owner, kind, id) === item;
}

interface NewProposal {
  kind: ProposedKind;
  /** The item's key, or its code in the partner agency. */
  item: string;
  database: string;
  user_id: string;
  message: string;
}

function propose(
  services: Services,
  network: StoredNetwork,
  { kind, item, database, user_id, message }: NewProposal,
): StoredProposal {
  const isFound = ({ owner, id }: { owner: string; id: number }): boolean =>
    isShared(services, network, kind, owner, id);
  // Asks each other agency of the network what the given key or code means there, since one code
  // may fit items of several partners.
  const named = agenciesOf(services, network)
    .filter((agency) => agency !== database)
    .flatMap((owner) => {
      const id = ownItem(services, owner, kind, item);
      return id === undefined ? [] : [{ owner, id }];
    });
  // A key is unique, but the same number may also be the code of another partner's item.
  const found = named.find(({ id }) => String(id) === item) ?? named.find(isFound);
  // A match by key was taken without looking at sharing, so it is checked here. If '12' is the key
  // of an item that isn't shared, the proposal is refused.
  if (!found || !isFound(found)) refuse(404, 'Item is not shared in the network');
  const before = proposalsBy(services, database, kind, found.id);
  // An answer counts for the whole agency, so once one is given, no colleague can propose on this
  // item again.
  if (before.some(({ status }) => status !== 'pending')) refuse(409, 'Proposal already answered');
  const own = before.find((proposal) => proposal.user_id === user_id);
  // Proposing again only replaces the message: there is no second record or history entry, and the
  // network stays the first one.
  if (own) return proposalRecords(services).update(EVERYBODY, own.db_id, { message })!;
  return keepProposal(services, {
    kind,
    item: found.id,
    owner: found.owner,
    member_database: database,
    user_id,
    network_group_database: network.database,
    message,
    status: 'pending',
    created_at: new Date().toISOString(),
  });
}

function isShared(services: Services, network: StoredNetwork, kind: ProposedKind, owner: string, id: number): boolean {
  if (kind === 'property') return isOffered(services, network, owner, id);
  // Unlike a property, a deal is shared by its pipeline stage, so the network plays no part here.
  const deal = dealRecords(services).get(owner, id);
  return !!deal && isSharedDeal(services, owner, deal);
}

/** Since the proposal, the property may have been sold, the deal lost, or a partner may have left the network. */
function isStillOffered(
  services: Services,
  { kind, item, owner, member_database, network_group_database }: StoredProposal,
): boolean {
  // Networks without members used to be deleted.
  const network = networkOf(services, network_group_database);
  // Without a network the list is empty, so the test of both agencies fails and isShared isn't
  // reached. That is why network! below can be used.
  const inside = network ? agenciesOf(services, network) : [];
  return (
    [owner, member_database].every((one) => inside.includes(one)) && isShared(services, network!, kind, owner, item)
  );
}

export function keepProposal(services: Services, given: Omit<StoredProposal, 'db_id' | 'code'>): StoredProposal {
  return services.db.transaction(() => {
    const proposal = proposalRecords(services).insert(EVERYBODY, given);
    tell(services, proposal, 'partnership_proposed', given.user_id, given.created_at);
    return proposal;
  });
}

/**
 * Applies an answer to every proposal of the proposing agency on the item, whichever user made it
 * and whichever network it came through. If a time is given in at, the history entry gets it and
 * the proposers aren't notified.
 */
export function settleProposal(
  services: Services,
  proposal: StoredProposal,
  status: ProposalStatus,
  by: string,
  at?: string,
): void {
  const { kind, item, member_database } = proposal;
  services.db.transaction(() => {
    // Outside the loop, so that one answer leaves one entry in the history, however many
    // colleagues proposed.
    tell(services, proposal, `partnership_${status}`, by, at);
    for (const one of proposalsBy(services, member_database, kind, item)) {
      proposalRecords(services).update(EVERYBODY, one.db_id, { status });
      // The record in one was read before the update and still has the old status, so the new one
      // is laid over it. If no hook is set, nothing is called.
      proposalAnswered.get(services)?.({ ...one, status });
      if (!at) notifyProposer(services, one, `partnership_${status}`);
    }
  });
}

function notifyProposer(
  services: Services,
  { kind, item, owner, member_database: database, user_id }: StoredProposal,
  title: string,
): void {
  // The refused partner only gets details that the shared list also shows.
  const home = kind === 'property' ? propertyRecords(services).get(owner, item) : undefined;
  // Missing parts are dropped: for a deal the text is just the partner's name, while a property
  // adds its type and neighborhood if known.
  const text = [partnerOf(services, owner).name, home?.property_type, home?.neighborhood].filter(Boolean).join(' · ');
  tellMember(services, { user_id, database }, title, text);
}

/** Adds an entry to the item's history. The proposing agency has no record of the item, and so no history. */
function tell(
  services: Services,
  { kind, item, owner, member_database, message }: StoredProposal,
  title: string,
  by: string,
  at?: string,
): void {
  // The message is free text from another agency, so it is escaped before it enters the history.
  // Only the entry for a new proposal quotes it, as 'name: message'; answers hold the name alone.
  const content = escapeHtml(
    [partnerOf(services, member_database).name, title === 'partnership_proposed' && message].filter(Boolean).join(': '),
  );
  tellHistory(services, owner, {
    of: [[kind, item]],
    type: 'system',
    details: { title, content },
    by,
    ...(at && { at }),
  });
}

/** A proposal on an item of the user's own agency, with only those details of the item that the user may see. */
function shown(
  services: Services,
  call: Caller,
  { db_id, code: _, kind, item, owner, user_id, ...own }: StoredProposal,
): NetworkProposal {
  const spokesman = whoIsThere(services, own.member_database, [user_id]);
  const {
    fullname = 'user_not_found',
    email = '',
    profile_image_url = null,
  } = services.documents.get<UserProfile>('usersProfile', spokesman) ?? {};
  const user = { email, fullname, profileImageUrl: profile_image_url };
  if (kind === 'deal') {
    const deal = dealRecords(services).get(owner, item)!;
    const contact = new DealView(services, call).contactCard(deal.contact_id);
    const summary = {
      db_id: String(item),
      code: String(deal.number),
      title: deal.title,
      value: deal.value,
      contact: { profile_image_url: contact?.image_url ?? null },
    };
    // The proposal's key goes out as db_key, a string, which keeps it apart from the db_id of the
    // item inside.
    return { ...own, db_key: String(db_id), user, deal: summary };
  }
  const { code, cover_photo, property_type, address, neighborhood, city, sale_value, rental_value } = knownProperty(
    call,
    propertyRecords(services).get(owner, item)!,
  );
  const property = {
    db_id: String(item),
    code,
    profile_image_url: cover_photo?.url ?? null,
    property_type,
    address,
    neighborhood,
    city,
    sale_value,
    rental_value,
  };
  return { ...own, db_key: String(db_id), user, property };
}
