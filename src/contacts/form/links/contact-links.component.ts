/*
 * Edits the links of a contact directly in the field tree that the parent passes in. The rows are
 * drawn from that tree, so adding, choosing and removing just write to it and the template
 * follows. Entries marked DELETE get no row but still occupy their place in the array. The
 * relationships on offer depend on the current user's account type and on the kind of contact
 * being edited.
 */
import { Component, computed, inject, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { ContactLink } from '../../contact';
import { type ContactKind, ContactLinkTypeEnum } from '../../contact-enums';
import type { FoundContact } from '../../inputs/found-contact.component';
import { LinksComponent } from '../../inputs/links.component';
import { associationKinds } from './association-kinds';
import { withoutEntry } from '../contact-changes';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';

/** Links to other contacts, each with its relationship. */
@Component({
  selector: 'contact-links',
  imports: [FormField, FormSectionComponent, LinksComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <form-section class="links-container" heading="links" action="add" (act)="addAssociation()">
      @for (link of links(); track link) {
        @if (link().value(); as entry) {
          @if (entry.action !== 'DELETE') {
            <div class="link-item-list">
              <links
                notFoundOptionCaption="quick_contact_create"
                requiredText="required"
                [label]="'contact' | translate"
                [searchType]="searchType"
                [contactType]="type() === 'organization' ? 'person' : undefined"
                [contactLink]="entry"
                [removeLink]="false"
                (linkSelected)="choose(link, $event)"
              />
              <select-field
                [label]="'associate_type' | translate"
                [items]="kinds()"
                [formField]="$any(link.associate_type)"
              />
              <button
                type="button"
                class="icon-button"
                [attr.aria-label]="('remove' | translate) + ' ' + (entry.name ?? '')"
                (click)="remove($index)"
              >
                <i class="icon" aria-hidden="true">remove_circle_outline</i>
              </button>
            </div>
          }
        }
      }
    </form-section>
  `,
  styles: `
    .link-item-list {
      display: grid;
      grid-template-columns: minmax(0, 3fr) minmax(0, 2fr) auto;
      align-items: start;
      gap: 12px;
    }
    .icon-button {
      margin-block-start: calc((var(--field-height) - var(--button)) / 2);
    }
    @media (max-width: 719px) {
      .link-item-list {
        grid-template-columns: minmax(0, 1fr) auto;
        gap: 8px 4px;
      }
      links {
        grid-column: 1 / -1;
      }
    }
  `,
})
export class ContactLinksComponent {
  readonly links = input.required<FieldTree<ContactLink[]>>();
  readonly type = input.required<ContactKind>();

  readonly #user = inject(CurrentUserService).user;
  protected readonly searchType = ContactLinkTypeEnum.Contact;
  /**
   * Computed again when the user or the kind of contact changes. For "saas" and an organization
   * the list starts with "partner"; for "saas" and a person it starts with the access entry.
   */
  protected readonly kinds = computed(() => associationKinds(getAccountType(this.#user()?.profile), this.type()));

  protected addAssociation(): void {
    // The new entry has no contact yet, just an empty relationship to fill in. A new array is
    // built because a signal that gets the same array back sees no change.
    this.links()().value.update((links) => [...links, { action: 'POST', associate_type: '' }]);
  }

  protected remove(index: number): void {
    // The index comes from the template's loop over the whole array, hidden entries included. With
    // a DELETE entry at 0, the first visible row passes 1, so it must be applied to the unfiltered
    // array.
    this.links()().value.update((links) => withoutEntry(links, index));
  }

  protected choose(
    link: FieldTree<ContactLink>,
    { db_id, code = '', type, name, fullname, profile_image_url }: FoundContact,
  ): void {
    // One id fills four fields of the link. `||` lets an empty `fullname` fall through as well:
    // `fullname` "" with `name` "Ana" gives "Ana".
    const chosen = {
      db_id,
      db_key: db_id,
      contact_id: db_id,
      person_id: db_id,
      code,
      type: type as ContactKind,
      name: fullname || name || '',
    };
    // The old entry is spread first, so what the choice doesn't set, such as the relationship,
    // survives a change of contact. The picture is written even when there is none, or the one of
    // the previous contact would stay.
    link().value.update((entry) => ({ ...entry, ...chosen, profile_image_url: profile_image_url ?? null }));
  }
}
