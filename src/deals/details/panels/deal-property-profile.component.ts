/*
 * Shows the deal's search profiles with their matches and saves changes to them. #wishes condenses
 * the relevant parts of the deal into a text, and a new text makes the #matches resource ask for
 * the matches of each profile that has an id. The results gather in properties as they arrive. A
 * save that leaves the text as it was starts no count, whereas renewed repeats the count for the
 * same text.
 */
import { Component, computed, inject, input, type Signal, signal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, from, map, mergeMap, of, scan, startWith } from 'rxjs';
import { LARGE, SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { Deal, DealDetails } from '../../deal';
import type { PropertiesMatchResult } from '../../deal-matches';
import type { DealSearchProfile } from '../../deal-search-profile';
import { DealService } from '../../deal.service';
import { ProfileCardComponent } from '../../inputs/profile-card.component';
import { OpenedDeal } from '../opened-deal.service';
import { DealPanelComponent } from './deal-panel.component';

/** The matching properties by profile; null if the request failed. */
type Matches = Partial<Record<number, PropertiesMatchResult | null>>;

/** The search profiles of the deal, each with the number of matching properties. */
@Component({
  selector: 'deal-property-profile',
  imports: [DealPanelComponent, ProfileCardComponent, SwitchFieldComponent, TranslatePipe],
  templateUrl: './deal-property-profile.component.html',
  styleUrl: './deal-property-profile.component.css',
})
export class DealPropertyProfileComponent {
  readonly dealDetails = input.required<DealDetails>();

  protected readonly opened = inject(OpenedDeal);
  readonly #deals = inject(DealService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  protected readonly deal = computed(() => this.dealDetails().deal);
  /**
   * While this is false, #wishes is undefined and the resource stays idle with its empty default.
   */
  protected readonly counts = computed(() => !this.opened.isRevision() && !this.opened.isForeign());
  /** Everything on which the matches depend. If a save changes none of it, they aren't counted again. */
  readonly #wishes = computed(() => {
    // These parts become one text so that they are compared by content. An array would be a new
    // object each time the deal is replaced and would start a count even with equal contents.
    const { profile, interest, value, pipeline_group_id, vacation_start, vacation_end } = this.deal();
    if (!this.counts()) return undefined;
    return JSON.stringify([profile, interest, value, pipeline_group_id, vacation_start, vacation_end]);
  });
  readonly #matches = rxResource<Matches, string | undefined>({
    params: this.#wishes,
    defaultValue: {},
    // Each value is the whole record so far. On a first count of profiles 4 and 9 where 9 answers
    // first, the record is empty, then holds 9, then both. startWith provides a value even if
    // there is no profile to count.
    stream: () => {
      // If the same wishes are counted again, the old numbers stay until the new ones arrive.
      const known = this.properties();
      // A profile without db_id yields an empty array, which flatMap drops, so no request is made
      // for it.
      return from(this.deal().profile.flatMap(({ db_id }) => db_id ?? [])).pipe(
        mergeMap((id) =>
          this.#deals.getPropertiesMatch(this.deal().db_id!, id).pipe(
            catchError(() => {
              // Caught within the request of one profile, so the others go on. Outside mergeMap,
              // one failure would end the whole count.
              this.#notices.error('properties_match_get_error');
              // Null tells a failed request from one that is still running, which on a first count
              // has no key at all.
              return of(null);
            }),
            map((found): Matches => ({ [id]: found })),
          ),
        ),
        scan((all, one) => ({ ...all, ...one }), known),
        startWith(known),
      );
    },
  });
  protected readonly properties: Signal<Matches> = this.#matches.value;
  /**
   * A number, not a flag, because saves can overlap: two of them take it to 1, 2, 1 and 0, so it
   * stays above zero until the later one is done.
   */
  protected readonly saving = signal(0);

  constructor() {
    // A property may have been let since the last count.
    this.opened.renewed.pipe(takeUntilDestroyed()).subscribe(() => this.#matches.reload());
  }

  protected async updateDeal(changes: Partial<Deal>): Promise<void> {
    this.saving.update((count) => count + 1);
    await this.opened.save(changes);
    this.saving.update((count) => count - 1);
  }

  /** The profile's page saves its changes itself. */
  protected async openPropertyDetails(propertyProfile: DealSearchProfile): Promise<void> {
    const saved = await this.#navigation.openModal(
      'deal/details/property-details',
      { propertyProfile, deal: this.deal(), readyOnly: !this.opened.canWrite() },
      SLIM,
    );
    // The modal's save bypasses the deal held here, so it is read again, but only if the modal
    // returns a truthy result.
    if (saved) await this.opened.readAgain();
  }

  protected openMatchProperties(profile: DealSearchProfile, properties: PropertiesMatchResult): void {
    void this.#navigation.openModal(
      'ProfileMatchingPropertiesComponent',
      { dealDetails: this.dealDetails(), profile, properties },
      LARGE,
    );
  }
}
