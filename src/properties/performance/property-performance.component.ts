/*
 * Reads a property again and then loads its visits and deal statistics for the template. The keys
 * of the given property start the first read, and the `db_id` in its reply starts the other two,
 * so these wait for it and stay idle if it fails. Clicks on a deal or a contact lead to other
 * pages, once the navigation has made room.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { isSame } from '#core/offline/changed-parts';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { LinkTargetType } from '#core/utils/enumerations';
import type { NetworkProposal } from '#networks/network-proposal';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { PersonLinkComponent } from '#widgets/details/person-link.component';
import { ProgressRingComponent } from '#widgets/display/progress-ring.component';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { ViewMoreComponent } from '#widgets/display/view-more.component';
import type { Property } from '../property';
import { PropertyDealsStatisticsService } from '../property-deals-statistics.service';
import { PropertiesService } from '../properties.service';
import { setProgress } from './figures';
import { PropertyVisitsComponent } from './property-visits.component';
import { PropertyAdvertsComponent, PropertyChartComponent, PropertyMysiteComponent } from './views-cards.component';

/** The statistics of a property: views, visits, deals and reserves. */
@Component({
  selector: 'property-performance',
  imports: [
    DetailsCardComponent,
    LocalizedDatePipe,
    PersonLinkComponent,
    ProgressRingComponent,
    PropertyAdvertsComponent,
    PropertyChartComponent,
    PropertyMysiteComponent,
    PropertyVisitsComponent,
    RegisteredBlockComponent,
    TranslatePipe,
    ValueFormatPipe,
    ViewMoreComponent,
  ],
  templateUrl: './property-performance.component.html',
  styleUrls: ['./cards.css', './property-performance.component.css'],
})
export class PropertyPerformanceComponent {
  readonly property = input.required<Property>();
  /**
   * Undefined when the host passes no proposals, which differs from an empty list.
   */
  readonly proposals = input<readonly NetworkProposal[]>();

  readonly #properties = inject(PropertiesService);
  readonly #statistics = inject(PropertyDealsStatisticsService);
  readonly #navigation = inject(Navigation);
  protected readonly proposalType = LinkTargetType.Property;
  /**
   * A template reaches only members of its component, so the imported function is kept as a field,
   * like the enum value above.
   */
  protected readonly setProgress = setProgress;
  protected readonly hasReserves = signal(true);
  /**
   * An arrow function, so it keeps `this` when it is handed over as a plain value.
   */
  protected readonly setHasReserves = (some: boolean): void => this.hasReserves.set(some);

  /**
   * Each run builds a new object, which the default comparison would take for a change. With
   * `isSame` instead, a new `property` object with the same three keys doesn't make the resource
   * read again.
   */
  readonly #given = computed(
    () => {
      const { _id, code, db_id } = this.property();
      return { _id, code, db_id };
    },
    { equal: isSame },
  );
  readonly #read = rxResource({
    params: this.#given,
    // The result has the record under `property`, which `latest` unwraps.
    stream: ({ params }) => this.#properties.getProperty(params._id, params.code, params.db_id),
  });
  /** The latest record, which says when the property was last updated on the agency's site. */
  protected readonly latest = computed(() => (this.#read.hasValue() ? this.#read.value().property : undefined));
  /**
   * Taken from the reply and not from the input. When the keys change, `latest` is undefined until
   * the new reply, which also resets the visits and statistics, so figures of the previous
   * property don't remain beside the new one.
   */
  readonly #dbId = computed(() => this.latest()?.db_id);
  protected readonly visits = rxResource({
    params: this.#dbId,
    stream: ({ params }) => this.#properties.getVisitsProperty(params),
  });
  protected readonly statistics = rxResource({
    params: this.#dbId,
    stream: ({ params }) => this.#statistics.getPropertyDealStatistics(params),
  });

  protected async showDealDetail(deal_id: string): Promise<void> {
    // The page is pushed only if `makeRoom` resolves to a truthy value. Otherwise the click has no
    // further effect.
    if (await this.#navigation.makeRoom()) await this.#navigation.push('deal/details', { deal_id });
  }

  protected async contactDetails({ contact_type, code }: { contact_type: string; code: string }): Promise<void> {
    // The contacts page takes type and code as one text: type 'owner' and code '7' become
    // 'owner-7'.
    if (await this.#navigation.makeRoom())
      await this.#navigation.push('contacts-page', { show: `${contact_type}-${code}` });
  }
}
