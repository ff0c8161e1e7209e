import { computed, inject, type Signal } from '@angular/core';
import { rxResource, toSignal } from '@angular/core/rxjs-interop';
import { catchError, map, of } from 'rxjs';
import type { Contact } from '#contacts/contact';
import type { Crisp } from '#integrations/integration';
import { IntegrationsService } from '#integrations/integrations.service';
import type { ChatConversation } from './chat-conversation';
import { ChatConversationsService } from './chat-conversations.service';

/** The agency's entry of the support-chat service. */
export function supportChat(): Signal<Partial<Crisp> | undefined> {
  return toSignal(
    inject(IntegrationsService)
      .getIntegrations('crisp')
      .pipe(
        map(({ crisp }) => crisp),
        catchError(() => of(undefined)),
      ),
  );
}

/** The agency's key at the support-chat service; empty when the agency doesn't use the chat. */
export function supportChatSite(entry = supportChat()): Signal<string> {
  return computed(() => (entry()?.active && entry()?.website_id) || '');
}

/**
 * The contact's support-chat conversations for a timeline. Undefined when the agency doesn't use the chat. Empty when
 * they can't be read, because the timeline offers a new conversation only with a list.
 */
export function chatConversations(
  websiteID: () => string,
  contact: () => Pick<Contact, 'db_id' | 'type'> | null | undefined,
): Signal<readonly ChatConversation[] | undefined> {
  const service = inject(ChatConversationsService);
  const id = computed(() => (websiteID() && Number(contact()?.db_id) ? contact()!.db_id : undefined));
  return rxResource({
    params: id,
    stream: ({ params }) =>
      service.getConversationsList(params, contact()!.type).pipe(
        map(({ conversations }) => conversations),
        catchError(() => of([])),
      ),
  }).value;
}
