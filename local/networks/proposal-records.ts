import { dealRecords } from '#local/deals/deal-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import type { ProposalStatus } from '#networks/network-proposal';
import { EVERYBODY, type StoredNetwork } from './network-records.ts';

export type ProposedKind = 'property' | 'deal';

/**
 * A user's proposal on an item of another agency. An answer applies to all proposals of the user's agency on the item.
 */
export interface StoredProposal extends Stored {
  kind: ProposedKind;
  item: number;
  /** The agency that the item belongs to. */
  owner: string;
  member_database: string;
  /** The user who made the proposal. */
  user_id: string;
  network_group_database: string;
  message: string;
  status: ProposalStatus;
  created_at: string;
}

export const proposalRecords = openOnce<StoredProposal>({
  name: 'partnership_proposal',
  columns: {
    kind: (proposal) => proposal.kind,
    item: (proposal) => proposal.item,
    owner: (proposal) => proposal.owner,
    member: (proposal) => proposal.member_database,
    network: (proposal) => proposal.network_group_database,
    status: (proposal) => proposal.status,
    age: (proposal) => -Date.parse(proposal.created_at),
  },
  orders: [['kind', 'item'], ['owner', 'kind', 'age'], ['network']],
});

/** The proposals of an agency's users on an item of a partner. */
export const proposalsBy = (
  services: Pick<Services, 'db'>,
  database: string,
  kind: ProposedKind,
  item: number,
): StoredProposal[] => proposalRecords(services).all(EVERYBODY, { kind, item, member: database });

/** The proposal that decides what an agency sees of a partner's item: an answered one, if there is any. */
export function proposalBy(...on: Parameters<typeof proposalsBy>): StoredProposal | undefined {
  const proposals = proposalsBy(...on);
  return proposals.find(({ status }) => status !== 'pending') ?? proposals[0];
}

/**
 * The number of items that partners closed together: properties sold or let, and deals won. An item with several
 * proposals counts once.
 */
export function closedTogether(services: Pick<Services, 'db'>, { database }: Pick<StoredNetwork, 'database'>): number {
  const accepted = proposalRecords(services).all(EVERYBODY, { network: database, status: 'accepted' });
  const closed = accepted.filter(({ kind, item, owner }) => {
    if (kind === 'deal') return dealRecords(services).get(owner, item)?.status === 'win';
    return ['solded', 'rented'].includes(propertyRecords(services).get(owner, item)?.status ?? '');
  });
  return new Set(closed.map(({ kind, item }) => `${kind} ${item}`)).size;
}
