/*
 * Shows property types in one card for each finality and opens the shared name form to add or
 * rename them. A kept reading supplies the flat list, which a computed value splits into groups.
 * The name form gets a store function, so it can save without knowing what a property type is.
 * CatalogueActions holds the function that reads the list again.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { KeptReading } from '#core/requests/reading';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { fillPropertyType, propertyFinalities, type PropertyType } from '../property-type';
import { PropertyTypeService } from '../property-type.service';
import { CatalogueActions } from '#widgets/catalogue/catalogue-actions';
import { CatalogueCardComponent } from '#widgets/catalogue/catalogue-card.component';
import { CatalogueFrameComponent } from '#widgets/catalogue/catalogue-frame.component';
import { CatalogueRowComponent } from '#widgets/catalogue/catalogue-row.component';
import { NameFormComponent } from '#widgets/catalogue/name-form.component';

/** The types of property, by use. */
@Component({
  selector: 'property-types-page',
  imports: [
    CatalogueCardComponent,
    CatalogueFrameComponent,
    CatalogueRowComponent,
    ReadingNoteComponent,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  template: `
    <catalogue-frame cards wide heading="property_type_admin" [adds]="false">
      @for (group of propertyTypesGroup(); track group.finality) {
        <catalogue-card
          folds="on-small-screens"
          addLabel="property_type_add"
          [heading]="group.finality | translate"
          [count]="group.propertyTypes.length"
          (add)="typeForm({ finality: group.finality })"
        >
          @for (type of group.propertyTypes; track type.db_id) {
            <catalogue-row
              [name]="type.type | translateKnown"
              [active]="type.active"
              (edit)="typeForm(type)"
              (options)="showOptionsType($event, type)"
            />
          }
        </catalogue-card>
      } @empty {
        <reading-note [failure]="types.failureText()" (again)="types.again()" />
      }
    </catalogue-frame>
  `,
})
export class PropertyTypesPage {
  readonly #service = inject(PropertyTypeService);
  readonly #navigation = inject(Navigation);
  readonly #actions = new CatalogueActions(() => this.types.again());

  protected readonly types = new KeptReading(() => this.#service.getPropertyTypes(true), 'list_load_error');
  protected readonly propertyTypesGroup = computed(() => {
    const all = this.types.value();
    // Until there is a list, no groups exist and the template shows the reading note. An empty
    // list is different: it still gives the cards, each with a count of 0.
    if (!all) return [];
    // Cards follow the order of propertyFinalities. A type whose finality isn't among them would
    // appear in no card.
    return propertyFinalities.map((finality) => ({
      finality,
      propertyTypes: all.filter((one) => one.finality === finality),
    }));
  });

  protected typeForm(given: Partial<PropertyType>): Promise<void> {
    // A card's add button gives just the finality, while a row gives its whole type. Filling both
    // makes one complete value that store can copy from.
    const before = fillPropertyType(given);
    // The form speaks of a name, but the entry keeps it in type: { name: 'Loft' } becomes type
    // 'Loft'. The rest of before is kept, so a new type has the finality of the card where it was
    // added.
    const store = ({ name: type }: { name: string }): Observable<unknown> =>
      before.db_id ? this.#service.update({ ...before, type }, before) : this.#service.insert({ ...before, type });
    const heading = before.db_id ? 'property_type_edit' : 'property_type_add';
    // The current name goes in from before.type, the reverse of the renaming in store.
    const params = { heading, renameHint: 'catalogue_rename_hint', name: before.type, store };
    // The promise of the open form is passed on directly, so CatalogueActions can act once it
    // settles.
    return this.#actions.after(this.#navigation.openModal(NameFormComponent, params, SMALL));
  }

  protected showOptionsType(event: Event, type: PropertyType): Promise<void> {
    return this.#actions.showOptions(event, {
      name: type.type,
      active: type.active,
      edit: () => this.typeForm(type),
      // The copy carries the new flag, while the original type goes along as the state before the
      // change.
      setActive: (active) => this.#service.update({ ...type, active }, type),
      remove: () => this.#service.delete(type),
    });
  }
}
