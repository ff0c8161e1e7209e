import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { Contact } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { writeChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { ProposalService } from '#networks/proposal.service';
import { PropertiesService } from '#properties/properties.service';
import type { Property } from '#properties/property';
import { type ChatMessage, type ChatMessageItem, newChatMessage, readMessagePath } from '../chat-message';
import { ChatService } from '../chat.service';
import { getProposalMemberType, readSharedContact } from './message-rules';

export type Answer = 'accepted' | 'refused';

/** What a card shows of a property. */
export function cardOf({
  neighborhood,
  city,
  cover_photo,
  sale_value,
  rental_value,
}: Property): Pick<ChatMessageItem, 'title' | 'profile_image_url' | 'sale_value' | 'rental_value'> {
  return {
    title: `${neighborhood ?? ''} ${city ?? ''}`.trim(),
    profile_image_url: cover_photo?.url ?? '',
    sale_value: sale_value ?? 0,
    rental_value: rental_value ?? 0,
  };
}

/** What can be done with the records that messages carry. It lives as long as the room is shown. */
@Injectable()
export class ChatItems {
  readonly #chat = inject(ChatService);
  readonly #contacts = inject(ContactsService);
  readonly #properties = inject(PropertiesService);
  readonly #proposals = inject(ProposalService);
  readonly #users = inject(CurrentUserService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #propertiesShared = new Map<string, Promise<Partial<ChatMessageItem>>>();

  get database(): string {
    const profile = this.#users.user()?.profile;
    return profile ? getCurrentDatabase(profile) : '';
  }

  /** The present values of a proposal's property; none where it can't be read. */
  addInfoInProposal({ type }: ChatMessage, item: ChatMessageItem, own: boolean): Promise<Partial<ChatMessageItem>> {
    const byKey = own
      ? type === 'proposal' || this.#users.user()?.profile.database !== this.database
      : type === 'resultProposal';
    const values =
      this.#propertiesShared.get(item.itemId) ??
      firstValueFrom(
        this.#properties.getProperty(null, item.itemCode, byKey ? item.itemId : null, item.network_group_database),
      ).then(
        ({ property }) => cardOf(property),
        () => {
          this.#propertiesShared.delete(item.itemId);
          this.#notices.error('chat-error-details-proposal');
          return {};
        },
      );
    this.#propertiesShared.set(item.itemId, values);
    return values;
  }

  async updateProposal(
    status: Answer,
    { messagePath = '', userFrom }: ChatMessage,
    item: ChatMessageItem,
  ): Promise<void> {
    const change = {
      network_group_database: item.network_group_database ?? '',
      db_key: item.proposal_key ?? '',
      status,
    };
    await firstValueFrom(
      this.#proposals.updateProposal(item.itemId || item.itemCode, change, getProposalMemberType(item)),
    );
    const result = newChatMessage({
      type: 'resultProposal',
      item: await this.#chat.updateProposalStatus(messagePath, status),
    });
    await this.#chat.sendMessage(result, readMessagePath(messagePath).roomId, userFrom);
  }

  async answerRequest(status: Answer, message: ChatMessage, item: ChatMessageItem): Promise<void> {
    if (status === 'refused')
      return this.#store(message, { ...item, status, title: 'contact_request_refused', profile_image_url: '' });
    const contact = await this.readContact(item.itemCode, item.itemId, item.type as ContactKind, item.member_database);
    await this.shareWith(contact, message.userFrom);
    await this.#store(message, {
      ...item,
      status,
      title: contact.name,
      profile_image_url: contact.profile_image_url ?? '',
      object: '',
    });
  }

  async readContact(code: string, id: string, type: ContactKind, database = ''): Promise<Contact> {
    return (await firstValueFrom(this.#contacts.getContact('', code, id, type, database))).contact;
  }

  /** Makes a colleague one of those who may work with the contact. */
  async shareWith(contact: Contact, uid: string): Promise<void> {
    if (contact.managers_shared.some(({ id }) => id === uid)) return;
    const user = await firstValueFrom(this.#users.getProfileById(uid));
    const share = { action: 'POST' as const, id: uid, user: { email: user.email, fullname: user.fullname } };
    await firstValueFrom(
      this.#contacts.updateContact({ ...contact, managers_shared: [...contact.managers_shared, share] }, contact.type),
    );
  }

  /** Copies a partner's contact into the agency; the message then leads to the copy. */
  async addToContacts(message: ChatMessage, item: ChatMessageItem): Promise<void> {
    const contact = readSharedContact(item.object);
    if (!contact) throw new Error('The message holds no contact');
    const { code } = await firstValueFrom(this.#contacts.insertContactWS(contact, item.type as ContactKind));
    await this.#store(message, { ...item, added: true, addedCode: code });
  }

  async open({ type }: ChatMessage, item: ChatMessageItem, own: boolean): Promise<void> {
    const { itemCode: code, itemId, network_group_database: database } = item;
    if (item.type !== 'property' && item.type !== 'deal') {
      const shown = (!own && item.addedCode) || code;
      if (item.type === 'lead') void this.#navigation.push('leads-page', { code: shown });
      else void this.#navigation.push('contacts-page', { show: `${item.type}-${shown}` });
      return;
    }
    const proposer = type === 'resultProposal' ? !own : own;
    if (proposer && !(await this.#workIn(type === 'property' ? database : item.member_database, item.type))) return;
    if (item.type === 'deal') void this.#navigation.push('deal/details', { deal_id: itemId, deal_database: database });
    else if (proposer && type !== 'property') void this.#navigation.push('properties-page', { code });
    else void this.#navigation.push('properties-page', { code, database, propertyDbId: itemId });
  }

  /** What was sent from another of the user's agencies opens there, if the user agrees. */
  async #workIn(database: string | undefined, kind: 'property' | 'deal'): Promise<boolean> {
    const account = this.#users.user()?.profile.databases_config.find((one) => one.database === database);
    if (!account || database === this.database) return true;
    const title = `${this.#texts.getTranslation(`change_database_title_${kind}`)} ${account.name}.`;
    if (
      !(await this.#dialogs.confirm({
        title,
        message: `change_database_subtitle_${kind}`,
        yes: 'continue',
        no: 'cancel',
      }))
    )
      return false;
    writeChoice(currentDatabase, account.database);
    await this.#users.setUserCurrentDatabase(account.database);
    return true;
  }

  #store({ messagePath = '', status }: ChatMessage, item: ChatMessageItem): Promise<void> {
    const { roomId, messageId } = readMessagePath(messagePath);
    return this.#chat.updateMessage({ status, item }, roomId, messageId);
  }
}
