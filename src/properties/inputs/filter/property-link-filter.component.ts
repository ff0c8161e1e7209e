/*
 * Connects a contact picker and a role select to the `link` of a property search. Choosing a
 * contact writes a new link without a role, and the role select appears once the link has a name.
 * Each change goes through #put, which replaces the whole link in a copy of the search, so the
 * parent's two-way binding notices it.
 */
import { Component, computed, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { contactName } from '#contacts/contact';
import { ContactLinkTypeEnum } from '#contacts/contact-enums';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { LinksComponent } from '#contacts/inputs/links.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { getPropertyLinkTypes } from '../../property-link-types';
import type { PropertySearch } from '../../property-search';

/** Filters by a linked contact or user, optionally with a certain role. */
@Component({
  selector: 'property-link-filter',
  imports: [LinksComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <links
      [label]="'property_linked_person' | translate"
      [placeholder]="'name' | translate"
      [searchType]="anybody"
      [required]="false"
      [contactLink]="linked()"
      (linkSelected)="addLink($event)"
      (linkRemoved)="removeLink()"
    />
    @if (linked()) {
      <select-field
        clearable
        [label]="'property_linked_as' | translate"
        [items]="kinds"
        [value]="search().link?.link_type || null"
        (valueChange)="chooseKind($event ?? '')"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
  `,
})
export class PropertyLinkFilterComponent {
  readonly search = model.required<PropertySearch>();

  /**
   * Templates reach only members of the class, so the enum value is kept in one.
   */
  protected readonly anybody = ContactLinkTypeEnum.Link;
  protected readonly kinds = getPropertyLinkTypes();
  readonly #link = computed(() => this.search().link);
  /**
   * The name decides: the empty link left by removeLink counts as none, which also hides the role
   * select.
   */
  protected readonly linked = computed(() => {
    const { name, profile_image_url } = this.#link() ?? {};
    return name ? { name, profile_image_url } : null;
  });

  protected addLink(contact: FoundContact): void {
    const { db_id: contact_id, type: contact_type, profile_image_url } = contact;
    // The empty link_type drops the role chosen for the previous contact.
    this.#put({ contact_id, contact_type, name: contactName(contact), profile_image_url, link_type: '' });
  }

  protected removeLink(): void {
    this.#put({});
  }

  protected chooseKind(link_type: string): void {
    // Keeps the contact and changes its role alone. A cleared select arrives here as an empty
    // text.
    this.#put({ ...this.#link(), link_type });
  }

  #put(link: PropertySearch['link']): void {
    this.search.update((search) => ({ ...search, link }));
  }
}
