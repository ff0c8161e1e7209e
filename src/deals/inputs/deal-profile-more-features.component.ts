import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { featureGroups, featuresByCategory } from '#properties/inputs/feature-choice';
import { FeatureListComponent } from '#properties/inputs/feature-list.component';
import type { PropertyFeatureGroups } from '#settings/property-feature';
import { PropertyFeaturesService } from '#settings/property-features.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { DealRotation } from '../deal-rotation';
import type { DealSearchProfile } from '../deal-search-profile';

/** Chooses the property features of a search profile or a rotation rule: `[(profile)]` or `[(dealRotation)]`. */
@Component({
  selector: 'deal-profile-more-features',
  imports: [FeatureListComponent, FormSectionComponent, TranslatePipe],
  template: `
    <form-section
      [heading]="profile() ? 'others_features' : 'property_features_admin'"
      [action]="groups().length ? 'modify' : 'add'"
      (act)="openFeaturesModal()"
    >
      @if (groups().length) {
        <feature-list [groups]="groups()" />
      } @else {
        <p>{{ 'features_any' | translate }}</p>
      }
    </form-section>
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      margin: 0;
      color: var(--ink-second);
    }
  `,
})
export class DealProfileMoreFeaturesComponent<Rule extends Pick<DealRotation, 'property_features'>> {
  readonly profile = input<DealSearchProfile>();
  readonly profileChange = output<DealSearchProfile>();
  readonly dealRotation = input<Rule>();
  readonly dealRotationChange = output<Rule>();

  readonly #features = inject(PropertyFeaturesService);
  readonly #navigation = inject(Navigation);
  readonly #life = inject(DestroyRef);
  readonly #notices = inject(NoticeService);
  #catalogue?: PropertyFeatureGroups;
  protected readonly groups = computed(() => {
    const features = this.dealRotation()?.property_features ?? [];
    return features.length ? [{ category: '', features }] : featureGroups(this.profile()?.features);
  });

  protected async openFeaturesModal(): Promise<void> {
    const features = (this.#catalogue ??= await firstValueFrom(this.#features.getPropertiesFeatures()).catch(
      () => undefined,
    ));
    if (this.#life.destroyed) return;
    if (!features) return this.#notices.error('filter_features_error');
    const chosen = await this.#navigation.openModal(
      'FeaturesComponent',
      {
        features,
        featuresSelected: this.profile()?.features,
        rotationFeatureSelected: this.dealRotation()?.property_features,
      },
      MEDIUM,
    );
    if (!chosen) return;
    const groups = Object.entries(featuresByCategory(features, chosen)).filter(([, list]) => list.length);
    const [profile, rule] = [this.profile(), this.dealRotation()];
    if (profile) return this.profileChange.emit({ ...profile, features: Object.fromEntries(groups) });
    const property_features = groups.flatMap(([, list]) =>
      list.map(({ name, db_id }) => ({ name, db_id: Number(db_id) })),
    );
    if (rule) this.dealRotationChange.emit({ ...rule, property_features });
  }
}
