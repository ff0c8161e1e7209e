/*
 * Cuts one contact into the parts that the cards of the tab show: personal fields, social
 * networks, links and bank accounts. The contact type decides which fields and which link lists
 * are read, and entries marked as deleted do not count as links or accounts. All of this is
 * computed from the inputs, so a new contact updates every part. Changed switches are passed on to
 * the parent, and nothing is saved here.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { ParametersService } from '#core/agency/parameters.service';
import type { CustomField } from '#core/fields/custom-field';
import type { PermissionEntry } from '#core/permissions/permission-store.service';
import { HasFilledFieldsPipe } from '#core/pipes/has-filled-fields.pipe';
import type { SocialNetworkEntry } from '#core/utils/contact-entries';
import type { Contact } from '../../contact';
import { hasRoom } from '#widgets/details/has-room';
import { ContactAddressComponent } from './contact-address.component';
import { ContactAssociationComponent, isListed } from './contact-association.component';
import { ContactBanksComponent } from './contact-banks.component';
import { ContactCareComponent } from './contact-care.component';
import { ContactDetailsComponent } from './contact-details.component';
import { ContactTagsComponent } from './contact-tags.component';
import { PersonalDataComponent } from './personal-data.component';

/** The "data" tab: cards with all fields of a contact. Empty cards are hidden. */
@Component({
  selector: 'contact-data',
  imports: [
    ContactAddressComponent,
    ContactAssociationComponent,
    ContactBanksComponent,
    ContactCareComponent,
    ContactDetailsComponent,
    ContactTagsComponent,
    HasFilledFieldsPipe,
    PersonalDataComponent,
  ],
  templateUrl: './contact-data.component.html',
  styleUrl: './contact-data.component.css',
  host: { '[class.wide]': 'wide()' },
})
export class ContactDataComponent {
  readonly contact = input.required<Contact>();
  /** "person", "organization" or "lead". */
  readonly contactType = input.required<string>();
  readonly accessLevel = input<PermissionEntry>();
  /** Set for a revision from the history. */
  readonly readonly = input(false);
  /** Emits the changed switches. The details save them. */
  readonly switched = output<Partial<Contact>>();

  protected readonly currencyCode = inject(ParametersService).getCurrencyCode();
  /**
   * Sets the class "wide" on the host element, through the host binding above.
   */
  protected readonly wide = hasRoom(800);

  protected readonly isOrganization = computed(() => this.contactType() === 'organization');
  /**
   * An organization reads "group_company_data", while persons and leads both read
   * "group_personal". A missing group gives an empty list, so callers need no null check.
   */
  protected readonly personalData = computed(
    () => this.contact().fields?.[this.isOrganization() ? 'group_company_data' : 'group_personal'] ?? [],
  );
  /**
   * Two levels are flattened: first the rows into fields, then each field's own list of entries.
   * Two fields, one with two entries and one with null, give two entries.
   */
  protected readonly socialNetwork = computed(() => {
    const fields: CustomField[] = this.contact().fields?.['social_network']?.flat() ?? [];
    return fields.flatMap(({ value }) => (value as SocialNetworkEntry[] | null) ?? []);
  });
  /**
   * Uses the same test as the links card, so a contact whose links are all removed or unsaved
   * counts as having none.
   */
  protected readonly hasAssociation = computed(() => {
    const { persons, persons_associated, organizations_associated, associated_with } = this.contact();
    // An organization keeps its linked contacts in one list. For the other types three lists are
    // joined, and all three must be arrays, since spreading null would throw.
    const linked = this.isOrganization()
      ? persons
      : [...persons_associated, ...organizations_associated, ...associated_with];
    return linked.some(isListed);
  });
  /** The device's copy keeps a removed account until the server has deleted it. */
  protected readonly accounts = computed(() => this.contact().bank_data.filter(({ action }) => action !== 'DELETE'));
}
