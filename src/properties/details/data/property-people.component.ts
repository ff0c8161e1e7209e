/*
 * Shows two kinds of people as rows of buttons: owners with their percentage, and linked contacts
 * or users with the type of link. Both components share their styles and the test for deleted
 * people, and both turn a press into navigation. Contacts open on the contacts page through a key
 * made of kind and code; users go to their own page by email. Before a push, the navigation is
 * asked to make room, and a refusal ends the action quietly.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { UserActions } from '#users/user-actions.service';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { PersonLinkComponent } from '#widgets/details/person-link.component';
import type { OwnerShare, PropertyContactLink } from '../../property';

/** Deleted contacts and users have a translation key as name. Other names aren't translated. */
const isGone = ({ name }: { name: string }): boolean => name === 'contact_not_found' || name === 'user_not_found';

/**
 * Shared by both components below. Bare element selectors are enough because Angular scopes
 * component styles to the component's own template, so other buttons on the page keep their
 * borders.
 */
const ROWS = `
  div {
    display: grid;
    grid-template-columns: minmax(0, 1fr);
    margin-block-start: 10px;
    border-block-start: 1px solid var(--line);
  }
  button {
    border: 0;
  }
  @media (min-width: 720px) {
    div {
      grid-template-columns: repeat(2, minmax(0, 1fr));
    }
  }
`;

/** The owners of a property and their shares. */
@Component({
  selector: 'property-owner',
  imports: [DetailsCardComponent, PersonLinkComponent, TranslatePipe],
  template: `
    <details-card [heading]="'owners' | translate">
      <div>
        @for (owner of owners(); track $index) {
          @let gone = isGone(owner);
          <button
            personLink
            [picture]="owner.profile_image_url"
            [letters]="owner.name"
            (click)="showContactDetails(owner)"
          >
            <b>{{ gone ? (owner.name | translate) : owner.name }}</b>
            <small>{{ 'property-owner' | translate }}, {{ owner.percentage }}%</small>
          </button>
        }
      </div>
    </details-card>
  `,
  styles: ROWS,
})
export class PropertyOwnerComponent {
  readonly owners = input.required<readonly OwnerShare[]>();
  /** The key of the property, whose readers may also open its owners. */
  readonly propertyID = input.required<string>();

  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  /**
   * Makes the module's function visible to the template, which translates the name only if it is a
   * key. A real name is shown exactly as stored.
   */
  protected readonly isGone = isGone;

  protected async showContactDetails({ type, code }: OwnerShare): Promise<void> {
    // The key below is built from the type, so a value outside these two would name no valid kind
    // of contact. The user gets a notice and nothing is opened.
    if (type !== 'person' && type !== 'organization') return this.#notices.error('error on get contact details');
    // The order matters: the push happens only after makeRoom has agreed. An owner of type
    // 'person' with code 12 is shown as "person-12". The property's key goes along because access
    // to the owner may come from access to the property.
    if (await this.#navigation.makeRoom())
      await this.#navigation.push('contacts-page', { show: `${type}-${code}`, propertyID: this.propertyID() });
  }
}

/** The contacts and users that are linked to a property. */
@Component({
  selector: 'property-links',
  imports: [DetailsCardComponent, PersonLinkComponent, TranslatePipe],
  template: `
    <details-card [heading]="'links' | translate">
      <div>
        @for (link of links(); track $index) {
          @let gone = isGone(link);
          <button
            personLink
            [picture]="link.profile_image_url"
            [letters]="link.name"
            (click)="showContactDetails(link)"
          >
            <b>{{ gone ? (link.name | translate) : link.name }}</b>
            <small>{{ link.link_type | translate }}</small>
          </button>
        }
      </div>
    </details-card>
  `,
  styles: ROWS,
})
export class PropertyLinksComponent {
  readonly links = input.required<readonly PropertyContactLink[]>();

  readonly #people = inject(UserActions);
  readonly #navigation = inject(Navigation);
  protected readonly isGone = isGone;

  protected async showContactDetails({ contact_type, contact_code, email = '' }: PropertyContactLink): Promise<void> {
    // Users aren't contacts, so this must come before the key is built; otherwise the fallback
    // below would treat a user as a person. A missing email becomes an empty string through the
    // default.
    if (contact_type === 'user') return this.#people.openUserPage(email);
    // Anything but an organization counts as a person here, unlike for owners, where an unknown
    // type is refused. Code 7 gives "organization-7" or "person-7".
    const show = `${contact_type === 'organization' ? contact_type : 'person'}-${contact_code}`;
    // No property key is passed, unlike for owners, so the contacts page gets only the contact to
    // show.
    if (await this.#navigation.makeRoom()) await this.#navigation.push('contacts-page', { show });
  }
}
