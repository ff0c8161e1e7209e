/*
 * Lists the features chosen for a search and opens a modal to change them. The choice lives in the
 * `queryParams` model alone: the list is computed from it, and the modal's result is written back
 * to it by category.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MEDIUM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { featureGroups, featuresByCategory } from '#properties/inputs/feature-choice';
import { FeatureListComponent } from '#properties/inputs/feature-list.component';
import type { PropertyFeatureGroups } from '#settings/property-feature';
import type { SiteLinkQueryParams } from '../site-menu';

/** Selects the features for a link's search. */
@Component({
  selector: 'site-features-selection',
  imports: [FeatureListComponent, TranslatePipe],
  template: `
    <button type="button" class="button" [disabled]="!features()" (click)="openFeaturesModal()">
      <i class="icon" aria-hidden="true">checklist</i>{{ 'filter_choose_features' | translate }}
    </button>
    <feature-list [groups]="groups()" />
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
    }
    button {
      justify-self: start;
    }
  `,
})
export class SiteFeaturesSelectionComponent {
  readonly queryParams = model.required<SiteLinkQueryParams>();
  /** The agency's features; undefined until they have loaded. */
  readonly features = input<PropertyFeatureGroups>();

  readonly #navigation = inject(Navigation);
  protected readonly groups = computed(() => featureGroups(this.queryParams().feature));

  protected async openFeaturesModal(): Promise<void> {
    // The button is disabled until the features have loaded, so they are defined here.
    const features = this.features()!;
    const chosen = await this.#navigation.openModal(
      'FeaturesComponent',
      { features, featuresSelected: this.queryParams().feature ?? {} },
      MEDIUM_FORM,
    );
    // A modal closed without a result changes nothing. The result is sorted into categories with
    // the same features that the modal offered, and the rest of the search is kept.
    if (chosen) this.queryParams.update((query) => ({ ...query, feature: featuresByCategory(features, chosen) }));
  }
}
