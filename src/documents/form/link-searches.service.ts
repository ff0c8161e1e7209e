import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PropertiesService } from '#properties/properties.service';
import { isValidDbId } from '#properties/property';
import type { DocumentContact } from '../document';
import type { DocumentDraft } from './document-draft.service';
import {
  addContactDocument,
  ownersOf,
  type LinkedPerson,
  toAgreement,
  toDocumentContact,
  toLinkedProperty,
} from './document-links';

/** Searches for records to link to a document, and adds their people to it. Loaded at the first search. */
@Injectable({ providedIn: 'root' })
export class LinkSearches {
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #contacts = inject(ContactsService);
  readonly #properties = inject(PropertiesService);

  /** Contacts and users of the agency. */
  async pickPeople(): Promise<DocumentContact[]> {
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
    return known.map(toDocumentContact);
  }

  async searchContact(draft: DocumentDraft): Promise<void> {
    add(draft, await this.pickPeople());
  }

  async searchDeal(draft: DocumentDraft): Promise<void> {
    const deal = await this.#navigation.openModal('DealSearchComponent', {}, MEDIUM);
    if (!deal) return;
    const deal_key = deal.db_key || String(deal.db_id);
    draft.change(() => ({ deal: { deal_key, title: deal.title } }));
    void draft.linkPropertyOfDeal();
    // The name is empty if the user may not see the contact.
    if (deal.contact?.name) add(draft, [await this.#reachable(draft, toDocumentContact(deal.contact))]);
  }

  async searchLease(draft: DocumentDraft): Promise<void> {
    const search = { search_text: 'all', search_type: 'status' };
    const lease = await this.#navigation.openModal('LeaseSearch', search, MEDIUM);
    if (!lease) return;
    const property = lease.property && toLinkedProperty(lease.property);
    draft.change(() => ({ contract: null, lease: toAgreement('lease', lease, draft.titleOf), property }));
    add(draft, lease.tenants);
    // Requests for papers go to tenants, not to owners.
    if (draft.document().document_type !== 'request_document') await this.#addOwners(draft);
  }

  async searchContract(draft: DocumentDraft): Promise<void> {
    const search = { searchText: 'active', searchType: 'status' };
    const contract = await this.#navigation.openModal('ContractSearchComponent', search, MEDIUM);
    if (!contract) return;
    draft.change(() => ({
      lease: null,
      contract: toAgreement('contract', contract, draft.titleOf),
      ...(contract.property && { property: toLinkedProperty(contract.property) }),
    }));
    add(draft, contract.contacts);
    if (contract.property) await this.#addOwners(draft);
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
    draft.change(() => ({ property: toLinkedProperty(property) }));
    await this.#addOwners(draft);
  }

  /** Deals hold a contact's name only, so read the e-mail and phone. If that fails, the user types them. */
  async #reachable(draft: DocumentDraft, named: DocumentContact): Promise<DocumentContact> {
    const { code, db_id, contact_type, email, phone } = named;
    if (email || phone || contact_type === 'user') return named;
    const whole = firstValueFrom(this.#contacts.getContactWs(code, db_id, contact_type as ContactKind));
    const read = await draft.read(whole, '');
    return read ? toDocumentContact(read.contact) : named;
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
