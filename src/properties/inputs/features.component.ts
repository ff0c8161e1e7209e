/*
 * Lets the user tick features in tabs and closes the screen with the ticked ones. The earlier
 * choice comes either grouped by category or as a flat list, and is first turned into the
 * catalogue's own objects, so that everything after it can compare by identity. Ticks from all
 * tabs gather in one signal, and confirming maps them to the form that fits the kind of choice
 * given.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { PropertyFeature, PropertyFeatureGroups } from '#settings/property-feature';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { type ChosenFeature, keyedIn, namedIn } from './feature-choice';

/**
 * `category` must equal the catalogue's key exactly, while `name` is a translation key. A further
 * category in the catalogue needs an entry here to get a tab.
 */
const SEGMENTS = [
  { value: 'property', name: 'property', category: 'Imóvel' },
  { value: 'common', name: 'common_areas', category: 'Áreas Comuns' },
  { value: 'others', name: 'others', category: 'Outros' },
  { value: 'url', name: 'features_by_url', category: 'features_by_url' },
];

/**
 * Selects features from the agency's catalogue and closes with them as one list, which `featuresByCategory` groups. It
 * works on its own copy, so that canceling changes nothing.
 */
@Component({
  selector: 'features',
  imports: [PageHeaderComponent, TabBarComponent, TranslatePipe],
  template: `
    <page-header [title]="'features' | translate" />
    <tab-bar [tabs]="segments()" [(selected)]="segmentFeatures" />
    <div class="cards" role="tabpanel">
      @for (feature of shown(); track feature) {
        <label>
          <input
            type="checkbox"
            class="check_features"
            [checked]="checked().includes(feature)"
            (change)="selectFeature(feature)"
          />
          {{ feature.name }}
        </label>
      } @empty {
        <p>{{ 'features_none_here' | translate }}</p>
      }
    </div>
    <footer>
      <span role="status">{{ 'features_chosen' | translate: { count: checked().length } }}</span>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="sendFeatures()">{{ 'confirm' | translate }}</button>
    </footer>
  `,
  styleUrl: './features.component.css',
})
export class FeaturesComponent {
  readonly features = input.required<PropertyFeatureGroups>();
  readonly featuresSelected = input<Record<string, ChosenFeature[]> | null>();
  /** The features of a rule that distributes deals. They have no categories. */
  readonly rotationFeatureSelected = input<readonly ChosenFeature[] | null>();
  readonly screen = inject<Screen<ChosenFeature[]>>(Screen);

  /**
   * Features by category win if both inputs are given. An empty list still counts as a rule's
   * features, since `[]` is truthy, and so decides the form of the result.
   */
  readonly #rotation = computed(() => (this.featuresSelected() ? null : this.rotationFeatureSelected()));
  /**
   * A rule's features are found by key, having no category, and the others by name within their
   * category. Given features that the catalogue lacks drop out here, and so are missing from the
   * result too.
   */
  readonly #given = computed(() => {
    const rotation = this.#rotation();
    return rotation ? keyedIn(this.features(), rotation) : namedIn(this.features(), this.featuresSelected() ?? {});
  });
  /**
   * Holds the ticks of all tabs. If the inputs change, it starts again from the given features.
   */
  protected readonly checked = linkedSignal(this.#given);
  /** The user can remove such features, but not add them. */
  readonly #featureByUrl = computed(() =>
    this.features()['features_by_url']?.some((one) => this.#given().includes(one)),
  );
  /**
   * Depends on what was given and not on what is ticked. Otherwise, unticking the last such
   * feature would remove the tab while the user is on it, with no way to tick it again.
   */
  protected readonly segments = computed(() => SEGMENTS.filter(({ value }) => value !== 'url' || this.#featureByUrl()));
  protected readonly segmentFeatures = signal('property');
  protected readonly shown = computed(
    () => this.features()[SEGMENTS.find(({ value }) => value === this.segmentFeatures())!.category] ?? [],
  );

  selectFeature(feature: PropertyFeature): void {
    // Builds a new array each time: the signal reports a change only for a new reference, and
    // changing the array in place would also alter the one held by `#given`.
    this.checked.update((all) => (all.includes(feature) ? all.filter((one) => one !== feature) : [...all, feature]));
  }

  sendFeatures(): void {
    // A rule gets just a numeric key and the name: "12" becomes 12, and a key that is no number
    // becomes 0. Otherwise each entry is copied before it is marked as checked, which leaves the
    // catalogue's objects unchanged.
    this.screen.close(
      this.checked().map((feature) =>
        this.#rotation() ? { db_id: Number(feature.db_id) || 0, name: feature.name } : { ...feature, checked: true },
      ),
    );
  }
}
