import { Component, computed, inject, input, output } from '@angular/core';
import { contactName } from '#contacts/contact';
import { type ContactLinkType, ContactLinkTypeEnum } from '#contacts/contact-enums';
import { LinksComponent } from '#contacts/inputs/links.component';
import { NoticeService } from '#core/notices/notice.service';
import type { DealCommission } from '../deal';
import type { DealPartner } from '../names';

export type LinkedContact = NonNullable<DealCommission['contact']>;

/** Chooses a contact by search, or creates one from the search text. */
@Component({
  selector: 'contact-link',
  imports: [LinksComponent],
  template: `
    <links
      notFoundOptionCaption="quick_contact_create"
      [label]="label()"
      [required]="required()"
      [searchType]="searchType()"
      [contactLink]="link()"
      [removeLink]="removeLink()"
      (linkSelected)="onLinkSelected($event)"
      (linkRemoved)="chosen.emit(null)"
    />
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
  `,
})
export class ContactLinkComponent {
  readonly name = input<string>();
  readonly picture = input<string | null>();
  /** A translated text. */
  readonly label = input.required<string>();
  readonly required = input(false);
  readonly removeLink = input(true);
  readonly searchType = input<ContactLinkType>(ContactLinkTypeEnum.Contact);
  readonly chosen = output<LinkedContact | null>();

  readonly #notices = inject(NoticeService);
  protected readonly link = computed(() => ({ name: this.name(), profile_image_url: this.picture() }));

  protected onLinkSelected(contact: DealPartner): void {
    const { db_id, code = '', type, profile_image_url = null } = contact;
    // The server would refuse a contact that exists only on this device.
    if (db_id === '0') this.#notices.error('contact_not_uploaded_yet');
    else this.chosen.emit({ db_id: String(db_id), code, type, name: contactName(contact), profile_image_url });
  }
}
