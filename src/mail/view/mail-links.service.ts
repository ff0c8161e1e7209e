/*
 * Runs the dialogs in which a user picks a contact or a deal for an e-mail, and returns the choice
 * for the caller to save. Choosing a contact starts with a menu that leads to a search or to a new
 * contact. Choosing a deal first counts the contact's deals to decide between the form and the
 * search. Undefined means that there is nothing to link.
 */
import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { ContactSummary } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { newContact } from '#contacts/form/new-contact';
import { withNames } from '#contacts/form/quick-contact';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { LARGE, LARGE_FORM, MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { DealService } from '#deals/deal.service';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { EmailDeal } from '../email';

/**
 * `chooseContact` compares the chosen name with `add_new_contact` and treats any other as a
 * search, so a third way would need its own branch there.
 */
const WAYS = [
  { name: 'link_to_existing_contact', icon: 'person', enabled: true },
  { name: 'add_new_contact', icon: 'person_add', enabled: true },
];

/** Lets the user choose or create the contact and the deal that an e-mail is linked to. */
@Injectable({ providedIn: 'root' })
export class MailLinks {
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);
  readonly #contacts = inject(ContactsService);
  readonly #deals = inject(DealService);
  readonly #connection = inject(ConnectionStatusService);

  /** Whether the deals of a contact are being read. */
  readonly loadingLinkDeals = signal(false);

  async chooseContact(
    { address, name = '' }: { address: string; name?: string | undefined },
    element: HTMLElement,
  ): Promise<{ db_id: string; contact_type: ContactKind } | undefined> {
    const way = await this.#navigation.openPopover(PopoverMenuComponent, { items: WAYS }, { element });
    if (!way) return undefined;
    const contact = await (way.name === 'add_new_contact' ? this.#add(address, name) : this.#search());
    return contact && { db_id: contact.db_id, contact_type: contact.type as ContactKind };
  }

  /**
   * Creates a deal if the contact has none. Opens nothing if the contact's deals can't be read, or if the user has left
   * the e-mail meanwhile.
   */
  async chooseDeal(contact: ContactSummary | null, isOpen: () => boolean): Promise<EmailDeal | undefined> {
    const whose = contact ? { contact_id: String(contact.db_id), contact_type: contact.type } : {};
    this.loadingLinkDeals.set(true);
    // A failed read becomes undefined, which differs from a count of 0, and the flag is reset
    // either way.
    const found = contact && (await firstValueFrom(this.#deals.searchDeals(whose)).catch(() => undefined));
    this.loadingLinkDeals.set(false);
    // Without a contact `found` is null, which is no failure. `isOpen` is asked after the read,
    // since the user may have moved on while it ran.
    if ((contact && !found) || !isOpen()) return undefined;
    const deal =
      contact && found?.count === 0
        ? await this.#navigation.openModal('DealFormComponent', { contact }, LARGE_FORM)
        : await this.#navigation.openModal('DealSearchComponent', { ...whose, showAddButton: true }, LARGE);
    return deal && { db_key: deal.db_key, title: deal.title };
  }

  async #search(): Promise<{ db_id: string; type: string } | undefined> {
    const found = await this.#navigation.openModal('SearchModalComponent', {}, MEDIUM);
    // The modal may return one contact or a list, and `flat` turns both into a list. If it was
    // closed, the first entry is undefined.
    return [found].flat()[0];
  }

  async #add(email: string, name: string): Promise<{ db_id: string; type: string } | undefined> {
    // Stops before the lookup, whose failure would otherwise look like an unknown address and open
    // the form.
    if (!this.#connection.online()) {
      this.#notices.error('must_be_conected_to_take_action');
      return undefined;
    }
    const known = await this.#dialogs.during(
      firstValueFrom(this.#contacts.contactExists('email', email)).catch(() => undefined),
    );
    if (!known?.contact) {
      // A name with an `@` is taken for an address, so the form then starts without a name.
      const { firstname, lastname } = withNames(newContact('person'), name.includes('@') ? '' : name.trim());
      return this.#navigation.openModal('PersonAddModalComponent', { email, firstname, lastname }, LARGE_FORM);
    }
    this.#notices.show('email_linked_to_contact');
    return known.contact;
  }
}
