/*
 * Shows what the document is linked to and lets the user search for, open and remove those links.
 * The rows are computed from the draft's current document, so a change to the draft redraws them
 * without further calls. Searching and unlinking hand the draft to an object that LinkedRecords
 * supplies asynchronously, while contacts are removed here, directly through the draft. Nothing is
 * saved from here.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type Destination, destination } from '#core/navigation/destination';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { Document, DocumentVisit } from '../document';
import { DocumentRights } from '../document-rights';
import { DocumentDraft } from './document-draft.service';
import type { AgreementTitle } from './document-links';
import { LinkedRecords } from './linked-records.service';
import { removeSigner } from './signers/signer-rules';

/**
 * The order here is the order of the rows. `search` names the method that `search()` calls on the
 * searches object, and `as const` keeps the names literal, so the compiler checks both.
 */
const LINKS = [
  { name: 'deal', icon: 'view_kanban', search: 'searchDeal' },
  { name: 'lease', icon: 'vpn_key', search: 'searchLease' },
  { name: 'contract', icon: 'description', search: 'searchContract' },
  { name: 'property', icon: 'home', search: 'searchProperty' },
] as const;
type Link = (typeof LINKS)[number];

/**
 * An empty code also becomes '0', hence `||`. The key goes along in either case.
 */
const pageOfProperty = ({ code, db_id }: { code?: string; db_id?: string }): Destination =>
  destination('properties-page', { code: code || '0', propertyDbId: db_id });

/**
 * Returns null when the document has no such link, which `links` uses to decide whether the row
 * stays.
 */
function linkedAs(
  name: Link['name'],
  document: Document,
  titleOf: AgreementTitle,
): { title: string; page: Destination } | null {
  const { deal, lease, contract, property } = document;
  if (name === 'deal') return deal && { ...deal, page: destination('deal/details', { deal_id: deal.deal_key }) };
  // The stored title is in the language of the user who linked the record.
  if (name === 'lease')
    return lease && { title: titleOf(name, lease.code), page: destination('leases-page', { code: lease.code }) };
  if (name === 'contract')
    return (
      contract && { title: titleOf(name, contract.code), page: destination('contracts-page', { code: contract.code }) }
    );
  // `toLinkedProperty` stores a missing address as '', so `||` is needed to fall back to the code.
  return property && { title: property.address || property.code, page: pageOfProperty(property) };
}

/** The linked records and contacts. The document appears in the history of each. */
@Component({
  selector: 'document-links',
  imports: [FormSectionComponent, LocalizedDatePipe, ProfileImageComponent, TranslatePipe],
  templateUrl: './document-links.component.html',
  styleUrl: './document-links.component.css',
})
export class DocumentLinksComponent {
  /** Agencies of this type have no properties or leases. */
  readonly saas = input(false);

  protected readonly draft = inject(DocumentDraft);
  protected readonly records = inject(LinkedRecords);
  /**
   * Asked once, when the component is created. The rows keep using this answer afterwards.
   */
  readonly #readsAgreements = inject(DocumentRights).readsAgreements();

  /**
   * A record that is already linked keeps its row even if its kind isn't offered. With `saas` set,
   * a linked property is still listed, but an empty property row is not.
   */
  protected readonly links = computed(() => {
    const offered = {
      deal: true,
      lease: this.#readsAgreements && !this.saas(),
      contract: this.#readsAgreements,
      property: !this.saas(),
    };
    return LINKS.map((link) => ({
      ...link,
      linked: linkedAs(link.name, this.draft.document(), this.draft.titleOf),
    })).filter(({ name, linked }) => linked || offered[name]);
  });

  /**
   * Waits for the searches first and then for the chosen one. If no searches object comes back,
   * nothing happens. Contacts have no entry in LINKS, so their search is named separately.
   */
  protected async search(how: Link['search'] | 'searchContact'): Promise<void> {
    await (await this.records.searches())?.[how](this.draft);
  }

  protected async unlink(name: Link['name']): Promise<void> {
    await (await this.records.searches())?.unlink(this.draft, name);
  }

  /** Removes the contact, also as a signer, unless the stored document has already gone to them. */
  protected removeContact(index: number): void {
    // Must come before the change: afterwards the same index would point to the next contact. The
    // set holds keys as strings.
    this.draft.pickedByHand.delete(String(this.draft.document().contacts[index]!.db_id));
    const isDraft = this.draft.stored()?.status === 'draft';
    this.draft.change(({ contacts, signers }) => {
      const [{ db_id }, others] = [contacts[index]!, contacts.toSpliced(index, 1)];
      // For a new document `isDraft` is false, so the signer's own 'POST' action decides.
      const leaves = isDraft || signers.some(({ contact_id, action }) => contact_id === db_id && action === 'POST');
      // The same contact can be listed twice. They stay a signer until their last entry is
      // removed.
      const goes = leaves && !others.some((other) => other.db_id === db_id);
      return { contacts: others, signers: goes ? removeSigner(signers, db_id) : signers };
    });
  }

  protected openProperty(property: DocumentVisit['properties'][number]): void {
    void this.records.open(pageOfProperty(property));
  }
}
