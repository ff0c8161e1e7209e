import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PropertiesService } from '#properties/properties.service';
import { isValidDbId } from '#properties/property';
import { type LinkedPerson, toDocumentContact } from '../document';
import { documentKinds } from '../document-kinds';
import type { DocumentDraft } from './document-draft.service';
import {
  addContactDocument,
  formerLinks,
  type Links,
  ownersOf,
  toAgreement,
  toLinkedProperty,
  withoutPeople,
} from './document-links';
import { keysOf, LinkedPeople } from './linked-people.service';

/** Searches for records to link to a document, and adds their people to it. Loaded at the first search. */
@Injectable({ providedIn: 'root' })
export class LinkSearches {
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);
  readonly #people = inject(LinkedPeople);
  readonly #contacts = inject(ContactsService);
  readonly #properties = inject(PropertiesService);

  /** Contacts and users of the agency. */
  async pickPeople(draft: DocumentDraft): Promise<readonly LinkedPerson[]> {
    const found = await this.#navigation.openModal(
      'SearchModalComponent',
      {
        searchOption: 'contact',
        searchContactOption: 'realtor',
        title: 'contact',
        multipleSelection: true,
        getUsers: true,
      },
      MEDIUM,
    );
    const picked = [found ?? []].flat();
    const known = picked.filter(({ type, db_id }) => type === 'user' || isValidDbId(db_id));
    if (known.length < picked.length) this.#notices.error('contact_not_uploaded_yet');
    for (const { db_id } of known) draft.pickedByHand.add(String(db_id));
    return known;
  }

  /** Removes a link, and the people whom only this link has brought. */
  unlink(draft: DocumentDraft, name: keyof Links): Promise<void> {
    return this.#relink(draft, () => draft.change(() => ({ [name]: null })));
  }

  async searchContact(draft: DocumentDraft): Promise<void> {
    add(draft, await this.pickPeople(draft));
  }

  async searchDeal(draft: DocumentDraft): Promise<void> {
    const deal = await this.#navigation.openModal('DealSearchComponent', {}, MEDIUM);
    if (!deal) return;
    const deal_key = deal.db_key || String(deal.db_id);
    await this.#relink(draft, async () => {
      draft.change(() => ({ deal: { deal_key, title: deal.title } }));
      const property = draft.linkPropertyOfDeal();
      // The name is empty if the user may not see the contact.
      if (deal.contact?.name) add(draft, [await this.#reachable(draft, deal.contact)]);
      await property;
    });
  }

  async searchLease(draft: DocumentDraft): Promise<void> {
    const search = { search_text: 'all', search_type: 'status' };
    const lease = await this.#navigation.openModal('LeaseSearch', search, MEDIUM);
    if (!lease) return;
    const property = lease.property && toLinkedProperty(lease.property);
    await this.#relink(draft, async () => {
      draft.change(() => ({ contract: null, lease: toAgreement('lease', lease, draft.titleOf), property }));
      add(draft, lease.tenants);
      // Requests for papers go to tenants, not to owners.
      if (!documentKinds[draft.document().document_type].isRequest) await this.#addOwners(draft);
    });
  }

  async searchContract(draft: DocumentDraft): Promise<void> {
    const search = { searchText: 'active', searchType: 'status' };
    const contract = await this.#navigation.openModal('ContractSearchComponent', search, MEDIUM);
    if (!contract) return;
    await this.#relink(draft, async () => {
      draft.change(() => ({
        lease: null,
        contract: toAgreement('contract', contract, draft.titleOf),
        ...(contract.property && { property: toLinkedProperty(contract.property) }),
      }));
      add(draft, contract.contacts);
      if (contract.property) await this.#addOwners(draft);
    });
  }

  async searchProperty(draft: DocumentDraft): Promise<void> {
    const picked = await this.#navigation.openModal(
      'SearchProperties',
      {
        multiSelect: false,
        notAllowMultiple: true,
        showFilter: true,
        propertySearchType: 'properties',
      },
      MEDIUM,
    );
    const [property] = [picked ?? []].flat();
    if (!property) return;
    await this.#relink(draft, async () => {
      draft.change(() => ({ property: toLinkedProperty(property) }));
      await this.#addOwners(draft);
    });
  }

  /**
   * Changes links. The people whom only the former links have brought leave the document. If the records can't be read,
   * the document gets its links back, and the people whom the new ones have brought leave it.
   */
  async #relink(draft: DocumentDraft, change: () => unknown): Promise<void> {
    const { deal, lease, contract, property, contacts } = draft.document();
    const before = { deal, lease, contract, property };
    const known = keysOf(contacts);
    await change();
    const former = formerLinks(before, draft.document());
    if (!Object.values(former).some(Boolean)) return;
    const brought = keysOf(draft.document().contacts).filter((id) => !known.includes(id));
    // Links make people contacts, too. Signers who never were contacts have been added by hand.
    const linked = [...known, ...keysOf(draft.stored()?.contacts ?? [])];
    const people = Promise.all([this.#people.of(former), this.#people.of(draft.document())]);
    const read = await this.#dialogs.during(draft.read(people, 'document_update_error'));
    const leaving = read ? read[0].filter((id) => linked.includes(id) && !read[1].includes(id)) : brought;
    const strangers = leaving.filter((id) => !draft.pickedByHand.has(id));
    draft.change((document) => ({ ...withoutPeople(document, strangers), ...(!read && before) }));
  }

  /** Deals hold a contact's name only, so read the e-mail and phone. If that fails, the user types them. */
  async #reachable(draft: DocumentDraft, named: LinkedPerson): Promise<LinkedPerson> {
    const { code, db_id, contact_type, email, phone } = toDocumentContact(named);
    if (email || phone || contact_type === 'user') return named;
    const whole = firstValueFrom(this.#contacts.getContactWs(code, db_id, contact_type as ContactKind));
    const read = await draft.read(whole, '');
    if (!read) return named;
    const known = toDocumentContact(read.contact);
    return { ...named, email: known.email, phone: known.phone };
  }

  /** Rows of the property search have no owners, so read the property. */
  async #addOwners(draft: DocumentDraft): Promise<void> {
    const { property } = draft.document();
    if (!property) return;
    const whole = firstValueFrom(this.#properties.getProperty(null, property.code, property.db_id));
    const read = await draft.read(whole, 'property_get_error');
    if (read && draft.document().property === property) add(draft, ownersOf(read.property));
  }
}

function add(draft: DocumentDraft, people: readonly LinkedPerson[]): void {
  draft.change((document) => people.reduce(addContactDocument, document));
}
