/*
 * Shows the offered properties by kind, as a pie and as shares below it. The reply is first
 * reduced to a list of counts in the order of SLICES; total, shares and chart series are all
 * derived from that list and matched by index. The switch for other users' properties hands the
 * change to the parent, which returns it through showAll. The link opens the property page with
 * filters that fit what the card shows.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { writeChoice } from '#core/choices/local-choices';
import { TextsService } from '#core/language/texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { allBrokers, propertySmartFilter } from '#properties/property-choices';
import type { ChartSeries } from '#widgets/charts/chart';
import { ChartViewComponent } from '#widgets/charts/chart-view.component';
import { DashboardService } from '../../dashboard.service';
import { cardData, newDay } from '../card-data';
import { mayRead } from '../dashboard-items';
import { HomeCardComponent } from '../home-card.component';
import { getPercentage } from './parts/card-figures';
import { CountPipe } from './parts/count.pipe';
import { ShowAllCard } from './parts/show-all-card';
import { ShowAllToggleComponent } from './parts/show-all-toggle.component';

/**
 * The kind is the field read from the reply, the label a translation key; they differ for 'rent',
 * which is labelled 'leasing'. The order here sets the order of the slices, the labels and the
 * shares, so a new kind needs just one entry.
 */
const SLICES = [
  { kind: 'sale', label: 'sale', color: '#FF6384' },
  { kind: 'rent', label: 'leasing', color: '#FF9F40' },
  { kind: 'vacation_rental', label: 'vacation_rental', color: '#4BC0C0' },
] as const;

/** The offered properties. One that is both for sale and for rent counts twice. */
@Component({
  selector: 'properties-chart-card',
  imports: [ChartViewComponent, CountPipe, HomeCardComponent, ShowAllToggleComponent, TranslatePipe],
  template: `
    <home-card name="properties" [data]="data">
      <button tool type="button" class="text-link" (click)="showPropertyList('all_property_available')">
        {{ 'see_available_properties' | translate }}
      </button>
      <div class="ring">
        <chart-view
          kind="pie"
          canvasId="myPropertyChart"
          [tooltips]="false"
          [label]="'properties' | translate"
          [labels]="labels()"
          [series]="series()"
        />
      </div>
      <dl>
        @for (share of shares(); track share.kind) {
          <div>
            <dt><span [style.background]="share.color"></span>{{ share.label | translate }}</dt>
            <dd>
              <b>{{ share.percentage }}</b>&ngsp;<small>({{ share.count | count }})</small>
            </dd>
          </div>
        }
      </dl>
      @if (seesOthers()) {
        <show-all foot title="all_realtors" [showAll]="showAll()" (setToggle)="toggleShowAll()" />
      }
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    .text-link {
      min-block-size: var(--button);
      padding-inline: 4px;
      font-size: 13px;
    }
    .ring {
      display: flex;
      flex: 1;
      margin-block-start: 4px;
    }
    chart-view {
      /* The disc without any property. */
      --line: #afafaf;
      margin-inline: 16px;
    }
    dl {
      display: flex;
      justify-content: space-evenly;
      padding-block: 20px;
      text-align: center;
    }
    dt span {
      display: inline-block;
      inline-size: 8px;
      block-size: 8px;
      margin-inline-end: 6px;
      border-radius: 50%;
    }
  `,
})
export class PropertiesChartCardComponent extends ShowAllCard {
  readonly #service = inject(DashboardService);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #locale = inject(TextsService).locale;

  /**
   * The inherited showAll signal supplies the argument: false asks for the user's own properties,
   * true for those of all users.
   */
  protected readonly data = cardData((all) => this.#service.getPropertiesDataAverage(all), this.showAll, newDay());
  protected readonly seesOthers = computed(() => mayRead(this.rules(), 'property', 'other'));
  /**
   * A kind missing from the reply counts as 0, and so do all three before there is a reply. The
   * list therefore has the length of SLICES at all times.
   */
  readonly #counts = computed(() => SLICES.map(({ kind }) => this.data.value()?.[kind] ?? 0));
  /**
   * The sum needs no start value because SLICES is not empty. It adds up kinds, not distinct
   * properties, so it can exceed the number of properties.
   */
  protected readonly totalPropertiesCount = computed(() => this.#counts().reduce((sum, count) => sum + count));
  /**
   * Joins each count with its slice by index. Counts of 6, 3 and 1 make a total of 10 and shares
   * of 60%, 30% and 10%. With no properties, getPercentage returns 0% without dividing by the
   * total. The locale is read here, so a change of language rewrites the percentages.
   */
  protected readonly shares = computed(() =>
    this.#counts().map((count, i) => ({
      ...SLICES[i]!,
      count,
      percentage: getPercentage(count, this.totalPropertiesCount(), this.#locale()),
    })),
  );
  protected readonly labels = computed(() => SLICES.map(({ label }) => this.#texts.getTranslation(label)));
  /**
   * One series for the whole pie, with a colour for each slice in the order of the labels.
   */
  protected readonly series = computed((): ChartSeries[] => [
    { label: this.#texts.getTranslation('properties'), data: this.#counts(), color: SLICES.map(({ color }) => color) },
  ]);

  /**
   * Stores the filters before navigating, so they are in place when the property page opens.
   */
  protected showPropertyList(smartList: string): void {
    // Carries the restriction to the user's own properties over to the page. When the card shows
    // all, the stored broker choice is left as it was.
    if (!this.showAll()) writeChoice(allBrokers, 'false');
    writeChoice(propertySmartFilter, smartList);
    void this.#navigation.push('properties-page');
  }
}
