/*
 * Lists the deal's search profiles and lets the user add, edit, duplicate and remove them. These
 * actions end in #change, which replaces the profile list in the deal model shared with the form,
 * so nothing is sent until the deal is saved. Adding and editing first wait for a modal, and a
 * modal that gives no profile leaves the deal as it is.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { Deal } from '../deal';
import type { DealSearchProfile } from '../deal-search-profile';
import { ProfileCardComponent } from '../inputs/profile-card.component';
import { DealTitles } from './deal-titles.service';
import { isPresent, withoutEntry } from './entries';

/** The search profiles of the deal, which are saved with it. */
@Component({
  selector: 'deal-form-profile',
  imports: [FormSectionComponent, ProfileCardComponent, TranslatePipe],
  template: `
    <form-section heading="deal_search_profiles" action="add" (act)="profileNew()">
      @for (entry of entries(); track entry) {
        <div class="entry">
          <profile-card [profile]="entry" />
          <button type="button" class="icon-button" [attr.aria-label]="'edit' | translate" (click)="editProfile(entry)">
            <i class="icon" aria-hidden="true">edit</i>
          </button>
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="'duplicate' | translate"
            (click)="duplicateProfile(entry)"
          >
            <i class="icon" aria-hidden="true">content_copy</i>
          </button>
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="'remove' | translate"
            (click)="removeProfile(entry)"
          >
            <i class="icon" aria-hidden="true">close</i>
          </button>
        </div>
      } @empty {
        <p class="hint">{{ 'deal_search_profiles_hint' | translate }}</p>
      }
    </form-section>
  `,
  styleUrl: '../inputs/field-rows.css',
})
export class DealFormProfileComponent {
  readonly deal = model.required<Deal>();
  readonly locale = input<string>();

  readonly #navigation = inject(Navigation);
  readonly #titles = inject(DealTitles);
  /**
   * Filters for display only. Removed profiles that are already stored stay in the deal, marked
   * 'DELETE', so that saving can pass the removal on.
   */
  protected readonly entries = computed(() => this.deal().profile.filter(isPresent));

  /**
   * Public because the form calls it too, when it is opened at this section.
   */
  async profileNew(): Promise<void> {
    const profile = await this.#open();
    if (!profile) return;
    this.#change((all) => [...all, profile]);
    // Runs after the profile is added, so byWish gets a deal that includes it. A title that is
    // already there is kept.
    this.deal.update((deal) => ({ ...deal, title: deal.title || this.#titles.byWish(deal) }));
  }

  protected async editProfile(entry: DealSearchProfile): Promise<void> {
    const edited = await this.#open(entry);
    // Finds the entry by identity, since new profiles have no key yet, and keeps its place in the
    // list.
    if (edited) this.#change((all) => all.map((other) => (other === entry ? edited : other)));
  }

  protected removeProfile(entry: DealSearchProfile): void {
    this.#change((all) => withoutEntry(all, entry));
  }

  protected duplicateProfile(entry: DealSearchProfile): void {
    // Drops the place and the keys of the original and marks the copy 'POST', so it is saved as a
    // new profile instead of overwriting the old one. The clone keeps nested values from being
    // shared by both.
    const { profile_idx: _place, db_id: _key, deal_id: _deal, ...copy } = structuredClone(entry);
    this.#change((all) => [...all, { ...copy, action: 'POST' }]);
  }

  #open(profile?: DealSearchProfile): Promise<DealSearchProfile | undefined> {
    const params = { profile, deal: this.deal(), locale: this.locale() };
    return this.#navigation.openModal('ProfileFormComponent', params, MEDIUM);
  }

  #change(change: (profiles: DealSearchProfile[]) => DealSearchProfile[]): void {
    this.deal.update((deal) => ({ ...deal, profile: change(deal.profile) }));
  }
}
