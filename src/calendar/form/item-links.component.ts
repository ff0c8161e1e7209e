/*
 * Keeps a draft's contact, guests, records and responsible user in one two-way `item` model. Each
 * search handler awaits a picker from `ItemPickers` and leaves the draft alone when nothing comes
 * back. Otherwise it passes a function to `item.update`, so the change applies to the draft as it
 * is after the picker closes, not as it was when it opened. The computed lists follow from the
 * same draft, so the handlers never set them.
 */
import { Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { agreementRights } from '#core/user/agreement-rights';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { isMeeting } from '../appointment-kinds';
import type { CalendarLink } from '../calendar-item';
import { CalendarRights } from '../calendar-rights.service';
import { LINK_ICONS } from '../item-look';
import { IconRowComponent } from '../icon-row.component';
import { type Draft, linkTo, withContact, withGuest, withLink } from './item-draft';
import { ItemPickers } from './item-pickers.service';
import { ItemPropertiesComponent } from './item-properties.component';
import { UNSENT } from './item-requests.service';
import { RemoveButtonComponent } from './remove-button.component';

type LinkType = CalendarLink['type'];
/** What the form's opener has set, and the user can't change. */
export type Given = Record<'contact' | LinkType, boolean>;

/** The item's contact, guests, records and responsible user. Projected content appears below the contact. */
@Component({
  selector: 'item-links',
  imports: [ItemPropertiesComponent, IconRowComponent, ProfileImageComponent, RemoveButtonComponent, TranslatePipe],
  templateUrl: './item-links.component.html',
})
export class ItemLinksComponent {
  protected readonly hasProperties = hasProperties;
  readonly item = model.required<Draft>();
  readonly given = input.required<Given>();
  readonly accountType = input('');
  /** Whether to offer guests: only when there is a channel to notify them. */
  readonly invites = input(false);
  readonly contactPicked = output<void>();

  readonly #pickers = inject(ItemPickers);
  readonly #rights = inject(CalendarRights);
  readonly #mayReadAgreements = agreementRights().read;
  readonly #texts = inject(TranslateUtils);
  readonly #notices = inject(NoticeService);

  /**
   * For other types the guests are only hidden: this leaves them in the draft, and they show again
   * if the type becomes a meeting again.
   */
  protected readonly guests = computed(() => (isMeeting(this.item().type) ? this.item().guests : []));
  /** The records that the item has or can get. It belongs to a lease or to a contract, never to both. */
  protected readonly records = computed(() => {
    const getLink = (type: LinkType): CalendarLink | undefined => this.item().links.find((link) => link.type === type);
    const offered: [LinkType, boolean][] = [
      ['Deal', true],
      ['Lease', this.#mayReadAgreements() && hasProperties(this.accountType()) && !getLink('Contract')],
      ['Contract', this.#mayReadAgreements() && !getLink('Lease')],
    ];
    // A linked record stays listed even when its type is not offered, for example because the user
    // may not read agreements. With a contract linked and agreements readable, the rows are Deal
    // and Contract; the lease is left out until that link is removed.
    return offered
      .filter(([type, isOffered]) => getLink(type) || isOffered)
      .map(([type]) => ({ type, icon: LINK_ICONS[type], link: getLink(type), ask: `link_${type.toLowerCase()}` }));
  });

  protected async searchContact(): Promise<void> {
    const contact = await this.#pickers.contact();
    if (!contact) return;
    this.item.update((item) => withContact(item, contact));
    // Comes after the update, so a listener already finds the new contact in `item`. Only a direct
    // search emits it, not a contact that arrives with a record.
    this.contactPicked.emit();
  }

  protected removeContact(): void {
    this.item.update((item) => withContact(item, null));
  }

  protected async searchGuest(): Promise<void> {
    const guest = await this.#pickers.contact();
    // A guest needs a server key at once. `searchContact` does accept an unsent contact, because
    // `ItemRequests` looks up its key when the form is saved.
    if (guest?.db_id === UNSENT) this.#notices.error('contact_not_sync');
    else if (guest) this.item.update((item) => withGuest(item, guest));
  }

  protected removeGuest(index: number): void {
    this.item.update((item) => ({ ...item, guests: item.guests.toSpliced(index, 1) }));
  }

  protected async searchRecord(type: LinkType): Promise<void> {
    const picked = await this.#pickers.record(type, this.item());
    if (!picked) return;
    const link = linkTo(type, picked.record, (key) => this.#texts.getTranslation(key));
    // The contact and the link change in one update. A picked record without a contact keeps the
    // one that the item has.
    this.item.update((item) => withLink(picked.contact ? withContact(item, picked.contact) : item, type, link));
  }

  protected removeRecord(type: LinkType): void {
    this.item.update((item) => withLink(item, type, undefined));
  }

  protected async searchUser({ currentTarget }: Event): Promise<void> {
    // The list offers only users on whose calendar the current user may write.
    const user = await this.#pickers.user(currentTarget as Element, (uid) => this.#rights.onCalendar(uid).write);
    if (user) this.item.update((item) => ({ ...item, user }));
  }

  protected removeUser(): void {
    this.item.update((item) => ({ ...item, user: null }));
  }
}
