/*
 * Lists the contacts linked to this one as buttons that open the linked record. The three inputs
 * are filtered with isListed and merged into one list of rows, each with the destination that
 * targetOf works out for it. A click hands that destination to the navigation, while a row without
 * one stays visible but disabled. isListed is exported so that the parent can test for visible
 * links by the same rule.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type Destination, destination } from '#core/navigation/destination';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { PersonLinkComponent } from '#widgets/details/person-link.component';
import type { ContactLink } from '../../contact';
import { DetailsCardComponent } from '#widgets/details/details-card.component';

/** Removed links and links that aren't saved yet are hidden. */
export function isListed({ id, action }: ContactLink): boolean {
  // An entry with an id and no action is listed. The template also tracks the rows by this id, so
  // an entry without one could not be told apart from others like it.
  return !!id && action !== 'DELETE';
}

/** The server sends this key as the name of a deleted contact. */
const GONE = 'contact_not_found';

/** The persons and organizations linked to a contact. */
@Component({
  selector: 'contact-association',
  imports: [DetailsCardComponent, PersonLinkComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    <details-card [heading]="'links' | translate">
      <ul>
        @for (link of links(); track link.entry.id) {
          <li>
            <button
              personLink
              [picture]="link.entry.profile_image_url"
              [letters]="link.target && link.entry.name"
              [disabled]="!link.target"
              (click)="open(link.target!)"
            >
              @if (link.of) {
                <small>{{ link.entry.associate_type | translateKnown }} {{ 'of' | translate }}</small>
              }
              <b>{{ link.entry.name === gone ? (gone | translate) : link.entry.name }}</b>
              @if (!link.of) {
                <small>{{ link.entry.associate_type | translateKnown }}</small>
              }
            </button>
          </li>
        }
      </ul>
    </details-card>
  `,
  styles: `
    ul {
      margin: 8px 0 0;
      padding: 0;
      list-style: none;
    }
  `,
})
export class ContactAssociationComponent {
  readonly personsAssociated = input<readonly ContactLink[]>([]);
  readonly organizationsAssociated = input<readonly ContactLink[]>([]);
  /** Persons whose own records link to this contact. */
  readonly AssociatedWith = input<readonly ContactLink[]>([]);

  readonly #navigation = inject(Navigation);
  /**
   * Templates can read only class members, so the module constant is repeated here.
   */
  protected readonly gone = GONE;
  /**
   * The order of the three lists is the order on screen. The flag "of" turns the label round: the
   * type of the link then stands before the name, followed by the translated "of", and otherwise
   * it stands after the name.
   */
  protected readonly links = computed(() => [
    ...this.AssociatedWith()
      .filter(isListed)
      .map((entry) => ({ entry, of: true, target: targetOf(entry, 'person') })),
    ...this.personsAssociated()
      .filter(isListed)
      .map((entry) => ({ entry, of: false, target: targetOf(entry, 'person') })),
    ...this.organizationsAssociated()
      .filter(isListed)
      .map((entry) => ({ entry, of: false, target: targetOf(entry, 'organization') })),
  ]);

  /**
   * The template disables the button of a row without a target, so this gets a real destination.
   */
  protected open({ name, params }: Destination): void {
    void this.#navigation.push(name, params);
  }
}

/** The details screen of the linked contact; undefined if it was deleted. */
function targetOf({ code, name, type }: ContactLink, kind: 'person' | 'organization'): Destination | undefined {
  // Undefined disables the row's button. The name is compared as well, so a deleted contact gets
  // no target even if its code is still there.
  if (!code || name === GONE) return undefined;
  // Leads have their own page, so this check comes before the one that builds a contact address.
  if (type === 'lead') return destination('leads-page', { code });
  // The entry's own type "organization" outranks the list it came from: code 42 in a person list
  // gives "organization-42" with that type and "person-42" without it.
  return destination('contacts-page', { show: `${type === 'organization' ? type : kind}-${code}` });
}
