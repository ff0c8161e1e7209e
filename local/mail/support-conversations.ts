/*
 * Lets users list and open support-chat conversations with a contact. Both routes first go through
 * `contactOf`, which settles whether the caller may do so, and both answer through `shown`. The
 * records are kept per contact, in the collection that `conversations` opens.
 */
import { randomUUID } from 'node:crypto';
import { contactRecords, emailsOf, type StoredContact } from '#local/contacts/contact-records';
import { requireOnContact } from '#local/contacts/contact-rights';
import { integrationOf } from '#local/integrations/entries';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import type { ChatConversation } from '#mail/chat-conversation';

interface StoredConversation extends Stored, ChatConversation {
  contact_id: number;
  simulated: true;
}

export const conversations = openOnce<StoredConversation>({
  name: 'support_conversation',
  columns: { contact: (conversation) => conversation.contact_id, at: (conversation) => conversation.updated_at },
  orders: [['contact', 'at']],
});

/** Simulates the support-chat service: it stores conversations, but contacts nobody. */
export function registerSupportChat(services: Services): void {
  const records = conversations(services);
  // Refuses in a fixed order: 400 while the integration is off, 404 for a missing contact, and
  // last the check of the caller's rights, which needs the contact.
  const contactOf = (
    call: Pick<Call, 'database' | 'user' | 'rules'>,
    { contact_id }: { contact_id?: string | number },
  ): StoredContact => {
    if (!integrationOf(services, call.database, 'crisp')?.active) refuse(400, 'Crisp integration disabled');
    const contact = contactRecords(services).get(call.database, contact_id ?? '') ?? refuse(404, 'mailContactIsGone');
    // The right to read a contact includes writing to them.
    requireOnContact(call, contact, 'read');
    return contact;
  };
  // Names the fields that go to the client, so `contact_id` and the store's own fields stay out,
  // as would a field added later.
  const shown = ({
    session_id,
    updated_at,
    last_message,
    state,
    simulated,
  }: StoredConversation): ChatConversation & { simulated: true } => ({
    session_id,
    updated_at,
    last_message,
    state,
    simulated,
  });

  services.api.get('/chat-conversations', {}, (call) => {
    const { db_id } = contactOf(call, call.query);
    // The store sorts by `updated_at`, oldest first; reversing puts the latest on top.
    return { conversations: records.all(call.database, { contact: db_id }, ['at']).toReversed().map(shown) };
  });
  services.api.post<{ contact_id?: string }>('/chat-conversations', {}, (call) => {
    const contact = contactOf(call, call.body);
    // Comes before the insert, so a refused request leaves no conversation behind.
    if (!emailsOf(contact).length) refuse(400, 'contactHasNoEmail');
    const conversation = {
      contact_id: contact.db_id,
      session_id: `session_${randomUUID()}`,
      updated_at: new Date().toISOString(),
      last_message: '',
    };
    return shown(records.insert(call.database, { ...conversation, state: 'pending', simulated: true }));
  });
}
