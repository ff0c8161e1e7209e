/*
 * Lists matches of a property and a contact, and turns a click on either side into a call on
 * CardTargets that opens that record. The matches come from DashboardService through cardData, and
 * home-card, the note and the list all read the same data object. An empty result, or one whose
 * matches were all filtered out, gives no note and the empty message in place of the list. The
 * price under a property is its sale value, with the rental value standing in when that is missing
 * or zero: 0 for sale and 1500 for rent shows 1500.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ViewMoreComponent } from '#widgets/display/view-more.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { DashboardService } from '../../dashboard.service';
import { cardData, newDay } from '../card-data';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { CardTargets } from './parts/card-targets.service';

/** New properties, each with a contact who is looking for a similar one. */
@Component({
  selector: 'radar-card',
  imports: [
    CardEmptyComponent,
    HomeCardComponent,
    ProfileImageComponent,
    TranslatePipe,
    ValueFormatPipe,
    ViewMoreComponent,
  ],
  template: `
    @let propertyMatchs = data.value() ?? [];
    <home-card
      name="radar"
      [data]="data"
      [note]="propertyMatchs.length ? ('arrived_properties_match' | translate) : ''"
    >
      @if (propertyMatchs.length) {
        <view-more #more [items]="propertyMatchs" [limit]="5">
          <ul>
            @for (match of more.shown(); track $index) {
              @let property = match.property;
              <li>
                <button type="button" class="entry" (click)="targets.openPropertyDetail(property)">
                  <profile-image [isProperty]="true" [profileImageUrl]="property.cover_photo?.url" />
                  <span class="words">
                    <b>{{ property.neighborhood || property.code }}</b>
                    <small>{{ property.sale_value || property.rental_value | valueFormat: 'currency' }}</small>
                  </span>
                </button>
                <i class="icon" aria-hidden="true">sync_alt</i>
                <button type="button" class="entry" (click)="targets.openContactDetail(match.contact)">
                  <span class="words">
                    <b>{{ match.contact.name }}</b>
                    <small>{{ match.deal?.title }}</small>
                  </span>
                </button>
              </li>
            }
          </ul>
        </view-more>
      } @else {
        <card-empty icon="travel_explore" message="radar_no_match" hint="radar_empty" />
      }
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    li {
      display: grid;
      grid-template-columns: minmax(0, 6fr) auto minmax(0, 5fr);
      align-items: center;
    }
    .entry:first-child {
      padding-inline-end: 4px;
      --size: 44px;
    }
    .entry:last-child {
      padding-inline-start: 12px;
    }
    .icon {
      color: var(--good);
      font-size: 16px;
    }
  `,
})
export class RadarCardComponent {
  /**
   * Fields are initialised from top to bottom, so this has to stay above data, whose loader reads
   * it.
   */
  readonly #service = inject(DashboardService);
  /**
   * The template passes match.property and match.contact on with no null check, which holds
   * because the filter in data lets only complete pairs through. The deal has no such promise, so
   * its title is read with ?. instead.
   */
  protected readonly targets = inject(CardTargets);
  /** Without the matches whose property or contact has been deleted since. */
  protected readonly data = cardData(
    () =>
      this.#service
        .getPropertyMatchs()
        .pipe(map((matches) => matches.filter(({ property, contact }) => property && contact))),
    undefined,
    newDay(),
  );
}
