/*
 * Lists the draft's properties and lets the user add or remove them, with `item.type` deciding how
 * many. A visit always shows the add button and lists every property, except that the one matching
 * `propertyParentCode` has no remove button. Other items show the button only while they have no
 * property, and list just the first. Picks go through `ItemPickers`, and the results are written
 * back to the `item` model.
 */
import { Component, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { addressLine } from '#properties/address-line';
import { IconRowComponent } from '../icon-row.component';
import { type Draft, withProperties } from './item-draft';
import { ItemPickers } from './item-pickers.service';
import { RemoveButtonComponent } from './remove-button.component';

/** The properties of a visit, or the single property of another item. */
@Component({
  selector: 'item-properties',
  imports: [IconRowComponent, RemoveButtonComponent, TranslatePipe],
  template: `
    @let isVisit = item().type === 'visit';
    @if (isVisit || !item().properties.length) {
      <icon-row [icon]="isVisit ? 'add_circle_outline' : 'home'">
        <button type="button" class="text-link" (click)="searchProperty(isVisit)">
          {{ (isVisit ? 'add_properties_to_visit' : 'add_property') | translate }}
        </button>
      </icon-row>
    }
    @for (property of isVisit ? item().properties : item().properties.slice(0, 1); track property.db_id) {
      @let stays = property.code === propertyParentCode();
      @let name = addressLine(property) || ('property' | translate) + ' ' + property.code;
      @if (isVisit) {
        <icon-row>
          @if (!stays) {
            <remove-button start icon="remove_circle_outline" [name]="name" (removed)="removeProperty($index)" />
          }
          <span [class.cant-remove-property]="stays">{{ name }}</span>
        </icon-row>
      } @else {
        <icon-row icon="home">
          {{ name }}
          @if (removable()) {
            <remove-button end [name]="name" (removed)="removeProperty($index)" />
          }
        </icon-row>
      }
    }
  `,
  styles: `
    :host(:empty) {
      display: none;
    }
  `,
})
export class ItemPropertiesComponent {
  readonly item = model.required<Draft>();
  /**
   * Templates can reach only members of the class, so the imported function is exposed here.
   */
  protected readonly addressLine = addressLine;
  /** The code of the property whose details opened the form. */
  readonly propertyParentCode = input<string | null>();
  /** Whether the single property can be removed. */
  readonly removable = input(true);
  protected readonly pickers = inject(ItemPickers);

  protected async searchProperty(several: boolean): Promise<void> {
    const picked = await this.pickers.properties(this.item(), several);
    // An empty list means that the user cancelled, and the draft then stays as it was.
    if (picked.length) this.item.update((item) => withProperties(item, picked));
  }

  protected removeProperty(index: number): void {
    // The index from the template fits the full list, because `slice(0, 1)` starts at the first
    // entry. If an item that isn't a visit has two properties, removing index 0 deletes the one
    // shown and the second takes its place. `toSpliced` returns a copy, so the array of the
    // earlier draft isn't changed.
    this.item.update((item) => ({ ...item, properties: item.properties.toSpliced(index, 1) }));
  }
}
