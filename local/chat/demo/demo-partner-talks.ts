/*
 * Builds the chats between users of two agencies from the proposals already stored in their
 * networks, so that chat and proposals tell the same story. Each proposal becomes a message, with
 * an answer if it was decided, and a few written texts are mixed in by date. The result is undated
 * nowhere and ready to be written as rooms, which requires that both members of a pair have sent
 * something.
 */
import type { ChatMessageItem } from '#chat/chat-message';
import { dealRecords } from '#local/deals/deal-records';
import type { DemoBook } from '#local/demo/book';
import { EVERYBODY } from '#local/networks/network-records';
import { proposalRecords, type StoredProposal } from '#local/networks/proposal-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { Said } from './demo-chat-talks.ts';

const [ana, bruno, diego] = ['ana-martins', 'bruno-nakamura', 'diego-vale'];
const AN_HOUR = 3_600_000;

/**
 * Describes a property as the item of a message. A missing price becomes 0 and a missing photo an
 * empty address.
 */
export function sharedProperty(
  database: string,
  { db_id, code, neighborhood, city, cover_photo, sale_value, rental_value }: StoredProperty,
): ChatMessageItem {
  return {
    itemId: String(db_id),
    itemCode: code,
    type: 'property',
    title: `${neighborhood} ${city}`,
    profile_image_url: cover_photo?.url ?? '',
    network_group_database: database,
    sale_value: sale_value ?? 0,
    rental_value: rental_value ?? 0,
  };
}

/**
 * The record is read from the database of its owner, where it must still exist.
 */
function proposed(services: Services, proposal: StoredProposal): ChatMessageItem {
  const { db_id, kind, item, owner, member_database, network_group_database, status } = proposal;
  const own = { member_database, network_group_database, status, proposal_key: String(db_id) };
  // The proposal's fields come last, so its network_group_database replaces the one that
  // sharedProperty sets.
  if (kind === 'property') return { ...sharedProperty(owner, propertyRecords(services).get(owner, item)!), ...own };
  const { number, title } = dealRecords(services).get(owner, item)!;
  return { type: 'deal', itemId: String(item), itemCode: String(number), title, profile_image_url: '', ...own };
}

/** Chats with the proposals of the networks and a few messages between them. */
export function partnerTalks(services: Services, book: DemoBook): { said: Said[]; unseen: number }[] {
  const status = 'sended';
  const text = (userFrom: string, day: number, time: string, content: string): Said => ({
    type: 'text',
    userFrom,
    date: book.at(day, time),
    content,
    status,
  });
  // Properties of refused proposals may be off the market.
  const proposals = proposalRecords(services)
    .all(EVERYBODY)
    .filter((one) => one.status !== 'refused');
  // Takes the proposals that one user made, and lets the other sign the answers. The recipient
  // isn't compared with the proposal, so the user's proposals must all belong in this chat.
  const made = (by: string, to: string): Said[] =>
    proposals
      .filter(({ user_id }) => user_id === by)
      .flatMap((proposal): Said[] => {
        const [item, date] = [proposed(services, proposal), proposal.created_at];
        const asked: Said = { type: 'proposal', userFrom: by, date, content: proposal.message, status, item };
        // A pending proposal has no answer yet. Refused ones are filtered out above, so the rest
        // get a result.
        if (proposal.status === 'pending') return [asked];
        // The answer is dated an hour after the proposal: one made at 14:00 is answered at 15:00.
        const later = new Date(Date.parse(date) + AN_HOUR).toISOString();
        // Question and answer share one item, so both show the present status of the proposal.
        return [asked, { type: 'resultProposal', userFrom: to, date: later, content: '', status, item }];
      });
  // Dates in the same ISO format sort as text in order of time. The order matters because the last
  // message becomes the preview of the room.
  const inOrder = (...said: Said[]): Said[] => said.sort((a, b) => a.date.localeCompare(b.date));
  // Bruno's chat has no text from Diego, so Diego only becomes a member through his answer to a
  // decided proposal. In Ana's chat, the unseen message is meant to be Diego's last text.
  return [
    {
      unseen: 1,
      said: inOrder(
        ...made(diego, ana),
        ...made(ana, diego),
        text(ana, -5, '15:20', 'Oi, Diego! Vou falar com o proprietário e já te respondo.'),
        text(diego, -1, '19:42', 'Vejo o de Lourdes amanhã cedo. E os meus pedidos, já têm resposta?'),
      ),
    },
    {
      unseen: 0,
      said: inOrder(...made(bruno, diego), text(bruno, -8, '14:10', 'Obrigado! Combino a visita com você.')),
    },
  ];
}
