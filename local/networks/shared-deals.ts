/*
 * Lets an agency read the deals of its partners. Reading one deal and listing the shared deals per
 * network both pass what they find through shown, which decides how much the partner learns. Two
 * things open a single deal: being in progress in a stage that is shared with networks, or an
 * accepted proposal, which also reveals the contact and the real title.
 */
import { foldAccents } from '#core/texts/fold-accents';
import { type Deal, fillDeal } from '#deals/deal';
import { contactRecords } from '#local/contacts/contact-records';
import { findDeal } from '#local/deals/deal-codes';
import type { StoredDeal } from '#local/deals/deal-records';
import type { NetworkDeals } from '#local/deals/deal-hooks';
import { DealView } from '#local/deals/deal-view';
import { pipelineStages, stagesOf, toStage } from '#local/deals/pipelines/pipeline-records';
import type { Services } from '#local/services';
import { whoIsThere } from '#local/users/user-records';
import type { ItemNetworkInfo } from '#networks/network-proposal';
import { networksOfAgency, partnersIn, type StoredNetwork } from './network-records.ts';
import { nobody, partnerOf } from './partners.ts';
import { proposalBy } from './proposal-records.ts';

/** Partners see the open deals in stages that the agency shares with its networks. */
export function isSharedDeal(services: Pick<Services, 'db'>, agency: string, deal: StoredDeal): boolean {
  // A stage that can't be found counts as not shared.
  return deal.status === 'in progress' && pipelineStages(services).get(agency, deal.stage)?.network_sync === true;
}

export function shareDeals(services: Services): NetworkDeals {
  return {
    read: (database, from, id) => {
      // Takes the first network and partner through which the deal may be seen.
      for (const { network, agency } of partnersIn(services, database, from)) {
        const deal = findDeal(services, agency, id);
        // After a proposal was accepted, the partner still sees the deal when it is no longer shared.
        const together = deal && proposalBy(services, database, 'deal', deal.db_id)?.status === 'accepted';
        if (deal && (together || isSharedDeal(services, agency, deal)))
          return {
            deal: shown(services, database, network, agency, deal),
            contact: null,
            pipelines: stagesOf(services, agency, deal.group).map(toStage),
          };
      }
      // An unknown deal and one that isn't shared give the same result.
      return undefined;
    },
    groups: (database, find) =>
      networksOfAgency(services, database).flatMap((network) => {
        // Accepted proposals don't count here: a deal that is no longer shared leaves the list,
        // though read still gives it.
        const deals = partnersIn(services, database, network.database).flatMap(({ agency }) =>
          find(agency)
            .filter((deal) => isSharedDeal(services, agency, deal))
            .map((deal) => shown(services, database, network, agency, deal)),
        );
        // All deals come at once, so the cursor is empty; networks without any are left out.
        return deals.length
          ? [{ name: network.name, database: network.database, count: deals.length, deals, cursor: '' }]
          : [];
      }),
  };
}

/** Words that say nothing about whose name it is. */
const PARTICLES = new Set(['da', 'das', 'de', 'do', 'dos']);

/**
 * Single letters and particles are dropped, so 'M. da Silva' leaves only the word for Silva.
 * Otherwise any title with 'da' in it would match that name.
 */
const wordsOf = (text: string): string[] =>
  foldAccents(text)
    .split(/[^\p{L}]+/u)
    .filter((word) => word.length > 1 && !PARTICLES.has(word));

/** The title without the contact: if it has a part of their name, says what they are looking for instead. */
function titleWithoutContact(
  services: Services,
  agency: string,
  { title, contact_id, profile, number }: StoredDeal,
): string {
  const name = wordsOf((contact_id && contactRecords(services).get(agency, contact_id)?.name) || '');
  // Compares whole words, not parts of them. Without a contact there are no words to find, and the
  // title stays.
  if (!wordsOf(title).some((word) => name.includes(word))) return title;
  const { type = '', neighborhoods = [], cities = [] } = profile[0] ?? {};
  // Type 'Casa' with no neighborhood and the city 'Santos' gives 'Casa em Santos'; with neither
  // place, just 'Casa'. An empty profile falls back to the number, as in 'Negócio 12'.
  return [type, neighborhoods[0] || cities[0]].filter(Boolean).join(' em ') || `Negócio ${number}`;
}

/**
 * Partners see what the contact is looking for and the deal's value. They see the contact after a proposal was
 * accepted.
 */
function shown(services: Services, database: string, network: StoredNetwork, agency: string, stored: StoredDeal): Deal {
  const proposal = proposalBy(services, database, 'deal', stored.db_id);
  const together = proposal?.status === 'accepted';
  // The card is built for nobody in the partner's agency, so the viewer's rights at home have no
  // effect. An accepted proposal adds read rules for contacts and leads.
  const rules = together
    ? ({ contact: { other: 'read', without_link: 'read' }, lead: { other: 'read', without_link: 'read' } } as const)
    : {};
  const card = new DealView(services, { user: nobody, rules, database: agency }).card(stored);
  // Fields are picked one by one, so a new field of the card doesn't reach partners until it is
  // added here and in the result.
  const { db_id, db_key, code, status, value, interest, created_at, updated_at, contact, user } = card;
  const { pipeline_group_id, pipeline_group_key, pipeline_group_name, stage, stage_name, stage_position, stage_count } =
    card;
  const info: ItemNetworkInfo = {
    ...partnerOf(services, agency),
    status: 'active',
    database: network.database,
    member_database: agency,
    user_id: whoIsThere(services, agency, [stored.user]),
  };
  return fillDeal({
    db_id,
    db_key,
    code,
    title: together ? stored.title : titleWithoutContact(services, agency, stored),
    status,
    value,
    interest,
    created_at,
    updated_at,
    contact,
    user,
    pipeline_group_id,
    pipeline_group_key,
    pipeline_group_name,
    stage,
    stage_name,
    stage_position,
    stage_count,
    contact_type: contact?.contact_type ?? '',
    profile: stored.profile.map((profile, i) => ({ ...profile, profile_idx: i, deal_id: String(stored.db_id) })),
    network: info,
    proposal: proposal ? { status: proposal.status } : null,
  } as Partial<Deal>);
}
