/*
 * Shows the properties that match a search profile, below a summary of what is wanted.
 * `FoundProperties` does the paging and calls back into `#read`, which takes the first page from
 * the opener if there is one and otherwise asks `DealService`. Reading starts once the inputs are
 * set and stops when the component is destroyed. A tapped property opens its details, whose result
 * decides whether its row stays.
 */
import { Component, computed, DestroyRef, inject, input, type OnInit } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable, of } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import type { DealDetails } from '#deals/deal';
import type { PropertiesMatchResult } from '#deals/deal-matches';
import type { DealSearchProfile } from '#deals/deal-search-profile';
import { DealService } from '#deals/deal.service';
import type { PageCursor } from '#widgets/lists/page-cursor';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PropertyFiguresComponent } from '../inputs/property-figures.component';
import type { Property } from '../property';
import { type FoundPage, FoundProperties, propertyKey } from './found-properties';
import { PropertyResultsComponent } from './property-results.component';
import { ShownProperty } from './shown-property.service';

/** The properties that fit a deal's search profile: the agency's own, then those of partners. */
@Component({
  selector: 'profile-matching-properties',
  imports: [PageHeaderComponent, PropertyFiguresComponent, PropertyResultsComponent, TranslatePipe],
  template: `
    <page-header [title]="'matching_properties' | translate" />
    <section>
      <p>{{ wanted() || ('matching_any_property' | translate) }}</p>
      <property-figures [figures]="currentProfile()" [rooms]="['bedroom', 'suite', 'garage', 'bathroom']" />
    </section>
    <property-results
      showIconMoney
      [found]="found"
      [label]="'matching_properties' | translate"
      (opened)="showPropertyDetails($event)"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
    }
    section {
      padding: 12px 16px;
      background: var(--field);
    }
    p {
      margin: 0;
      font-weight: 550;
    }
  `,
})
export class ProfileMatchingPropertiesComponent implements OnInit {
  readonly dealDetails = input.required<DealDetails>();
  readonly profile = input.required<DealSearchProfile>();
  /** The first page, if the opener has read it. */
  readonly properties = input<PropertiesMatchResult>();

  readonly #deals = inject(DealService);
  readonly #details = inject(ShownProperty);
  readonly #texts = inject(TranslateUtils);
  /**
   * The callback delays `#read`, which needs required inputs that aren't set yet while the fields
   * are created.
   */
  protected readonly found = new FoundProperties((at, database) => this.#read(at, database));
  /**
   * Adds the least area under the name `area` to a copy, so the profile itself stays unchanged.
   */
  protected readonly currentProfile = computed(() => ({ ...this.profile(), area: this.profile().minimum_area }));
  protected readonly wanted = computed(() => {
    const { type, neighborhoods, cities } = this.profile();
    // Neighborhoods replace the cities: with Centro in Recife, only Centro is named.
    const places = neighborhoods.length ? neighborhoods : cities;
    // Dropping empty parts avoids a stray separator. If nothing is left, the empty text makes the
    // template show its "any property" message.
    return [this.#texts.translateKnown(type), ...places].filter(Boolean).join(' · ');
  });

  constructor() {
    // Stops the partners' lists along with the agency's own.
    inject(DestroyRef).onDestroy(() => this.found.stop());
  }

  ngOnInit(): void {
    // Not in the constructor, where reading a required input would throw.
    this.found.begin();
  }

  protected async showPropertyDetails(property: Property): Promise<void> {
    // The list uses the same key function, so the key finds the tapped row.
    if (await this.#details.show(property)) this.found.list.remove(propertyKey(property));
  }

  #read(at: PageCursor, database: string | undefined): Observable<FoundPage> {
    // A cursor means a further page. Without this check the opener's first page would be repeated
    // for it.
    const known = at.cursor ? undefined : this.properties();
    // `db_key` steps in only when `db_id` is null or undefined.
    const { db_id, db_key } = this.dealDetails().deal;
    // Replies give their total as `count_total`, but the lists read `count`.
    return (
      known ? of(known) : this.#deals.getPropertiesMatch(db_id ?? db_key, this.profile().db_id ?? '', at, database)
    ).pipe(map((page) => ({ ...page, count: page.count_total })));
  }
}
