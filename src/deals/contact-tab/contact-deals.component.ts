/*
 * Collects what connects a contact with deals: the deals themselves, reserves, properties and the
 * managers who share the contact. One key, derived from the contact, drives the search for deals,
 * the parent of the reserves and the reset of their flag. For a contact made on the device, the
 * key may come from the stored copy, which is looked up first. The properties are handed in by the
 * parent, and the managers are taken from the contact. All four lists together decide whether the
 * tab counts as empty.
 */
import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import type { Contact, ContactProperty } from '#contacts/contact';
import { ContactsService } from '#contacts/contacts.service';
import { NO_PICTURE, showAnother } from '#core/files/picture-size';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { Reading } from '#core/requests/reading';
import { prepareSafeUrl } from '#core/utils/app-utils';
import { addressLine } from '#properties/address-line';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ProgressRingComponent } from '#widgets/display/progress-ring.component';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { ViewMoreComponent } from '#widgets/display/view-more.component';
import { DealService } from '../deal.service';
import { ContactManagerComponent } from './contact-manager.component';
import { dealProgress } from '../inputs/stage-percentage';

/**
 * The db_id of a contact that has no key from the server yet.
 */
const UNSENT = '0';

/** The "performance" tab of a contact: deals, reserves, properties, and the users with whom it is shared. */
@Component({
  selector: 'contact-deals',
  imports: [
    ContactManagerComponent,
    DetailsCardComponent,
    ItemEmptyMessageComponent,
    ProgressRingComponent,
    RegisteredBlockComponent,
    TranslatePipe,
    ValueFormatPipe,
    ViewMoreComponent,
  ],
  templateUrl: './contact-deals.component.html',
  styleUrls: ['./rows.css', './contact-deals.component.css'],
})
export class ContactDealsComponent {
  readonly contact = input.required<Contact>();
  /** "revision" for a state from the history. */
  readonly contactType = input.required<string>();
  readonly properties = input<readonly ContactProperty[]>();
  /** Emits the key of the deal to open. */
  readonly showDealDetails = output<string>();

  readonly #service = inject(DealService);
  readonly #contacts = inject(ContactsService);
  readonly #navigation = inject(Navigation);

  protected readonly setProgress = dealProgress;
  protected readonly showAnother = showAnother;
  /** A contact made on the device may have been uploaded since it was opened. */
  readonly #stored = rxResource({
    // Undefined parameters keep the resource idle, so nothing is looked up for contacts that have
    // a server key or lack a local _id.
    params: () => (this.contact().db_id === UNSENT && this.contact()._id ? this.contact() : undefined),
    stream: ({ params }) => this.#contacts.getContactLocal(params._id!, params.type),
  });
  /**
   * The server's key of the contact; undefined for leads, which have neither deals nor reserves, and for contacts that
   * aren't uploaded yet.
   */
  readonly #key = computed(() => {
    // The stored copy wins once it's found. While the lookup is idle, running or failed, or if it
    // finds nothing, the contact passed in is used.
    const { db_id } = (this.#stored.hasValue() && this.#stored.value()) || this.contact();
    // If the contact was opened with "0" and its stored copy now has "812", the key becomes "812"
    // and the readings that depend on it follow. A lead gets no key whatever its db_id is.
    return this.contact().type === 'lead' || db_id === UNSENT ? undefined : String(db_id);
  });
  readonly #type = computed(() => this.contact().type);
  /**
   * Asks for deals of every status and pipeline type, since the tab isn't tied to one board. The
   * key and type are declared above because class fields are initialised in order and the key is
   * passed on at once.
   */
  protected readonly found = new Reading(
    (contact_id) =>
      this.#service
        .searchDeals({
          contact_id,
          contact_type: this.#type(),
          status: 'all',
          pipeline_type: 'all',
          with_participant: true,
        })
        .pipe(map(({ deals }) => deals)),
    this.#key,
  );
  /** Users who may not see deals, or may not any more, get no error message. */
  readonly #isForbidden = computed(() => this.found.failure()?.status === 403);
  /**
   * When access is refused, deals read earlier are hidden too, not just the error.
   */
  protected readonly deals = computed(() => (this.#isForbidden() ? [] : (this.found.value() ?? [])));
  protected readonly failed = computed(() => !!this.found.failure() && !this.#isForbidden());
  protected readonly reserves = computed(() => {
    const registerId = this.#key();
    return registerId ? { parentType: 'contact' as const, registerId, contactType: this.#type() } : undefined;
  });
  /**
   * Goes back to false when the key changes, so that the reserves of the previous contact don't
   * keep the tab from counting as empty. The reserves block reports again through the callback
   * below.
   */
  protected readonly hasReserves = linkedSignal({ source: this.#key, computation: () => false });
  protected readonly reserveOutputs = { hasReserves: (has: boolean): void => this.hasReserves.set(has) };
  /**
   * A writable copy: it can be changed here without touching the contact, and starts afresh when
   * another contact is passed in. Managers marked for deletion are left out from the start.
   */
  protected readonly managers = linkedSignal(() =>
    this.contact().managers_shared.filter(({ action }) => action !== 'DELETE'),
  );
  /** Unfolded lists stay so when another contact is chosen. */
  protected readonly dealsCollapsed = signal(true);
  protected readonly managersCollapsed = signal(true);
  /**
   * Reserves count only after their block has reported them; until then a contact with nothing
   * else counts as empty.
   */
  protected readonly isEmpty = computed(
    () => !(this.deals().length || this.hasReserves() || this.properties()?.length || this.managers().length),
  );

  constructor() {
    // Deals may have changed on the screen opened from here, so they are read again on return. The
    // subscription is made in the constructor because takeUntilDestroyed without an argument needs
    // an injection context.
    inject(Screen)
      .shownAgain.pipe(takeUntilDestroyed())
      .subscribe(() => void this.found.again());
  }

  protected photoOf({ cover_photo }: ContactProperty): string {
    return cover_photo?.url ? prepareSafeUrl(cover_photo.url) : NO_PICTURE;
  }

  protected placeOf({ address = '', address_complement = '', neighborhood, city }: ContactProperty): string {
    // Empty parts are dropped, so a property without a neighborhood gives the address line and the
    // city with a single " - " between them.
    return [addressLine({ address, address_complement }), neighborhood, city].filter(Boolean).join(' - ');
  }

  protected markOf({ active, status }: ContactProperty): string {
    // Inactive wins over the status: an inactive property with the status "available" is still
    // marked "inactive". Only an explicit false counts, so a property without the field is judged
    // by its status.
    return active === false ? 'inactive' : status === 'available' ? 'available' : 'unavailable';
  }

  protected showPropertyDetail({ code, database, db_id }: ContactProperty): void {
    // The database is passed only if the property names one, so the parameter is absent rather
    // than empty.
    void this.#navigation.push('properties-page', { code, propertyDbId: db_id, ...(database && { database }) });
  }
}
