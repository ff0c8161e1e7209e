/*
 * Does the work behind the records in chat messages: it creates and answers proposals, stores
 * changed items in their messages, reads a property's present values and opens records in their
 * pages. Items that are passed in are not modified; a change is made in a copy. A proposal gets
 * its key in `createProposal`, and `updateProposal` later sends that key with the answer. Opening
 * a record from another of the user's agencies goes through `#workIn` first, which may switch the
 * agency.
 */
import { inject, Injectable, Injector } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { AgencySwitch } from '#core/user/agency-switch.service';
import { getAccountType, getCurrentDatabase, otherAgency } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { getMessageTimeFormat } from '#core/utils/app-utils';
import { ProposalService } from '#networks/proposal.service';
import { type ChatMessage, type ChatMessageItem, newChatMessage, readMessagePath } from '../chat-message';
import { ChatService } from '../chat.service';
import type { ChatContacts } from './chat-contacts.service';
import { cardOf, getProposalMemberType, type MessageCard } from './message-rules';

export type ProposalAnswer = 'accepted' | 'refused';

/** What can be done with the records that messages carry. It lives as long as a room is shown. */
@Injectable()
export class ChatItems {
  readonly #chat = inject(ChatService);
  readonly #proposals = inject(ProposalService);
  readonly #user = inject(CurrentUserService).user;
  readonly #agencies = inject(AgencySwitch);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #injector = inject(Injector);
  /**
   * Promises by item id, so messages about the same property share one read, even while it is
   * still running.
   */
  readonly #propertiesShared = new Map<string, Promise<MessageCard | undefined>>();

  readonly dateformatHour = getMessageTimeFormat();

  /**
   * Empty without a profile. It reads the user signal, so a computed that uses it runs again when
   * the user changes.
   */
  get database(): string {
    const profile = this.#user()?.profile;
    return profile ? getCurrentDatabase(profile) : '';
  }

  /** Fetched when a contact is first shared or answered. */
  async contacts(): Promise<ChatContacts> {
    // The import of the type above loads nothing at run time; this `import()` loads the service's
    // module on the first call.
    return this.#injector.get((await import('./chat-contacts.service')).ChatContacts);
  }

  /** The present values of a proposal's property; none where it can't be read, as from another of the user's agencies. */
  async addInfoInProposal(item: ChatMessageItem, proposer: boolean): Promise<MessageCard | undefined> {
    const elsewhere = proposer && !!item.member_database && item.member_database !== this.database;
    // Returns before the cache is touched, so nothing is stored for these cases and a later call
    // decides again.
    if (elsewhere || !hasProperties(getAccountType(this.#user()?.profile))) return undefined;
    const card =
      this.#propertiesShared.get(item.itemId) ??
      this.#readProperty(item, proposer).catch(() => {
        // Runs after the `set` below, since a rejection is handled asynchronously. Removing the
        // entry lets the next call read again, while the callers that share this promise all get
        // undefined and the user sees one notice.
        this.#propertiesShared.delete(item.itemId);
        this.#notices.error('chat-error-details-proposal');
        return undefined;
      });
    this.#propertiesShared.set(item.itemId, card);
    return card;
  }

  /** Gives the item with the key of its proposal. */
  async createProposal(item: ChatMessageItem, text: string): Promise<ChatMessageItem> {
    const { itemId, itemCode, network_group_database: network = '' } = item;
    const { db_key } = await firstValueFrom(
      this.#proposals.createProposal(itemId || itemCode, network, getProposalMemberType(item), text),
    );
    // The current agency is kept as `member_database`, so that `showProposalItem` can later bring
    // the proposer back to it.
    return { ...item, status: 'pending', member_database: this.database, proposal_key: db_key };
  }

  /** Answers on the server, then in the message, and tells the result in a new one. */
  async updateProposal(
    status: ProposalAnswer,
    { messagePath = '', userFrom }: ChatMessage,
    item: ChatMessageItem,
  ): Promise<void> {
    const { itemId, itemCode, network_group_database = '', proposal_key: db_key = '' } = item;
    // The server goes first: if this call fails, the chat message keeps its status and no result
    // is sent.
    await firstValueFrom(
      this.#proposals.updateProposal(
        itemId || itemCode,
        { network_group_database, db_key, status },
        getProposalMemberType(item),
      ),
    );
    const result = newChatMessage({
      type: 'resultProposal',
      item: await this.#chat.updateProposalStatus(messagePath, status),
    });
    const { roomId, messageId } = readMessagePath(messagePath);
    // Its own key: an answer that is given in two windows is told once.
    await this.#chat.sendMessage(result, roomId, userFrom, `${messageId}-answer`);
  }

  /**
   * The message's own status is sent along as it is; only the item is new.
   */
  updateMessage({ messagePath = '', status }: ChatMessage, item: ChatMessageItem): Promise<void> {
    const { roomId, messageId } = readMessagePath(messagePath);
    return this.#chat.updateMessage({ status, item }, roomId, messageId);
  }

  openContact(type: ChatMessageItem['type'], code: string): void {
    // Leads have a page of their own. Other types go into one parameter with the code: a person
    // with code 12 gives `person-12`.
    if (type === 'lead') void this.#navigation.push('leads-page', { code });
    else void this.#navigation.push('contacts-page', { show: `${type}-${code}` });
  }

  async showProperty(item: ChatMessageItem, own: boolean): Promise<void> {
    const { itemCode: code, itemId: propertyDbId, network_group_database: database, key_id } = item;
    // Only the user's own property needs the right agency. If the switch is declined, nothing
    // opens.
    if (own && !(await this.#workIn(database, 'property'))) return;
    void this.#navigation.push('properties-page', { code, database, key_id, propertyDbId });
  }

  /** Who proposes sees the record through the network; its owner has it in the agency. Agencies use the same codes. */
  async showProposalItem(item: ChatMessageItem, proposer: boolean): Promise<void> {
    const kind = item.type === 'deal' ? 'deal' : 'property';
    // Two databases play a part for the proposer: `network_group_database` is passed on to find
    // the record, while `member_database` is the agency that the proposal was sent from and that
    // must be current. For the owner the first stays undefined and no switch is offered.
    const database = proposer ? item.network_group_database : undefined;
    if (proposer && !(await this.#workIn(item.member_database, kind))) return;
    if (kind === 'deal') void this.#navigation.push('deal/details', { deal_id: item.itemId, deal_database: database });
    else void this.#navigation.push('properties-page', { code: item.itemCode, database, propertyDbId: item.itemId });
  }

  async #readProperty(item: ChatMessageItem, proposer: boolean): Promise<MessageCard> {
    const properties = this.#injector.get((await import('#properties/properties.service')).PropertiesService);
    const database = proposer ? item.network_group_database : '';
    return cardOf((await firstValueFrom(properties.getProperty(null, item.itemCode, item.itemId, database))).property);
  }

  /** What was sent from another of the user's agencies opens there, if the user agrees. */
  async #workIn(database: string | undefined, kind: 'property' | 'deal'): Promise<boolean> {
    const profile = this.#user()?.profile;
    const account = profile && otherAgency(profile, database);
    // Nothing to switch, so the caller can go on at once. On false the caller has to stop, or the
    // record would be looked up from the wrong agency.
    if (!account) return true;
    const title = `${this.#texts.getTranslation(`change_database_title_${kind}`)} ${account.name}.`;
    const question = { title, message: `change_database_subtitle_${kind}`, yes: 'continue', no: 'cancel' };
    // `mayLeave` is called only after a yes, and the agency is entered only if both agree.
    if (!(await this.#dialogs.confirm(question)) || !(await this.#navigation.mayLeave())) return false;
    return this.#agencies.enter(account.database);
  }
}
