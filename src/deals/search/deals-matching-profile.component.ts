/*
 * Shows the deals whose contacts may want one property, split by whether they would buy or rent
 * it. The property's prices decide which interests can be chosen, and the chosen interest, the
 * property's id and the agency form one question. A change to any of them runs the search again
 * through the resource. The reply fills one list for the agency and one for each network, and the
 * question goes down to these lists so that they can fetch further pages themselves. A clicked
 * deal is opened with the database of the list it came from.
 */
import { Component, computed, effect, inject, input, linkedSignal, untracked } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import { propertyName } from '#properties/inputs/property-card';
import type { Property } from '#properties/property';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { RadioGroupComponent } from '#widgets/fields/radio-group.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { DealService } from '../deal.service';
import { MatchingDealsComponent } from './matching-deals.component';

type Availability = 'rent' | 'buy';
/** The rooms of a property, with the keys of their names. */
const ROOMS = { bedroom: 'bed', suite: 'suite', garage: 'garage', bathroom: 'bathroom' } as const;

/** Deals whose contacts may want a property: first the agency's own, then those of partner networks. */
@Component({
  selector: 'deals-matching-profile',
  imports: [
    ItemEmptyMessageComponent,
    MatchingDealsComponent,
    PageHeaderComponent,
    PluralizePipe,
    RadioGroupComponent,
    ReadingNoteComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'deals_matching_title' | translate" />
    <header>
      <div>
        <h2>{{ name() }}</h2>
        <p>
          @for (room of searchProfile(); track room.name) {
            <span
              >{{ room.count }} <small>{{ room.name | pluralize: room.count | translate }}</small></span
            >
          }
        </p>
      </div>
      <radio-group
        segments
        [label]="'interest_in' | translate"
        [options]="choices()"
        [value]="availability()"
        (valueChange)="availability.set($event!)"
      />
    </header>
    <div class="deals">
      @if (dealSearchResult.hasValue()) {
        @let found = dealSearchResult.value();
        <matching-deals [found]="found" [question]="question()" (opened)="openDealDetails($event, found.database)" />
        @for (group of found.networks; track group.database) {
          <matching-deals
            [found]="group"
            [network]="group"
            [question]="question()"
            (opened)="openDealDetails($event, group.database)"
          />
        }
        @if (isEmpty()) {
          <item-empty-message icon="track_changes" message="deals_matching_nothing" />
        }
      } @else {
        <reading-note
          [failure]="dealSearchResult.error() ? 'deal_list_error' : ''"
          (again)="dealSearchResult.reload()"
        />
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
      background: var(--ground);
    }
    header {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: 12px;
      padding: 12px 16px;
      border-block-end: 1px solid var(--line);
      background: var(--card);
    }
    h2 {
      margin: 0;
      font-size: 1em;
    }
    p {
      display: flex;
      flex-wrap: wrap;
      gap: 0 12px;
      margin: 4px 0 0;
      font-weight: 550;
    }
    small {
      color: var(--ink-second);
      font-weight: 400;
    }
    .deals {
      display: grid;
      align-content: start;
      gap: 16px;
      padding: 16px;
      overflow: auto;
    }
  `,
})
export class DealsMatchingProfileComponent {
  readonly property = input.required<Property>();
  /** The agency in which the property is shown. The reply names the agency of each deal. */
  readonly database = input<string>();

  readonly #deals = inject(DealService);
  readonly #navigation = inject(Navigation);

  protected readonly name = computed(() => propertyName(this.property()));
  /**
   * Counts are converted with Number, so a missing or non-numeric room becomes 0 or NaN, fails the
   * comparison and isn't shown. With bedroom 3, garage 0 and no suite, only { name: 'bed', count:
   * 3 } remains.
   */
  protected readonly searchProfile = computed(() =>
    (Object.keys(ROOMS) as (keyof typeof ROOMS)[])
      .map((room) => ({ name: ROOMS[room], count: Number(this.property()[room]) }))
      .filter(({ count }) => count > 0),
  );
  /** Only the interests for which the property is offered. */
  protected readonly choices = computed(() => {
    const { sale_value, rental_value } = this.property();
    // Rent comes first and buy last; the default and the fallback below rely on this order. A rent
    // of 900 without a sale price gives ['rent'], and both prices give ['rent', 'buy']. With
    // neither price the result is ['buy'], so the list is never empty.
    const offered: Availability[] = Number(rental_value) ? (Number(sale_value) ? ['rent', 'buy'] : ['rent']) : ['buy'];
    return offered.map((value) => ({ value, name: value }));
  });
  /**
   * Starts with the last choice, so 'buy' wins if both are offered. The user can change it, but a
   * new property recomputes the choices and resets it.
   */
  protected readonly availability = linkedSignal<Availability>(() => this.choices().at(-1)!.value);
  protected readonly question = computed(() => ({
    propertyId: this.property().db_id,
    interest: this.availability(),
    database: this.database(),
  }));
  protected readonly dealSearchResult = rxResource({
    params: this.question,
    // Asks for the first page of the agency's own deals. MatchingDealsComponent calls the same
    // method for later pages, with its cursor and the network's database in the third and fourth
    // arguments.
    stream: ({ params }) =>
      this.#deals.getDealsMatch(params.propertyId, params.interest, '', undefined, params.database),
  });
  protected readonly isEmpty = computed(() => {
    // Reading the value of a failed resource throws, so hasValue() is asked first. While loading
    // or after a failure the result therefore doesn't count as empty.
    const found = this.dealSearchResult.hasValue() ? this.dealSearchResult.value() : undefined;
    return !!found && !found.count && !found.networks.length;
  });

  constructor() {
    // Users come here from the number of matching deals. If there are no buyers, show the tenants.
    const first = effect(() => {
      // Waits until a search has succeeded without finding anything, neither at the agency nor in
      // a network.
      if (!this.isEmpty()) return;
      // The switch happens once at most; otherwise users could not stay on an empty list of
      // buyers. Effects run after the constructor, so the constant is already assigned here.
      first.destroy();
      // The first choice is 'rent' if it is offered. If there is only one choice, the value stays
      // the same and no new search starts.
      this.availability.set(untracked(this.choices)[0]!.value);
    });
  }

  protected async openDealDetails(deal_id: string, deal_database: string): Promise<void> {
    // If makeRoom() resolves to a falsy value, the details aren't opened.
    if (await this.#navigation.makeRoom()) await this.#navigation.push('deal/details', { deal_id, deal_database });
  }
}
