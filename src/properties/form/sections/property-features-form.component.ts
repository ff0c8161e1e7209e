/*
 * Edits a property's features, sun position and year of construction. The features shown are
 * computed from the form and are changed in a modal, whose result is grouped again and written
 * back to the form. The years on offer depend on the stage, which is set elsewhere in the same
 * form, so the list follows when the stage changes.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { PropertyFeatureGroups } from '#settings/property-feature';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { featureGroups, featuresByCategory, offeredFor } from '../../inputs/feature-choice';
import { FeatureListComponent } from '../../inputs/feature-list.component';
import type { SunPosition } from '../../property';
import { change, type PropertyForm } from '../property-form-rules';
import { createMenuYears } from './data-rules';

/** The property's features, orientation and age. */
@Component({
  selector: 'property-features-form',
  imports: [FeatureListComponent, FormSectionComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <form-section heading="features" [action]="groups().length ? 'modify' : 'add'" (act)="pick()">
      <feature-list [groups]="groups()" />
      <div class="row">
        <select-field
          class="wide"
          listClass="popover-default popover-features"
          [label]="'sun_position' | translate"
          [items]="sunPositions"
          [value]="property().sun_position().value() || 'none'"
          (chosen)="setSunPosition($event.name)"
        />
        <select-field
          class="wide"
          listClass="popover-default popover-features"
          clearable
          [label]="'year_built' | translate"
          [placeholder]="'none' | translate"
          [items]="listYears()"
          [value]="year()"
          (valueChange)="
            property()
              .built()
              .value.set($event ? +$event : null)
          "
        />
      </div>
    </form-section>
  `,
  styleUrl: './sections.css',
})
export class PropertyFeaturesFormComponent {
  readonly property = input.required<PropertyForm>();
  /** The agency's catalogue of features. */
  readonly features = input.required<PropertyFeatureGroups>();

  readonly #navigation = inject(Navigation);
  protected readonly sunPositions = ['none', 'north face', 'south face', 'east face', 'west face'];
  /**
   * Both null and 0 become an empty string, so that the field shows its placeholder instead of a
   * year. The template does the reverse and stores null when the year is cleared.
   */
  protected readonly year = computed(() => String(this.property().built().value() || ''));
  protected readonly groups = computed(() => featureGroups(this.property().features().value()));
  /**
   * The list ends at 1700. With 2024 as the current year a finished building gets 2024 down to
   * 1700, which is 325 entries, and one in construction starts at 2034 with 335.
   */
  protected readonly listYears = computed(() =>
    createMenuYears(this.property().stage().value(), new Date().getFullYear()),
  );

  protected setSunPosition(name: string): void {
    change(this.property(), { sun_position: name as SunPosition });
  }

  protected async pick(): Promise<void> {
    const { finality, features: featuresSelected } = this.property()().value();
    // The present selection is passed along with the finality, as both have a say in what is
    // offered. The same list goes to the modal and to the grouping afterwards, so a chosen feature
    // can be matched to its category.
    const features = offeredFor(this.features(), finality, featuresSelected);
    const chosen = await this.#navigation.openModal(
      'FeaturesComponent',
      { features, featuresSelected },
      { style: 'modal-tablet-full-screen modal-desktop-medium-size form-feature-desktop', closeOnOutside: false },
    );
    // Closing the modal without a result leaves the features as they were.
    if (chosen) change(this.property(), { features: featuresByCategory(features, chosen) });
  }
}
