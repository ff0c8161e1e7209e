/*
 * Leads from an item's details to the contact, property, deal, lease, contract or user that it
 * names, and opens the visit term form and the map. Where a page needs a code or nickname that the
 * item lacks, the record is read first, and a failed read ends in a notice. Before pushing a page,
 * the methods wait for `#makeRoom` and stop when it refuses. The details component provides this
 * service itself, so each open details screen has its own instance, with that screen and its
 * lifetime.
 */
import { DestroyRef, inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { PlatformService } from '#core/environment/platform.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { agreementRights } from '#core/user/agreement-rights';
import { CurrentUserService } from '#core/user/current-user.service';
import { DocumentRights } from '#documents/document-rights';
import { routeAddress } from '#core/places/map-addresses';
import { LeaseService } from '#leases/lease.service';
import { Device } from '#platform/device/device';
import type { CalendarItem, CalendarLink, CalendarParent, CalendarProperty } from '../calendar-item';

/** Opens the records that an item's details name. */
@Injectable()
export class ItemTargets {
  readonly #navigation = inject(Navigation);
  readonly #life = inject(DestroyRef);
  readonly #screen = inject(Screen);
  readonly #contacts = inject(ContactsService);
  readonly #leases = inject(LeaseService);
  readonly #users = inject(CurrentUserService);
  readonly #notices = inject(NoticeService);
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);
  readonly #texts = inject(TranslateUtils);
  readonly #documents = inject(DocumentRights);
  readonly #mayReadAgreements = agreementRights().read;

  mayWriteVisitTerm(): boolean {
    return this.#documents.on().write;
  }

  /** Contracts can only be opened by their code. */
  leadsOn({ type, link_code }: CalendarLink): boolean {
    // A deal needs no right here. A lease needs the right to read agreements, and a contract needs
    // both that right and a code.
    return type === 'Deal' || (this.#mayReadAgreements() && (type === 'Lease' || !!link_code));
  }

  async openContact({ db_id, type, code: known }: CalendarParent): Promise<void> {
    const kind = type.toLowerCase() as ContactKind;
    // Guests have no code.
    const code = known ?? (await this.#codeOf(db_id, kind));
    // The details may have been closed during the lookup; then neither a page nor a notice should
    // appear.
    if (this.#life.destroyed) return;
    if (!code) return this.#notices.error('contact_get_error');
    if (!(await this.#makeRoom())) return;
    // Leads have a page of their own. Other contacts share one that is addressed by kind and code:
    // type "Person" with code "12" gives "person-12".
    if (kind === 'lead') await this.#navigation.push('leads-page', { code, leadId: db_id });
    else await this.#navigation.push('contacts-page', { show: `${kind}-${code}`, contactId: db_id });
  }

  async openPropertyDetails({ code, db_id }: CalendarProperty): Promise<void> {
    if (await this.#makeRoom()) await this.#navigation.push('properties-page', { code, propertyDbId: db_id });
  }

  async showDetails({ type, link_id, link_code = '' }: CalendarLink): Promise<void> {
    // The link carries the lease's id, but the page is opened by code, so the lease is read first.
    if (type === 'Lease') return this.#openLease(link_id);
    if (!(await this.#makeRoom())) return;
    if (type === 'Deal') await this.#navigation.push('deal/details', { deal_id: link_id });
    else await this.#navigation.push('contracts-page', { code: link_code });
  }

  async openUserProfile(user: NonNullable<CalendarItem['user']>): Promise<void> {
    // The profile page is addressed by nickname. A failed read becomes null and ends in the same
    // notice as a profile without one.
    const profile = user.nickname ? user : await firstValueFrom(this.#users.getProfileById(user.uid)).catch(() => null);
    if (this.#life.destroyed) return;
    if (!profile?.nickname) return this.#notices.error('user_not_found');
    if (await this.#makeRoom()) await this.#navigation.push('user-profile', { nickname: profile.nickname });
  }

  /**
   * Opens above the details, so it needs no `#makeRoom`. Without a contact, the name is the
   * translated term alone and the `contact` field is left out.
   */
  async openVisitTerm({ db_id, title, properties, initial_date, final_date, parent }: CalendarItem): Promise<void> {
    await this.#navigation.openModal(
      'DocumentFormComponent',
      {
        documentType: 'notify_signers',
        name: [this.#texts.getTranslation('visit_term'), parent?.name].filter(Boolean).join(' - '),
        visit: { db_id: String(db_id), title, properties, initial_date, final_date },
        ...(parent && { contact: parent }),
      },
      LARGE_FORM,
    );
  }

  openMaps({ latitude, longitude }: Pick<CalendarProperty, 'latitude' | 'longitude'>): void {
    const position = { latitude: Number(latitude), longitude: Number(longitude) };
    // Counts only in the installed app; a browser on iOS gets the "browser" address like any
    // other.
    const system = this.#platform.is('ios') ? 'ios' : 'android';
    this.#device.openInSystem(routeAddress(position, this.#platform.isInstalledApp ? system : 'browser'));
  }

  async #openLease(key: string): Promise<void> {
    const lease = await firstValueFrom(this.#leases.getContract(key)).catch(() => undefined);
    if (this.#life.destroyed) return;
    if (!lease?.code) return this.#notices.error('lease_get_error');
    if (await this.#makeRoom()) await this.#navigation.push('leases-page', { code: lease.code });
  }

  /**
   * A failed read gives undefined, just like a contact without a code, and `openContact` tells the
   * user in both cases.
   */
  async #codeOf(db_id: string, kind: ContactKind): Promise<string | undefined> {
    const opened = await firstValueFrom(this.#contacts.getContact('', '', db_id, kind)).catch(() => undefined);
    return opened?.contact.code;
  }

  /**
   * Callers finish their lookups first, so a record that can't be read leaves the details open.
   * They may push a page only when this resolves with true.
   */
  async #makeRoom(): Promise<boolean> {
    // After a change, `mayClose` closes the details with a result, so that their opener reads the item again.
    await this.#screen.mayClose?.();
    return this.#navigation.makeRoom();
  }
}
