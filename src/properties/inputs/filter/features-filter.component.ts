/*
 * Lets the user choose features for a property search and lists the chosen ones by category.
 * Choosing loads the catalogue, narrows it to the search's finality, opens the picker and writes
 * the result, grouped again, into the bound search. The list is derived from that search, so it
 * also follows changes made by the host.
 */
import { Component, computed, DestroyRef, inject, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { PropertyFeaturesService } from '#settings/property-features.service';
import type { PropertyFinality } from '#settings/property-type';
import type { PropertySearch } from '../../property-search';
import { featureGroups, featuresByCategory, offeredFor } from '../feature-choice';

/** Filters by features. A property must have all of them. */
@Component({
  selector: 'features-filter',
  imports: [TranslateKnownPipe, TranslatePipe],
  template: `
    <button type="button" class="button" (click)="choose()">
      <i class="icon" aria-hidden="true">checklist</i>{{ 'filter_choose_features' | translate }}
    </button>
    @for (group of groups(); track group.category) {
      <h2>{{ group.category | translateKnown }}</h2>
      @for (feature of group.features; track feature.name) {
        <p><i class="icon" aria-hidden="true">done</i>{{ feature.name }}</p>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 4px;
    }
    h2 {
      margin: 8px 0 0;
      color: var(--ink-quiet);
      font-size: 12px;
      font-weight: 400;
    }
    p {
      display: flex;
      align-items: center;
      gap: 8px;
      margin: 0;
    }
    p .icon {
      color: var(--good);
    }
  `,
})
export class FeaturesFilterComponent {
  readonly search = model.required<PropertySearch>();

  readonly #catalogue = inject(PropertyFeaturesService);
  readonly #navigation = inject(Navigation);
  readonly #life = inject(DestroyRef);
  readonly #notices = inject(NoticeService);
  protected readonly groups = computed(() => featureGroups(this.search().features));

  protected async choose(): Promise<void> {
    // A failed request becomes undefined, as does one that ends without a value, since
    // `firstValueFrom` rejects then. Both lead to the notice below.
    const all = await firstValueFrom(this.#catalogue.getPropertiesFeatures()).catch(() => undefined);
    // The user may have left while the catalogue was loading. Without this check, the picker or
    // the notice would appear over whatever they went to.
    if (this.#life.destroyed) return;
    if (!all) return this.#notices.error('filter_features_error');
    const features = offeredFor(all, this.search().fields?.finality as PropertyFinality | undefined);
    const chosen = await this.#navigation.openModal(
      'FeaturesComponent',
      { features, featuresSelected: this.search().features ?? {} },
      MEDIUM,
    );
    // Canceling gives undefined and keeps the search, but confirming without ticks gives `[]`,
    // which is truthy and clears the features. The update starts from the search as it is now, so
    // changes made while the picker was open survive. Categories without a choice are stored as
    // empty lists, which `featureGroups` skips.
    if (chosen) this.search.update((search) => ({ ...search, features: featuresByCategory(features, chosen) }));
  }
}
