import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { Contact, ContactManagerShare } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { NewContacts } from '#contacts/form/new-contacts.service';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { PlatformService } from '#core/environment/platform.service';
import type { UserProfile } from '#core/user/user-profile';
import type { ChatMessageItem } from '../chat-message';
import { readSharedContact, sharedContact } from './message-rules';

/** Shares and copies contacts from the chat. Each method resolves with the new item for the message. */
@Injectable({ providedIn: 'root' })
export class ChatContacts {
  readonly #contacts = inject(ContactsService);
  readonly #newContacts = inject(NewContacts);
  readonly #platform = inject(PlatformService);

  /** Colleagues get access to the contact. Partners get its data, which they can add to their own agency. */
  async shareContact(picked: FoundContact, peer: UserProfile | undefined, database: string): Promise<ChatMessageItem> {
    const { tags: _, ...found } = picked;
    const { db_id, code = '', type } = found;
    if (!peer || type === 'user') throw new Error('Sharing needs another user and a contact');
    const isColleague = peer.databases.includes(database);
    if (isColleague) await this.#shareWith({ db_id, code, type }, peer);
    const contact = isColleague ? found : await this.#read(code, db_id, type);
    return {
      type,
      itemId: String(db_id),
      itemCode: String(code),
      title: contact.name || contact.fullname || '',
      profile_image_url: contact.profile_image_url ?? '',
      member_database: database,
      object: sharedContact(contact),
      added: false,
    };
  }

  async acceptRequest(item: ChatMessageItem, peer: UserProfile | undefined): Promise<ChatMessageItem> {
    if (!peer) throw new Error('Sharing needs another user');
    const contact = await this.#read(item.itemCode, item.itemId, item.type as ContactKind, item.member_database);
    await this.#shareWith(contact, peer);
    const { name, fullname, profile_image_url } = contact;
    return {
      ...item,
      status: 'accepted',
      title: fullname || name,
      profile_image_url: profile_image_url ?? '',
      object: '',
    };
  }

  /** Copies a partner's contact into the user's agency. The message then opens the copy. */
  async addToContacts(item: ChatMessageItem): Promise<ChatMessageItem> {
    const contact = readSharedContact(item.object);
    if (!contact) throw new Error('The message has no contact');
    const own = { ...contact, manager: this.#newContacts.manager() };
    const { code } = await firstValueFrom(this.#contacts.insertContactWS(own, item.type as ContactKind));
    return { ...item, added: true, addedCode: code };
  }

  async #read(code: string, id: string, type: ContactKind, database = ''): Promise<Contact> {
    return (await firstValueFrom(this.#contacts.getContact('', code, id, type, database))).contact;
  }

  /** Sends only the new share, to leave the contact's other fields unchanged. */
  async #shareWith(
    { db_id, code, type }: Pick<Contact, 'db_id' | 'code' | 'type'>,
    { uid, email, fullname }: UserProfile,
  ): Promise<void> {
    // Only the installed app needs the name, for its own copy of the contact.
    const user = this.#platform.isInstalledApp && { user: { email, fullname } };
    const share = { action: 'POST', id: uid, ...user } as ContactManagerShare;
    await firstValueFrom(this.#contacts.updateContact({ db_id, code, managers_shared: [share] }, type));
  }
}
