/*
 * Charts monthly listing counts and lets permitted users switch between their own and all
 * properties. The reply does two jobs: its counts become the total, labels and bars, and its
 * access level goes into the permission store, where the switch looks it up. Toggling changes
 * nothing here: the event goes to the parent, and the new choice comes back through the showAll
 * input, which cardData receives.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { ApplyPermissionDirective } from '#core/permissions/apply-permission.directive';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { AccessLevel } from '#core/user/user-rules';
import { PropertiesServer } from '#properties/properties-server.service';
import type { ChartSeries } from '#widgets/charts/chart';
import { ChartViewComponent } from '#widgets/charts/chart-view.component';
import { cardData } from '../card-data';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { CountPipe } from './parts/count.pipe';
import { readerOf, ShowAllCard } from './parts/show-all-card';
import { ShowAllToggleComponent } from './parts/show-all-toggle.component';

/** How many properties were listed in each of the last twelve months. */
@Component({
  selector: 'listing-properties-card',
  imports: [
    ApplyPermissionDirective,
    CardEmptyComponent,
    ChartViewComponent,
    CountPipe,
    HomeCardComponent,
    ShowAllToggleComponent,
    TranslatePipe,
  ],
  template: `
    <home-card
      name="listing_properties"
      [data]="data"
      [note]="total() ? ('listed_in_a_year' | translate: { count: total() | count }) : ''"
    >
      @if (total()) {
        <chart-view
          kind="bar"
          canvasId="myChart"
          showValues
          [label]="'listing_properties' | translate"
          [labels]="labels()"
          [series]="series()"
        />
      } @else {
        <card-empty icon="add_home" hint="listing_properties_empty" leadsTo="properties-page" />
      }
      <!-- Users without listed properties of their own still need the switch back to all properties. -->
      @if (total() || (data.value() && !showAll())) {
        <div foot>
          <show-all
            *applyPermission="seesOthers"
            title="all_realtors"
            [showAll]="showAll()"
            [disabled]="data.loading()"
            (setToggle)="toggleShowAll()"
          />
        </div>
      }
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    chart-view {
      margin-block: 4px 12px;
    }
  `,
})
export class ListingPropertiesCardComponent extends ShowAllCard {
  readonly #properties = inject(PropertiesServer);
  readonly #permissions = inject(PermissionStoreService);
  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  /**
   * The name must equal the one given to define below, or the switch would ask for a permission
   * that this card has not stored.
   */
  protected readonly seesOthers = readerOf('listing_properties');

  /**
   * The showAll signal itself is passed, not its current value, so cardData can supply the choice
   * as the argument of the request. It is inherited, and therefore set before this field.
   */
  protected readonly data = cardData(
    (all) =>
      this.#properties.getListingPropertyCount(all).pipe(
        map((reply) => {
          // A reply without counts is an error answer. Throwing inside map turns it into a failure
          // of the stream, so it does not pass for an empty year.
          if (!('listing_property_count' in reply)) throw reply;
          // An admin keeps that level; for others the rule on other users' records decides. With
          // the rule 'read' the stored level is 'read', one of those readerOf accepts. Without
          // rules it is undefined.
          const access_level = reply.access_level === 'admin' ? 'admin' : (reply.rules?.['other'] as AccessLevel);
          this.#permissions.define({ at: 'listing_properties', access_level });
          return reply.listing_property_count;
        }),
      ),
    this.showAll,
  );
  readonly #months = computed(() => this.data.value() ?? []);
  /**
   * Starts from 0, so a missing or empty list gives 0, which also selects the empty card and
   * removes the note. Counts of 2, 0 and 5 give 7.
   */
  protected readonly total = computed(() => this.#months().reduce((sum, { count }) => sum + count, 0));
  /**
   * A day is added to form a full date: '2026-03' becomes '2026-03-01'. Some languages abbreviate
   * with a dot, so 'mar.' is shortened to 'mar'.
   */
  protected readonly labels = computed(() =>
    this.#months().map(({ month }) => this.#dates.format(`${month}-01`, 'MMM').replace('.', '')),
  );
  /**
   * Built from the same list as the labels, in the same order, so that bar and label at one index
   * belong to the same month.
   */
  protected readonly series = computed((): ChartSeries[] => [
    { label: this.#texts.getTranslation('listing_properties'), data: this.#months().map(({ count }) => count) },
  ]);
}
