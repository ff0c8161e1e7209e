/*
 * Lists a contact's support-chat conversations and starts new ones, both at the one address built
 * when the service is created. Both methods name the contact through `toContact`: the list sends
 * it as query text, a new conversation as a JSON body.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { ChatConversation } from './chat-conversation';

/** A contact's conversations in the support chat. Requests fail with the server's message. */
@Injectable({ providedIn: 'root' })
export class ChatConversationsService {
  readonly #requests = inject(RequestService);
  /**
   * Read once, when the service is constructed, so a later change of the API's base doesn't reach
   * it.
   */
  readonly #address = `${inject(ApiUrlService).apiUrl()}/chat-conversations`;

  getConversationsList(contactId: string, contactType: ContactKind): Observable<{ conversations: ChatConversation[] }> {
    return this.#requests.read<{ conversations: ChatConversation[] }>(
      this.#address,
      toQueryText(toContact(contactId, contactType)),
    );
  }

  createConversation(contactId: string, contactType: ContactKind): Observable<ChatConversation> {
    return this.#requests.new_record(this.#address, JSON.stringify(toContact(contactId, contactType)), 'session_id');
  }
}

/** The support chat calls leads persons. */
function toContact(contact_id: string, kind: ContactKind): { contact_id: string; contact_type: ContactKind } {
  // A lead with the ID 12 goes out as `{ contact_id: '12', contact_type: 'person' }`; other kinds
  // go unchanged.
  return { contact_id, contact_type: kind === 'lead' ? 'person' : kind };
}
