/*
 * Reads the features of properties by category and writes them one at a time. The list of active
 * features goes through `orLastAnswer`, while the full list for the settings comes straight from
 * the request. An update reads that full list again, so that `saveOverLatest` can compare the edit
 * with the stored state.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { Merging } from '#core/notices/merging.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { answerChoice, orLastAnswer } from './last-answer';
import type { PropertyFeature, PropertyFeatureGroups } from './property-feature';
import { saveOverLatest } from './save-over-latest';

const lastFeatures = answerChoice<PropertyFeatureGroups>('property_features');

@Injectable({ providedIn: 'root' })
export class PropertyFeaturesService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #merging = inject(Merging);

  /** The active features by category; for the settings, inactive ones as well. */
  getPropertiesFeatures(withInactives = false): Observable<PropertyFeatureGroups> {
    const read = this.#requests.read<PropertyFeatureGroups>(
      `${this.#api.apiUrl()}/property-features`,
      withInactives ? 'with_inactives=true' : '',
    );
    // Both answers have the same type but different content, so only the active features use
    // `lastFeatures`.
    return withInactives ? read : orLastAnswer(read, lastFeatures);
  }

  insert(feature: PropertyFeature, category: string): Observable<unknown> {
    // The category is added here, because a feature knows it only as the key of its group.
    return this.#requests.new_post(
      `${this.#api.apiUrl()}/property-features`,
      JSON.stringify({ property_feature: { ...feature, category } }),
    );
  }

  update(feature: PropertyFeature, before: PropertyFeature): Observable<unknown> {
    // Two groups with the features 1, 2 and 3 become one flat list. Inactive features are
    // included, because they can be edited too.
    const all = this.getPropertiesFeatures(true).pipe(map((groups) => Object.values(groups).flat()));
    return saveOverLatest(this.#merging, all, feature, before, (latest) =>
      this.#requests.new_post(this.#one(latest), JSON.stringify({ property_feature: latest })),
    );
  }

  delete(feature: PropertyFeature): Observable<unknown> {
    return this.#requests.new_delete(this.#one(feature));
  }

  #one(feature: PropertyFeature): string {
    return `${this.#api.apiUrl()}/property-feature/${feature.db_id}`;
  }
}
