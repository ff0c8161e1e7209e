import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { EntryChanges } from './entry-changes';
import { answerChoice, orLastAnswer } from './last-answer';
import type { PropertyFeature, PropertyFeatureGroups } from './property-feature';

const lastFeatures = answerChoice<PropertyFeatureGroups>('property_features');

@Injectable({ providedIn: 'root' })
export class PropertyFeaturesService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** The active features by category; for the settings, inactive ones as well. */
  getPropertiesFeatures(withInactives = false): Observable<PropertyFeatureGroups> {
    const read = this.#requests.read<PropertyFeatureGroups>(
      `${this.#api.apiUrl()}/property-features`,
      withInactives ? 'with_inactives=true' : '',
    );
    return withInactives ? read : orLastAnswer(read, lastFeatures);
  }

  insert(feature: PropertyFeature, category: string): Observable<unknown> {
    return this.#requests.new_post(
      `${this.#api.apiUrl()}/property-features`,
      JSON.stringify({ property_feature: { ...feature, category } }),
    );
  }

  update(feature: EntryChanges<PropertyFeature>): Observable<unknown> {
    return this.#requests.new_post(this.#one(feature), JSON.stringify({ property_feature: feature }));
  }

  delete(feature: PropertyFeature): Observable<unknown> {
    return this.#requests.new_delete(this.#one(feature));
  }

  #one(feature: Pick<PropertyFeature, 'db_id'>): string {
    return `${this.#api.apiUrl()}/property-feature/${feature.db_id}`;
  }
}
