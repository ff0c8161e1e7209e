/*
 * Lays out one agency from top to bottom: logo with name and address, description, cities, contact
 * entries and users. It keeps no state and makes no requests; the agency and the viewing user's
 * profile come in as inputs and are passed on to the child components. Description, cities and
 * users are left out when empty. An empty list of cities joins to an empty string, which counts as
 * false in the template just as a missing list does.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { RealEstate } from '#core/agency/real-estate';
import { pictureAt } from '#core/files/picture-size';
import type { UserProfile } from '#core/user/user-profile';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { ActingCitiesComponent } from './acting-cities.component';
import { addressLine } from './agency-lines';
import { ContactEntriesComponent } from './contact-entries.component';
import { RealEstateUsersComponent } from './real-estate-users.component';

/** An agency as its partners see it. */
@Component({
  selector: 'real-estate-details',
  imports: [
    ActingCitiesComponent,
    ContactEntriesComponent,
    ProfileImageComponent,
    RealEstateUsersComponent,
    SeparateLineComponent,
    TranslatePipe,
  ],
  template: `
    @let agency = realEstate();
    <div class="identity">
      <profile-image
        [profileImageUrl]="pictureAt(agency.logotype_image_url, 56)"
        [letterProfileImage]="agency.trade_mark?.charAt(0)"
      />
      <div>
        <h2>{{ agency.trade_mark }}</h2>
        <p>{{ addressLine(agency) }}</p>
      </div>
    </div>
    @if (agency.description) {
      <section>
        <h3>{{ 'description' | translate }}</h3>
        <p class="description">{{ agency.description }}</p>
      </section>
    }
    @if (agency.cities?.join(', '); as cities) {
      <acting-cities [cities]="cities" />
    }
    <separate-line />
    <section>
      <h3>{{ 'contact' | translate }}</h3>
      <contact-entries [owner]="agency" />
    </section>
    <separate-line />
    @if (agency.users?.length) {
      <section>
        <h3>{{ 'users' | translate }}</h3>
        <real-estate-users [users]="agency.users!" [userCurrent]="userProfile()" />
      </section>
    }
  `,
  styleUrl: './about.css',
  styles: `
    :host {
      padding: 20px 16px 12px;
      background: var(--card);
    }
    .identity {
      --size: 56px;
      display: flex;
      align-items: center;
      gap: 16px;
    }
    h2 {
      margin: 0;
      font-size: 20px;
    }
    .identity p {
      color: var(--ink-second);
    }
    separate-line,
    real-estate-users {
      margin-inline: -16px;
    }
    @media (min-width: 720px) {
      contact-entries {
        --social-column: auto;
        grid-template-columns: 1fr 1fr;
      }
    }
  `,
})
export class RealEstateDetailsComponent {
  /**
   * The template reads this once into a local name, agency. Its trade_mark may be missing, in
   * which case no letter is passed to the profile image.
   */
  readonly realEstate = input.required<RealEstate>();
  /**
   * Only passed on to the list of users, which compares its uid with each row to find the viewer's
   * own. Without a profile no row is marked as the viewer.
   */
  readonly userProfile = input<UserProfile>();

  /**
   * An imported function is out of reach for a template, which sees only members of the class, so
   * this one and the next are held as fields.
   */
  protected readonly addressLine = addressLine;
  protected readonly pictureAt = pictureAt;
}
