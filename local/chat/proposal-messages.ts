import { messagesOf } from '#chat/chat-message';
import { proposalAnswered } from '#local/networks/proposals';
import type { Services } from '#local/services';

/** Updates the message of a proposal that was answered on its property or deal, so that the chat doesn't ask again. */
export function followProposals(services: Services): void {
  const { documents } = services;
  proposalAnswered.set(services, ({ db_id, user_id, status }) => {
    const waiting = { type: 'proposal', 'item.proposal_key': String(db_id), 'item.status': 'pending' };
    for (const room of documents.find('chatUser', { [`users.${user_id}`]: true }))
      for (const { id } of documents.find(messagesOf(room.id), waiting))
        documents.update(messagesOf(room.id), id, { 'item.status': status });
  });
}
