/*
 * Prepares the phones, e-mails and social networks of a contact for the template and starts the
 * action behind each. The rows of fields are flattened into one list, and phonesOf and emailsOf
 * turn the raw value of a single field into entries. The action methods pass the chosen entry to
 * ContactReach together with what identifies the contact. They neither wait for the result nor
 * report it to the parent.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CustomField } from '#core/fields/custom-field';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { SocialNetworkLinkPipe } from '#core/pipes/social-network-link.pipe';
import type { PhoneEntry } from '#core/user/user-profile';
import { preparePhones, type SocialNetworkEntry } from '#core/utils/contact-entries';
import { type Contact, contactName } from '../../contact';
import { MailRecipientTypeEnum } from '../../contact-enums';
import { ContactReach } from '../contact-reach.service';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { checkFieldValue, FieldValueComponent } from '#widgets/details/field-value.component';
import { LabelledValueComponent } from '#widgets/details/labelled-value.component';
import { ValueListComponent } from '#widgets/details/value-list.component';

/** Phones, e-mails and links of a contact, each with its action. */
@Component({
  selector: 'contact-details',
  imports: [
    DetailsCardComponent,
    FieldValueComponent,
    LabelledValueComponent,
    SafeHtmlPipe,
    SocialNetworkLinkPipe,
    TranslatePipe,
    ValueListComponent,
  ],
  templateUrl: './contact-details.component.html',
  styles: `
    img {
      display: block;
      inline-size: 20px;
    }
    .networks {
      display: flex;
      flex-wrap: wrap;
      gap: 4px;
      margin-inline-start: -6px;
    }
    .networks ::ng-deep a {
      display: grid;
      place-items: center;
      inline-size: var(--button);
      block-size: var(--button);
    }
    .networks ::ng-deep img {
      inline-size: 24px;
    }
  `,
})
export class ContactDetailsComponent {
  readonly contactId = input('');
  readonly contactData = input.required<readonly (readonly CustomField[])[]>();
  readonly contactType = input('');
  readonly socialNetworks = input<readonly SocialNetworkEntry[]>([]);
  readonly contact = input.required<Contact>();
  readonly readonly = input(false);
  readonly currencyCode = input.required<string>();

  readonly #reach = inject(ContactReach);
  protected readonly fields = computed(() => this.contactData().flat());
  /**
   * Made a member so that the template can call the imported function.
   */
  protected readonly isFilled = checkFieldValue;
  /** Break long e-mail addresses before the "@". */
  protected readonly beforeAt = /(?=@)/;

  protected phonesOf({ value }: CustomField): PhoneEntry[] {
    // Wrapping and flattening accepts a single entry, a list or nothing: null becomes [], one
    // phone becomes a list of one, and a list stays as it is.
    return preparePhones([value ?? []].flat() as PhoneEntry[]);
  }

  protected emailsOf({ value }: CustomField): string[] {
    // Handles the value like phonesOf, then drops blank entries, so ['x', ''] gives ['x'] and no
    // action is offered for an empty address.
    return ([value ?? []].flat() as string[]).filter(Boolean);
  }

  protected callContact(phone: PhoneEntry): void {
    // The name is worked out at the moment of the call, from the contact shown then.
    const name = contactName(this.contact());
    void this.#reach.call(phone, { contactId: this.contactId(), contactType: this.contactType(), name });
  }

  protected whatsappShare(phone: PhoneEntry): void {
    // Takes the whole contact, where the other two actions pass just its id and type with a few
    // details.
    void this.#reach.whatsapp(phone, this.contact());
  }

  protected emailModal(address: string): void {
    // Only the exact type "lead" selects the lead recipient. Any other text, including the empty
    // default, is treated as a contact.
    const mailRecipientType =
      this.contactType() === 'lead' ? MailRecipientTypeEnum.Lead : MailRecipientTypeEnum.Contact;
    // The service takes a list of addresses, so the single one is wrapped.
    void this.#reach.email([address], {
      contactId: this.contactId(),
      contactType: this.contactType(),
      mailRecipientType,
    });
  }
}
