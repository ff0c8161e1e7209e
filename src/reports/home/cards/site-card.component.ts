/*
 * Shows views, contacts and the most seen properties from one getSiteAnalytics result, each part
 * only when the result holds it. The empty message needs both the figures and the properties to be
 * missing; figures without properties stand on their own. The analytics object doubles as the
 * parameters of the translated note, whose text differs for simulated figures. A property row
 * opens its detail through CardTargets, and the button in the head opens the site itself through
 * Device.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { toShareUrl } from '#core/utils/app-utils';
import { Device } from '#platform/device/device';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { DashboardService } from '../../dashboard.service';
import { cardData, newDay } from '../card-data';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { CardTargets } from './parts/card-targets.service';
import { CountPipe } from './parts/count.pipe';

/** What visitors do on the agency's site. */
@Component({
  selector: 'site-card',
  imports: [CardEmptyComponent, CountPipe, HomeCardComponent, ProfileImageComponent, TranslatePipe, ValueFormatPipe],
  template: `
    @let siteAnalytics = data.value();
    @let analytics = siteAnalytics?.analytics;
    <home-card
      name="site"
      [data]="data"
      [note]="analytics ? ((analytics.simulated ? 'last_weeks_simulated' : 'last_weeks') | translate: analytics) : ''"
    >
      @if (siteAnalytics?.site; as site) {
        <button
          tool
          type="button"
          class="icon-button"
          [attr.aria-label]="'open_agency_site' | translate"
          [title]="site"
          (click)="linkOpen(site)"
        >
          <i class="icon" aria-hidden="true">open_in_new</i>
        </button>
      }
      @if (analytics) {
        <dl>
          <div>
            <dt>{{ 'views' | translate }}</dt>
            <dd>{{ analytics.page_views | count }}</dd>
          </div>
          <div>
            <dt>{{ 'contacts' | translate }}</dt>
            <dd>{{ analytics.contacts | count }}</dd>
          </div>
        </dl>
      }
      @if (siteAnalytics?.properties_most_seen?.length) {
        <h4><i class="icon" aria-hidden="true">star</i>{{ 'properties_most_seen' | translate }}</h4>
        <ol>
          @for (property of siteAnalytics!.properties_most_seen; track property.db_id) {
            <li>
              <button type="button" class="entry" (click)="targets.openPropertyDetail(property)">
                <profile-image [isProperty]="true" [profileImageUrl]="property.cover_photo?.url" />
                <span class="words">
                  <b>{{ property.address }}</b>
                  <small>{{ 'code' | translate }} {{ property.code }}</small>
                </span>
                <span class="end">
                  @if (property.sale_value) {
                    <b>{{ property.sale_value | valueFormat: 'currency' }}</b>
                  }
                  @if (property.rental_value) {
                    <small>{{ 'leasing' | translate }} {{ property.rental_value | valueFormat: 'currency' }}</small>
                  }
                </span>
              </button>
            </li>
          }
        </ol>
      } @else if (!analytics) {
        <card-empty icon="language" hint="site_card_empty" />
      }
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    dl {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 8px;
      padding-inline: 16px;
    }
    dl div {
      padding: 8px 12px;
      border-radius: var(--corner);
      background: var(--ground);
    }
    dd {
      color: var(--brand);
      font-size: 22px;
      font-weight: 650;
      line-height: 28px;
    }
    h4 {
      padding: 12px 16px 2px;
    }
    .entry {
      --entry: 50px;
      --size: 40px;
    }
  `,
})
export class SiteCardComponent {
  readonly #service = inject(DashboardService);
  readonly #device = inject(Device);
  /**
   * The rows hand over the whole property, while db_id serves as the key for tracking them, so it
   * has to be unique within the list.
   */
  protected readonly targets = inject(CardTargets);
  /**
   * The loader takes no parameters, so the second argument is undefined. The value can be missing,
   * which is why the template reads it with ?. first; the one ! sits inside a block that has
   * already checked the length of properties_most_seen.
   */
  protected readonly data = cardData(() => this.#service.getSiteAnalytics(), undefined, newDay());

  /**
   * Called only from the button that exists when the site is truthy, so the argument is never
   * empty.
   */
  protected linkOpen(site: string): void {
    // The tooltip shows the value as it came from the service; only the address to open goes
    // through toShareUrl.
    const address = toShareUrl(site);
    this.#device.openInSystem(address);
  }
}
