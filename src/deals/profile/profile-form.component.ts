import { Component, computed, effect, inject, input, linkedSignal, untracked } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { form, FormField, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { differ } from '#core/utils/differ';
import { PropertyAccommodationsComponent } from '#properties/inputs/filter/property-accommodations.component';
import { PropertiesService } from '#properties/properties.service';
import { propertyFinalities, type PropertyFinality } from '#settings/property-type';
import { PropertyTypeService } from '#settings/property-type.service';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { Deal } from '../deal';
import { constructionStages, type DealSearchProfile } from '../deal-search-profile';
import { DealProfileMoreFeaturesComponent } from '../inputs/deal-profile-more-features.component';
import { DealProfileNearbyComponent } from './deal-profile-nearby.component';
import { profileToEdit, typesOf, unitAmong } from './profile-rules';

/** Edits a search profile and closes with it. The caller saves it with the deal. */
@Component({
  selector: 'profile-form',
  imports: [
    DealProfileMoreFeaturesComponent,
    DealProfileNearbyComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    PropertyAccommodationsComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './profile-form.component.html',
  styleUrls: ['../../widgets/forms/form-columns.css', '../inputs/field-rows.css'],
})
export class ProfileFormComponent {
  readonly profile = input<DealSearchProfile>();
  readonly deal = input<Deal>();
  readonly locale = input<string>();
  /** An earlier edit that couldn't be saved. */
  readonly typed = input<DealSearchProfile>();
  readonly screen = inject<Screen<DealSearchProfile>>(Screen);

  readonly #notices = inject(NoticeService);
  readonly #types = inject(PropertyTypeService);
  readonly #properties = inject(PropertiesService);
  readonly #language = inject(TextsService).locale;
  readonly #opened = linkedSignal(() => profileToEdit(this.profile()));
  protected readonly draft = linkedSignal(() => profileToEdit(this.typed() ?? this.profile()));
  protected readonly form = form(this.draft, (path) => required(path.type, { message: 'profile_type_necessary' }));
  protected readonly attempts = new SaveAttempts(this.form, 'profile-form');

  protected readonly finalityList = propertyFinalities;
  protected readonly stageList = constructionStages;
  protected readonly rooms = ['bedroom', 'suite', 'bathroom', 'garage'] as const;
  protected readonly types = rxResource({ stream: () => this.#types.getPropertyTypes() });
  readonly #propertyTypes = computed(() => (this.types.hasValue() ? this.types.value() : []));
  protected readonly filteredPropertyType = computed(() => typesOf(this.#propertyTypes(), this.draft().finality));
  readonly #measures = rxResource({
    params: () => this.locale() || this.#language(),
    stream: ({ params }) => this.#properties.getPropertyMeasures(params),
  });
  protected readonly units = computed(() =>
    this.#measures.hasValue() ? this.#measures.value().map(({ initials }) => initials) : [],
  );

  constructor() {
    keepTyped({ isChanged: () => differ(this.draft(), this.#opened()) });
    effect(() => this.types.error() && this.#notices.error('get_subtype_error'));
    effect(() => {
      const [types, units] = [this.#propertyTypes(), this.units()];
      // Values that the form fills itself don't count as changes.
      const complete = (profile: DealSearchProfile): DealSearchProfile => ({
        ...profile,
        type: profile.type || (typesOf(types, profile.finality)[0] ?? ''),
        measure_type: unitAmong(units, profile.measure_type),
      });
      untracked(() => [this.draft, this.#opened].forEach((profile) => profile.update(complete)));
    });
  }

  protected change(changes: Partial<DealSearchProfile>): void {
    this.draft.update((profile) => ({ ...profile, ...changes }));
  }

  /** A chosen type stays, even if it belongs to another finality. */
  protected setFinality(name: string): void {
    this.change({ finality: name as PropertyFinality });
    this.change({ type: this.draft().type || (this.filteredPropertyType()[0] ?? '') });
  }

  protected saveProfile(): void {
    if (!this.attempts.check()) return;
    const { minimum_area, neighborhoods, cities, ...profile } = this.draft();
    this.screen.close({
      ...profile,
      minimum_area: Number(minimum_area) || 0,
      neighborhoods: neighborhoods.filter(Boolean),
      cities: cities.filter(Boolean),
    });
  }
}
