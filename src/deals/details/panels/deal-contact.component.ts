/*
 * Shows a deal's contact and starts calls, messages and emails to them. The name, the phone
 * numbers and the chat profile are computed from the inputs, so they follow when the contact
 * changes. Calls go through the contact service, while messages and emails open a modal, after
 * which the opened deal is told that its history may have changed.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type Contact, contactName } from '#contacts/contact';
import { ContactReach } from '#contacts/details/contact-reach.service';
import { chatProfileAddress } from '#contacts/details/outside-pages';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import type { PhoneEntry } from '#core/user/user-profile';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { Deal } from '../../deal';
import { OpenedDeal } from '../opened-deal.service';
import { DealPanelRowComponent } from './deal-panel-row.component';

/** The contact of a deal, with buttons to call or write. */
@Component({
  selector: 'deal-contact',
  imports: [DealPanelRowComponent, DetailsCardComponent, LocalizedDatePipe, ProfileImageComponent, TranslatePipe],
  templateUrl: './deal-contact.component.html',
  styles: `
    deal-panel-row {
      --row: 68px;
      --size: 44px;
      border: 0;
    }
    .ways {
      display: flex;
    }
    .icon-button {
      color: var(--brand);
    }
    img {
      inline-size: 20px;
    }
  `,
})
export class DealContactComponent {
  readonly contact = input.required<Contact>();
  readonly deal = input.required<Deal>();
  /** The agency's key at the support chat, if it has one. */
  readonly websiteID = input('');

  protected readonly opened = inject(OpenedDeal);
  readonly #navigation = inject(Navigation);
  readonly #reach = inject(ContactReach);

  /** Empty if the user may not see the name. */
  protected readonly name = computed(() => {
    // A name of a single character counts as none: `-` becomes an empty string, while `Jo` stays.
    const name = contactName(this.contact());
    return name.length > 1 ? name : '';
  });
  /**
   * The order matters: calls take the first entry and messages the last. With both numbers these
   * are the phone and the mobile, with one they are the same, and with none both are `undefined`.
   */
  readonly #phones = computed(() =>
    [this.contact().phone, this.contact().cellphone].filter((phone): phone is PhoneEntry => !!phone?.number),
  );
  protected readonly toCall = computed(() => this.#phones()[0]);
  /** Prefer the mobile for messages. */
  protected readonly toWrite = computed(() => this.#phones().at(-1));
  protected readonly chatProfile = computed(() => chatProfileAddress(this.websiteID(), this.contact()));

  protected openContact(): void {
    const { type, code } = this.contact();
    // The deal may allow its user to read a person who is hidden otherwise.
    const through = type === 'person' && { dealId: this.deal().db_id! };
    // Spreading `false` adds nothing, so contacts other than persons are sent without a deal. A
    // person with code 12 gives `person-12` and the deal's key.
    void this.#navigation.push('contacts-page', { show: `${type}-${code}`, ...through });
  }

  protected callTo(phone: PhoneEntry): void {
    const { db_id: contactId, type: contactType } = this.contact();
    void this.#reach.call(phone, { contactId, contactType, name: this.name() });
  }

  /**
   * The history is told whatever the modal returns, unlike after an email, where a result is
   * needed.
   */
  protected async whatsappShare(whatsappNumber: PhoneEntry): Promise<void> {
    const params = { contact: this.contact(), whatsappNumber, deal: this.deal() };
    await this.#navigation.openModal('WhatsAppSendComponent', params, { style: 'whatsapp-sharing-size' });
    this.opened.historyChanged();
  }

  protected async emailModal(): Promise<void> {
    const { db_id, title } = this.deal();
    const sent = await this.#navigation.openModal(
      'SendEmailComponent',
      { contact: this.contact(), deal: { db_key: db_id!, title } },
      LARGE,
    );
    // Closing the modal without a result leaves the history alone.
    if (sent) this.opened.historyChanged();
  }
}
