import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { Contact, ContactManagerShare } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { NewContacts } from '#contacts/form/new-contacts.service';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import type { UserProfile } from '#core/user/user-profile';
import type { ChatMessageItem } from '../chat-message';
import { readSharedContact } from './message-rules';

/** What a chat does to contacts. Each gives the item as its message then carries it. */
@Injectable({ providedIn: 'root' })
export class ChatContacts {
  readonly #contacts = inject(ContactsService);
  readonly #newContacts = inject(NewContacts);

  /** A colleague may work with the contact from now on; a partner gets the record, to make a copy of. */
  async shareContact(picked: FoundContact, peer: UserProfile | undefined, database: string): Promise<ChatMessageItem> {
    const { tags: _, ...found } = picked;
    const { db_id, code = '', type } = found;
    if (!peer || type === 'user') throw new Error('There is nobody to share with, or no contact');
    const contact = peer.databases.includes(database)
      ? { ...found, managers_shared: [await this.#shareWith({ db_id, code, type }, peer)] }
      : await this.#read(code, db_id, type);
    return {
      type,
      itemId: String(db_id),
      itemCode: String(code),
      title: contact.name || contact.fullname || '',
      profile_image_url: contact.profile_image_url ?? '',
      member_database: database,
      object: JSON.stringify(contact),
      added: false,
    };
  }

  async acceptRequest(item: ChatMessageItem, peer: UserProfile | undefined): Promise<ChatMessageItem> {
    if (!peer) throw new Error('There is nobody to share with');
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

  /** Copies a partner's contact into the agency; the message then leads to the copy. */
  async addToContacts(item: ChatMessageItem): Promise<ChatMessageItem> {
    const contact = readSharedContact(item.object);
    if (!contact) throw new Error('The message holds no contact');
    const own = { ...contact, manager: this.#newContacts.manager() };
    const { code } = await firstValueFrom(this.#contacts.insertContactWS(own, item.type as ContactKind));
    return { ...item, added: true, addedCode: code };
  }

  async #read(code: string, id: string, type: ContactKind, database = ''): Promise<Contact> {
    return (await firstValueFrom(this.#contacts.getContact('', code, id, type, database))).contact;
  }

  /** Only the share is saved, so that nothing else of the contact is written over. */
  async #shareWith(
    { db_id, code, type }: Pick<Contact, 'db_id' | 'code' | 'type'>,
    { uid, email, fullname }: UserProfile,
  ): Promise<ContactManagerShare> {
    const share: ContactManagerShare = { action: 'POST', id: uid, user: { email, fullname } };
    await firstValueFrom(this.#contacts.updateContact({ db_id, code, managers_shared: [share] }, type));
    return share;
  }
}
