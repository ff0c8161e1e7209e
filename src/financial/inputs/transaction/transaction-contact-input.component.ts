/*
 * Binds the payer or payee of an entry to a link field and writes changes back into the
 * `transaction` model. A chosen contact carries a `db_id`. A typed name is stored on blur without
 * one, and the template then offers to register it as an organization or a person. Both modals
 * hand their result to `onLinkSelected`, which also takes the contacts picked in the field. What
 * the user changes ends in `#set`, where `withCounterpart` builds the new entry.
 */
import { booleanAttribute, Component, computed, inject, input, model, type OnInit } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type ContactLink, contactName } from '#contacts/contact';
import { type ContactLinkType, ContactLinkTypeEnum, ParentNameEnum } from '#contacts/contact-enums';
import { LinksComponent } from '#contacts/inputs/links.component';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import type { EntryContact } from '../../financial-transaction';
import { type Payable, withCounterpart } from '../counterpart';

/** The payer or payee. Unknown names can be kept as text or saved as a new contact. */
@Component({
  selector: 'transaction-contact-input',
  imports: [LinksComponent, TranslatePipe],
  template: `
    <links
      keepsText
      contactType="all"
      [contactLink]="link()"
      [label]="title() | translate"
      [required]="required()"
      [searchType]="linkType()"
      (blur)="onBlur($event)"
      (linkSelected)="onLinkSelected($event)"
      (linkRemoved)="onLinkRemoved()"
    />
    @if (transaction().contact; as contact) {
      @if (!contact.db_id) {
        <p>
          <i class="icon" aria-hidden="true">info</i>
          <span>
            <strong>{{ 'transaction_first_entries_supplier' | translate }}</strong>
            {{ 'transaction_complete_register_as' | translate }}
            <button type="button" class="text-link" (click)="organizationAdd(contact.name)">
              {{ 'transaction_organization' | translate }}
            </button>
            {{ 'or' | translate }}
            <button type="button" class="text-link person" (click)="personAdd(contact.name)">
              {{ 'person' | translate }}
            </button>
          </span>
        </p>
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      display: flex;
      gap: 6px;
      margin: 6px 12px 0;
      color: var(--ink-second);
      font-size: 13px;
      line-height: 18px;
    }
    .icon {
      font-size: 18px;
    }
    strong {
      font-weight: 550;
    }
    .person {
      text-transform: lowercase;
    }
  `,
  host: { '[attr.title]': 'null' },
})
export class TransactionContactInputComponent<T extends Payable> implements OnInit {
  readonly transaction = model.required<T>();
  readonly linkType = input<ContactLinkType>(ContactLinkTypeEnum.Contact);
  /** A translation key. */
  readonly title = input('contact');
  readonly required = input(true, { transform: booleanAttribute });

  readonly #navigation = inject(Navigation);
  protected readonly link = computed(() => this.transaction().contact as ContactLink | null);

  /**
   * A required model has no value in the constructor yet, so the first check of the entry has to
   * wait until here.
   */
  ngOnInit(): void {
    // The server's name for a deleted contact.
    if (this.transaction().contact?.name === 'Not found')
      this.transaction.update((entry) => ({ ...entry, contact: null }));
  }

  protected onBlur(text: string): void {
    const name = text.trim();
    // A saved contact must not be overwritten here: leaving the field with its name still in it
    // would replace the link by plain text. Blank text is ignored, so clearing a contact takes
    // `onLinkRemoved`.
    if (name && !this.transaction().contact?.db_id) this.#set({ name, fullname: name });
  }

  protected onLinkSelected(entry: Partial<EntryContact> | undefined): void {
    // A modal closed without a result arrives here as undefined. The entry then stays as it was,
    // including a name kept as text.
    if (!entry?.db_id) return;
    // Copies just these fields, so anything else the link or modal returns stays out of the entry.
    // An empty `name` is replaced by the one `contactName` builds.
    const { db_id, type, name, fullname, profile_image_url, contact_id, contact_type, email } = entry;
    this.#set({
      db_id,
      type,
      name: name || contactName(entry),
      fullname,
      profile_image_url,
      contact_id,
      contact_type,
      email,
    });
  }

  protected onLinkRemoved(): void {
    this.#set(null);
  }

  protected async personAdd(firstname: string): Promise<void> {
    const params = { firstname, parentName: ParentNameEnum.financial };
    // The typed name fills the form of the modal, and the contact that comes back, now with a
    // `db_id`, replaces the text. That also hides the two buttons.
    this.onLinkSelected(await this.#navigation.openModal('PersonAddModalComponent', params, LARGE_FORM));
  }

  protected async organizationAdd(name: string): Promise<void> {
    const params = { name, parentName: ParentNameEnum.financial };
    this.onLinkSelected(await this.#navigation.openModal('OrganizationAddModalComponent', params, LARGE_FORM));
  }

  #set(contact: EntryContact | null): void {
    this.transaction.update((entry) => withCounterpart(entry, contact));
  }
}
