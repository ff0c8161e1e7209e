/*
 * Draws three cards about the interest in a property: a weekly chart, the figures from the
 * agency's site and the portals that advertise it. The first two only derive values from the
 * `graph` that the host passes in, while the third requests its adverts by the property's key.
 * Totals go through `sum`, which takes a missing count as 0.
 */
import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { NO_PICTURE, showAnother, tileOf } from '#core/files/picture-size';
import { TranslateUtils } from '#core/language/translate-utils';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { SafeUrlPipe } from '#core/pipes/safe-url.pipe';
import { AdvertsService } from '#integrations/adverts.service';
import { ChartViewComponent } from '#widgets/charts/chart-view.component';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import type { Property } from '../property';
import type { ViewsGraph } from '../property-answers';
import { sum } from './figures';

/** A chart of the weekly views of a property, on the agency's site and on portals. */
@Component({
  selector: 'property-chart',
  imports: [ChartViewComponent, DetailsCardComponent, TranslatePipe],
  template: `
    <details-card>
      <div class="figures">
        <span class="site"
          >{{ 'my site' | translate }}<b>{{ viewsMySite() }}</b></span
        >
        <span class="adverts"
          >{{ 'adverts' | translate }}<b>{{ viewsAdverts() }}</b></span
        >
      </div>
      <chart-view
        kind="line"
        canvasId="chart-views-property"
        [label]="'views_by_week' | translate"
        [labels]="chartLabels()"
        [series]="chartData()"
      />
      @if (graph().simulated) {
        <p>{{ 'views_simulated' | translate }}</p>
      }
    </details-card>
  `,
  styleUrl: './cards.css',
  styles: `
    .figures {
      padding-block-start: 16px;
    }
    .figures span {
      display: grid;
      padding-inline-start: 10px;
      border-inline-start: 3px solid;
      color: var(--figure);
    }
    chart-view {
      block-size: 220px;
      margin: 0 16px 8px;
    }
    p {
      margin: 0 18px 14px;
      color: var(--ink-quiet);
      font-size: 13px;
      line-height: 18px;
    }
  `,
})
export class PropertyChartComponent {
  /**
   * `labels`, `site_views` and `advert_views` are parallel: the chart matches them by index, so
   * they need the same order. If `simulated` is set, a note appears below the chart.
   */
  readonly graph = input.required<ViewsGraph>();

  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  /**
   * The total of all weeks in the graph: views of 3, 0 and 5 show as 8.
   */
  protected readonly viewsMySite = computed(() => sum(this.graph().site_views));
  protected readonly viewsAdverts = computed(() => sum(this.graph().advert_views));
  /**
   * Keeps one label per entry, in the given order. The fifth of March becomes '05/03', without the
   * year.
   */
  protected readonly chartLabels = computed(() => this.graph().labels.map((day) => this.#dates.format(day, 'dd/MM')));
  /**
   * The counts go to the chart as they are; unlike in the totals, a missing one isn't turned into
   * 0. The colours are CSS variables, so the style sheet determines them.
   */
  protected readonly chartData = computed(() => [
    { label: this.#texts.getTranslation('my site'), data: this.graph().site_views, color: 'var(--site)' },
    { label: this.#texts.getTranslation('adverts'), data: this.graph().advert_views, color: 'var(--adverts)' },
  ]);
}

/** The property's views and contacts from the agency's site, and its state there. */
@Component({
  selector: 'property-mysite',
  imports: [DetailsCardComponent, LocalizedDatePipe, SafeUrlPipe, TranslatePipe],
  template: `
    <details-card [heading]="'my site' | translate">
      <p class="figures site">
        <span
          ><b>{{ totalVisits() }}</b> {{ 'views' | translate }}</span
        >
        <span
          ><b>{{ graph().site_contacts }}</b> {{ 'contacts' | translate }}</span
        >
      </p>
      @if (property().site_title; as title) {
        <div class="item">
          <img
            #picture
            class="picture"
            alt=""
            [src]="propertyPhotoUrl() | safeUrl: true"
            (error)="showAnother(picture)"
          />
          <span>
            <b>
              {{ title }}
              @if (property().site_highlights_section) {
                <span class="badge">{{ 'featured' | translate }}</span>
              }
            </b>
            <small>{{ 'updated_at' | translate }} {{ property().updated_at | localizedDate: 'dd MMM y' }}</small>
          </span>
        </div>
      }
    </details-card>
  `,
  styleUrl: './cards.css',
})
export class PropertyMysiteComponent {
  /**
   * The views are added up from the weekly counts, but `site_contacts` is already a total and is
   * shown unchanged.
   */
  readonly graph = input.required<ViewsGraph>();
  /**
   * The row with picture, title and date appears only if `site_title` isn't empty. Without it the
   * card shows just the figures.
   */
  readonly property = input.required<Property>();

  /**
   * Kept as a field so that the template can call it. When the picture fails to load, it receives
   * the image element itself.
   */
  protected readonly showAnother = showAnother;
  protected readonly totalVisits = computed(() => sum(this.graph().site_views));
  /**
   * A property without a cover photo passes '' to `tileOf`. The `||` matters: an empty address
   * from `tileOf` also leads to `NO_PICTURE`, which `??` would let through as an empty source.
   */
  protected readonly propertyPhotoUrl = computed(() => tileOf(this.property().cover_photo?.url ?? '') || NO_PICTURE);
}

/** The portals that advertise a property. Hidden if there is none. */
@Component({
  selector: 'property-adverts',
  imports: [DetailsCardComponent, LocalizedDatePipe, SafeUrlPipe, TranslatePipe],
  template: `
    @if (adverts().length) {
      <details-card [heading]="'adverts' | translate">
        <p class="figures adverts">
          <span
            ><b>{{ advertViews() }}</b> {{ 'contacts' | translate }}</span
          >
        </p>
        @for (advert of adverts(); track $index) {
          <div class="item">
            @if (advert.profile_image_url; as url) {
              <img #logo class="picture" alt="" [src]="url | safeUrl: true" (error)="showAnother(logo)" />
            } @else {
              <i class="icon picture" aria-hidden="true">campaign</i>
            }
            <span>
              <b>
                {{ advert.name }}
                @if (advert.plan_name) {
                  <span class="badge">{{ advert.plan_name }}</span>
                }
              </b>
              <small>{{ 'updated_at' | translate }} {{ advert.updated_at | localizedDate: 'dd MMM yyyy' }}</small>
              @if (advert.views) {
                <small>{{ advert.views }} {{ 'contacts' | translate }}</small>
              }
            </span>
          </div>
        }
      </details-card>
    }
  `,
  styleUrl: './cards.css',
  host: { '[style.display]': 'adverts().length ? null : "none"' },
})
export class PropertyAdvertsComponent {
  /**
   * The input signal itself is the resource's parameter, so another key loads the adverts again.
   */
  readonly propertyDbId = input.required<string>();

  readonly #service = inject(AdvertsService);
  protected readonly showAnother = showAnother;
  /** Empty if the user may not see the adverts. */
  protected readonly adverts = rxResource({
    params: this.propertyDbId,
    // Every failure becomes an empty list, a lost connection as well as a missing permission, so
    // reading the value needs no error check. While loading, the default value is also an empty
    // list. In both cases the template draws no card and the host element is set to `display:
    // none`, so it leaves no gap in the layout.
    stream: ({ params }) => this.#service.getPropertyAdverts(params).pipe(catchError(() => of([]))),
    defaultValue: [],
  }).value;
  /**
   * The template labels this total as contacts, though it adds up the `views` of the adverts. An
   * advert without views counts as 0: 4, none and 2 make 6.
   */
  protected readonly advertViews = computed(() => sum(this.adverts().map(({ views }) => views)));
}
