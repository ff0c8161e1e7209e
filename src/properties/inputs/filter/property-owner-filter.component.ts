/*
 * Connects a contact picker to the `owner` of a property search. A chosen contact is reduced to
 * the few values that the search keeps, and the picker shows what is read back from the search, so
 * there is no second state to keep in step.
 */
import { Component, computed, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { contactName } from '#contacts/contact';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { LinksComponent } from '#contacts/inputs/links.component';
import type { PropertySearch } from '../../property-search';

/** Filters by owner. */
@Component({
  selector: 'property-owner-filter',
  imports: [LinksComponent, TranslatePipe],
  template: `
    <links
      [class.has-owner]="!!owner()"
      [label]="'property-owner' | translate"
      [placeholder]="'name' | translate"
      [required]="false"
      [contactLink]="owner()"
      (linkSelected)="onAddOwner($event)"
      (linkRemoved)="onRemoveOwner()"
    />
  `,
})
export class PropertyOwnerFilterComponent {
  readonly search = model.required<PropertySearch>();

  readonly #owner = computed(() => this.search().owner);
  /**
   * An owner without a name is shown as none, even if it has an id.
   */
  protected readonly owner = computed(() => {
    const { name, profile_image_url } = this.#owner() ?? {};
    return name ? { name, profile_image_url } : null;
  });

  protected onAddOwner(contact: FoundContact): void {
    const { db_id: id, type, profile_image_url } = contact;
    this.search.update((search) => ({ ...search, owner: { id, type, profile_image_url, name: contactName(contact) } }));
  }

  protected onRemoveOwner(): void {
    // Takes the key out of the copy instead of setting it to undefined; the other filters stay.
    this.search.update(({ owner: _, ...search }) => search);
  }
}
