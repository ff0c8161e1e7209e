/*
 * Edits a list of people linked to a property, one row each with a contact and a role. Rows have
 * no identity of their own: the template passes the row's index to every handler, which replaces
 * the form's array with a changed copy. Removing the contact within a row empties that row, while
 * the button beside it deletes the row.
 */
import { Component, computed, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { contactName } from '#contacts/contact';
import { ContactLinkTypeEnum } from '#contacts/contact-enums';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { LinksComponent } from '#contacts/inputs/links.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { PropertyContactLink } from '../../property';
import { getPropertyLinkTypes } from '../../property-link-types';

/**
 * The blank row. It is copied on each use, so that rows don't share one object.
 */
const NOBODY: PropertyContactLink = { contact_id: null, contact_type: '', name: '', link_type: '' };

/** The users and contacts linked to the property. */
@Component({
  selector: 'property-contact-links',
  imports: [FormSectionComponent, LinksComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <form-section heading="filter-other-links" action="add" (act)="addLink()">
      @for (link of links()().value(); track $index) {
        <div class="contact-row">
          <links
            notFoundOptionCaption="quick_contact_create"
            [label]="'contact' | translate"
            [searchType]="linkType"
            [contactLink]="{ name: link.name, profile_image_url: link.profile_image_url }"
            (linkSelected)="linkSelected($event, $index)"
            (linkRemoved)="onLinkRemoved($index)"
          />
          <select-field
            required
            [label]="'property_link_role' | translate"
            [placeholder]="'link' | translate"
            [items]="roles()"
            [value]="link.link_type"
            (chosen)="change($index, { link_type: $event.name })"
          />
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="'property_link_remove' | translate"
            (click)="removeLink($index)"
          >
            <i class="icon" aria-hidden="true">remove_circle_outline</i>
          </button>
        </div>
      }
    </form-section>
  `,
  styleUrl: '../../inputs/contact-rows.css',
})
export class PropertyContactLinksComponent {
  readonly links = input.required<FieldTree<PropertyContactLink[]>>();
  readonly building = input(false);

  protected readonly linkType = ContactLinkTypeEnum.Link;
  /**
   * A building offers two roles only, the condo manager and the listing broker.
   */
  protected readonly roles = computed(() =>
    getPropertyLinkTypes().filter(
      ({ name }) => !this.building() || name === 'condo manager' || name === 'listing broker',
    ),
  );

  protected addLink(): void {
    this.links()().value.update((links) => [...links, { ...NOBODY }]);
  }

  protected removeLink(index: number): void {
    // The array is copied rather than changed in place, because a signal that gets the same array
    // back doesn't notify its readers.
    this.links()().value.update((links) => links.toSpliced(index, 1));
  }

  protected linkSelected(contact: FoundContact, index: number): void {
    // A contact without an image gives null, which overwrites the image of the person chosen
    // before in this row.
    const { db_id: contact_id, type: contact_type, profile_image_url = null } = contact;
    // The role isn't among the changes, so a role chosen before the contact is kept.
    this.change(index, { contact_id, contact_type, name: contactName(contact), profile_image_url });
  }

  protected onLinkRemoved(index: number): void {
    // The row stays in its place for another choice, but its role is cleared along with the
    // contact.
    this.links()().value.update((links) => links.with(index, { ...NOBODY }));
  }

  protected change(index: number, changes: Partial<PropertyContactLink>): void {
    // The index must belong to an existing row, since with() throws a RangeError beyond the end of
    // the array.
    this.links()().value.update((links) => links.with(index, { ...links[index]!, ...changes }));
  }
}
