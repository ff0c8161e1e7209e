/*
 * Lists the chat conversations of a contact and opens an existing or a new one outside the app.
 * Both ways build the address with `#addressOf`, from the website and the session. The list comes
 * from the parent, and a conversation started here isn't added to it.
 */
import { booleanAttribute, Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import { readInstant } from '#core/dates/instant';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { messageContains, RequestError } from '#core/requests/request-error';
import type { ChatConversation } from '#mail/chat-conversation';
import { ChatConversationsService } from '#mail/chat-conversations.service';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import { integrationRefusals } from '../server-refusals';
import { checkConversationDate } from './conversation-age';

/** A contact's conversations in the agency's support chat. They open there, in another window. */
@Component({
  selector: 'chat-conversations',
  imports: [LocalizedDatePipe, TranslatePipe],
  templateUrl: './chat-conversations.component.html',
  styleUrl: './chat-conversations.component.css',
  host: { class: 'card', '[class.expansion-card]': 'expansionCard()', '[class.expansion-grid]': 'expansionCard()' },
})
export class ChatConversationsComponent {
  readonly conversations = input<readonly ChatConversation[]>([]);
  readonly websiteID = input('');
  readonly contactID = input('');
  readonly contactType = input('');
  /** Shows the list collapsed at first. */
  readonly expansionCard = input(false, { transform: booleanAttribute });

  readonly #service = inject(ChatConversationsService);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  /**
   * Both ids are encoded, so that a character such as a slash can't change the path.
   */
  readonly #addressOf = ({ session_id }: ChatConversation): string => {
    const [website, session] = [this.websiteID(), session_id].map(encodeURIComponent);
    return `${settings.supportChatAppUrl}/website/${website}/inbox/${session}`;
  };
  protected readonly loading = signal(false);
  protected readonly showMore = signal(false);
  protected readonly expanded = signal(false);
  /**
   * One `now` serves all rows, so their ages refer to the same moment. The ages are worked out
   * again when the conversations change, not as time passes. A time that can't be read counts as
   * the start of the epoch, and so as very old.
   */
  protected readonly rows = computed(() => {
    const now = new Date();
    return this.conversations().map((one) => ({
      ...one,
      age: checkConversationDate(readInstant(one.updated_at) ?? new Date(0), now),
    }));
  });

  protected openConversation(conversation: ChatConversation): void {
    this.#device.openInSystem(this.#addressOf(conversation));
  }

  protected async startConversation(): Promise<void> {
    this.loading.set(true);
    try {
      const started = this.#service.createConversation(this.contactID(), this.contactType() as ContactKind);
      // The session is known only after the server has answered, so the device gets a promise of
      // the address. `firstValueFrom` also rejects if the answer completes without a value, which
      // ends in the `catch` below.
      await this.#device.openWhenKnown(firstValueFrom(started.pipe(map(this.#addressOf))));
    } catch (error) {
      // A contact without an email gets a notice of its own. A message that merely repeats the
      // status, such as "500" for 500, tells the user nothing, so the general notice replaces it.
      // Any other message is shown as it came.
      const { status, message } = RequestError.from(error);
      if (messageContains(message, integrationRefusals.contactHasNoEmail))
        this.#notices.error('crisp_contact_has_no_email');
      else this.#notices.error(message === String(status) ? 'crisp_conversation_error' : message);
    } finally {
      // Reset after a failure too, or the component would stay in its loading state.
      this.loading.set(false);
    }
  }
}
