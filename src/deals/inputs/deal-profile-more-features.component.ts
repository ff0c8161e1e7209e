/*
 * Shows the chosen features in groups and lets the user change them in a modal. It serves two
 * shapes of data: a search profile keeps features by category, a rotation rule keeps one flat
 * list. Both are turned into groups for display, and the modal's result is turned back into the
 * shape that was bound. The button appears only once the agency's catalogue has loaded, and
 * opening the modal depends on that. The component changes neither object itself but emits a copy
 * to the parent.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { type FeatureGroup, featuresByCategory } from '#properties/inputs/feature-choice';
import { FeatureListComponent } from '#properties/inputs/feature-list.component';
import { PropertyFeaturesService } from '#settings/property-features.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { DealRotation } from '../deal-rotation';
import type { DealSearchProfile } from '../deal-search-profile';

/** Chooses the property features of a search profile or a rotation rule: `[(profile)]` or `[(dealRotation)]`. */
@Component({
  selector: 'deal-profile-more-features',
  imports: [FeatureListComponent, FormSectionComponent, TranslatePipe],
  template: `
    @let heading = profile() ? 'others_features' : 'property_features_admin';
    <form-section [heading]="heading">
      <feature-list class="one-column" [groups]="groups()" />
      @if (featureButtonCaption(); as caption) {
        <button type="button" class="button" (click)="openFeaturesModal()">
          <span class="visually-hidden">{{ heading | translate }}: </span>{{ caption | translate }}
        </button>
      }
    </form-section>
  `,
  styles: `
    :host {
      display: block;
    }
    .button {
      justify-self: start;
    }
  `,
})
export class DealProfileMoreFeaturesComponent<Rule extends Pick<DealRotation, 'property_features'>> {
  readonly profile = input<DealSearchProfile>();
  readonly profileChange = output<DealSearchProfile>();
  readonly dealRotation = input<Rule>();
  readonly dealRotationChange = output<Rule>();

  readonly #navigation = inject(Navigation);
  readonly #features = inject(PropertyFeaturesService);
  readonly #catalogue = rxResource({ stream: () => this.#features.getPropertiesFeatures() });
  /**
   * A profile takes precedence if both inputs are set. A rule's features form one group with an
   * empty category, and a rule without features gives no group.
   */
  protected readonly groups = computed((): FeatureGroup[] => {
    const profile = this.profile();
    const features = this.dealRotation()?.property_features;
    if (!profile) return features?.length ? [{ category: '', features }] : [];
    // Leaves out accessLevel, which sits among the features but isn't shown as a category.
    const { accessLevel: _, ...categories } = profile.features ?? {};
    return Object.entries(categories).map(([category, features]) => ({ category, features }));
  });
  /** Empty, which hides the button, until the agency's features are known. */
  protected readonly featureButtonCaption = computed(() => {
    // Also covers a failed request: reading the value of a resource in an error state would throw.
    if (!this.#catalogue.hasValue()) return '';
    const catalogue = this.#catalogue.value();
    // The picker doesn't offer categories that the agency has emptied.
    const canChange = ({ category, features }: FeatureGroup): boolean =>
      !!features.length && (!this.profile() || !!catalogue[category]?.length);
    // A single group that can be changed is enough for "modify". A rule's group has no category to
    // look up, so for rules any chosen feature will do.
    return this.groups().some(canChange) ? 'modify' : 'add';
  });

  protected async openFeaturesModal(): Promise<void> {
    // Can't be undefined when called from the button, which needs a loaded catalogue to be
    // visible.
    const features = this.#catalogue.value()!;
    const chosen = await this.#navigation.openModal(
      'FeaturesComponent',
      {
        features,
        featuresSelected: this.profile()?.features,
        rotationFeatureSelected: this.dealRotation()?.property_features,
      },
      MEDIUM,
    );
    // Stops only if there is no result. An empty array passes, so the user can clear the
    // selection.
    if (!chosen) return;
    // Categories without a chosen feature are dropped rather than stored as empty lists.
    const groups = Object.entries(featuresByCategory(features, chosen)).filter(([, list]) => list.length);
    // Reads the inputs again after the modal has closed, so that changes the parent made meanwhile
    // aren't overwritten.
    const [profile, rule] = [this.profile(), this.dealRotation()];
    if (profile) return this.profileChange.emit({ ...profile, features: Object.fromEntries(groups) });
    // Flattens the categories for a rule and keeps just name and id, the id as a number: "12"
    // becomes 12.
    const property_features = groups.flatMap(([, list]) =>
      list.map(({ name, db_id }) => ({ name, db_id: Number(db_id) })),
    );
    if (rule) this.dealRotationChange.emit({ ...rule, property_features });
  }
}
