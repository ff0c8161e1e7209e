/*
 * Shows features in cards by category and saves what the feature form returns. One kept reading
 * feeds the computed groups, and CatalogueActions holds the function that reads again. Adding and
 * editing share one method, which opens the form, sends the result and calls itself after a
 * refusal. The menu uses that same method for editing, and goes straight to the service for
 * switching and deleting.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { KeptReading } from '#core/requests/reading';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import type { PropertyFeature } from '../property-feature';
import { PropertyFeaturesService } from '../property-features.service';
import { propertyFinalities } from '../property-type';
import { CatalogueActions } from '#widgets/catalogue/catalogue-actions';
import { CatalogueCardComponent } from '#widgets/catalogue/catalogue-card.component';
import { CatalogueFrameComponent } from '#widgets/catalogue/catalogue-frame.component';
import { CatalogueRowComponent } from '#widgets/catalogue/catalogue-row.component';

/** Categories are shown even if they are empty, so that features can be added. */
const CATEGORIES = ['Imóvel', 'Áreas Comuns', 'Outros'];

/** The features that properties can have, by category. */
@Component({
  selector: 'property-features-page',
  imports: [
    CatalogueCardComponent,
    CatalogueFrameComponent,
    CatalogueRowComponent,
    ReadingNoteComponent,
    TranslateKnownPipe,
  ],
  template: `
    <catalogue-frame cards wide heading="property_features_admin" [adds]="false">
      @for (group of propertyFeatures(); track group.category) {
        <catalogue-card
          folds="always"
          [addLabel]="group.adds ? 'feature_new' : ''"
          [heading]="group.category | translateKnown"
          [count]="group.features.length"
          (add)="featureForm(group.category)"
        >
          @for (feature of group.features; track feature.db_id) {
            <catalogue-row
              [name]="feature.name"
              [more]="finalitiesOf(feature)"
              [active]="feature.active"
              (edit)="featureForm(group.category, feature)"
              (options)="featureMenuShow($event, feature, group.category)"
            />
          }
        </catalogue-card>
      } @empty {
        <reading-note [failure]="read.failureText()" (again)="read.again()" />
      }
    </catalogue-frame>
  `,
})
export class PropertyFeaturesPage {
  readonly #service = inject(PropertyFeaturesService);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #actions = new CatalogueActions(() => this.read.again());

  protected readonly read = new KeptReading(() => this.#service.getPropertiesFeatures(true), 'list_load_error');
  protected readonly propertyFeatures = computed(() => {
    const groups = this.read.value();
    // With no groups to show, the template falls to its empty branch, where the reading note shows
    // a failure and offers another try.
    if (!groups) return [];
    // The set keeps first occurrences in order, so the fixed categories come first and none
    // appears twice. If the server has 'Outros' and 'Extra', the cards are 'Imóvel', 'Áreas
    // Comuns', 'Outros', 'Extra'.
    return [...new Set([...CATEGORIES, ...Object.keys(groups)])].map((category) => ({
      category,
      features: groups[category] ?? [],
      adds: CATEGORIES.includes(category),
    }));
  });

  protected finalitiesOf(feature: PropertyFeature): string {
    // Each finality has its own flag on the feature, named 'type_' plus the finality. A renamed
    // finality would silently find no flag. The texts follow the order of propertyFinalities.
    const offeredFor = propertyFinalities.filter((finality) => feature[`type_${finality}`]);
    return offeredFor.map((finality) => this.#texts.getTranslation(finality)).join(', ');
  }

  /**
   * The form only returns the feature, and this page saves it. If the server refuses, the form opens again with the
   * typed text.
   */
  protected async featureForm(category: string, feature?: PropertyFeature, stored = feature): Promise<void> {
    // After a refusal, feature is the typed version, so the form is filled with that and not with
    // what the server has.
    const params = { popoverState: feature?.db_id ? 'edit' : 'new', feature };
    const typed = await this.#navigation.openModal('PropertyFeatureFormComponent', params, { style: 'modal-question' });
    // Closing the form without a result ends here, which is also the way out of the repeated
    // attempts.
    if (!typed) return;
    // The stored feature stays the same through repeated edits, so update can still compare with
    // the state before the first one. For a new feature it is undefined, and the parameter's
    // default makes it the typed one on the next try. That remains an insert as long as the typed
    // feature has no db_id.
    const write = stored?.db_id ? this.#service.update(typed, stored) : this.#service.insert(typed, category);
    if (!(await this.#actions.send(write))) await this.featureForm(category, typed, stored);
  }

  protected featureMenuShow(event: Event, feature: PropertyFeature, category: string): Promise<void> {
    return this.#actions.showOptions(event, {
      name: feature.name,
      active: feature.active,
      edit: () => this.featureForm(category, feature),
      // Update receives the changed copy first and the unchanged feature second, in the same order
      // as after the form.
      setActive: (active) => this.#service.update({ ...feature, active }, feature),
      remove: () => this.#service.delete(feature),
    });
  }
}
