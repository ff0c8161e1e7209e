/*
 * Lets the user pick, remove and complete the property of a lease or contract, and hands each
 * change to the parent through the two-way `property`. Picking shows the picked row at once and
 * then reads the full record; editing the owners ends with the same kind of reading. Both readings
 * share one `LatestAnswer`, whose pending state drives the spinner and holds back the warning
 * about missing owners until the record has been read.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { PropertyPicker, type PropertyPickerParams } from '#properties/inputs/property-picker.service';
import { PropertiesService } from '#properties/properties.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { LeaseProperty } from '../lease';
import { LatestAnswer } from '#core/requests/latest-answer';
import { lacksOwners } from './parties/parties';
import { placeOf, streetOf } from './property-lines';

/**
 * Lets the user choose the property of a lease or contract. `property` changes twice: to the chosen row, then to the
 * whole record with its owners.
 */
@Component({
  selector: 'chosen-property, contract-property',
  imports: [FormSectionComponent, ProfileImageComponent, TranslatePipe],
  template: `
    <form-section heading="property">
      @if (property(); as shown) {
        <div class="line">
          <profile-image [isProperty]="true" [profileImageUrl]="shown.cover_photo?.url" />
          <p>
            <b>{{ address() }}</b>
            <span class="note">{{ place() }}</span>
          </p>
          @if (reading.pending()) {
            <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
          }
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="('remove' | translate) + ' ' + address()"
            [disabled]="disabled()"
            (click)="removeProperty()"
          >
            <i class="icon" aria-hidden="true">remove_circle_outline</i>
          </button>
        </div>
        @if (lacksOwners(shown) && !reading.pending()) {
          <button type="button" class="warning" [disabled]="disabled()" (click)="addOwners(shown)">
            <i class="icon" aria-hidden="true">person_add</i>{{ 'owner_click_to_add' | translate }}
          </button>
        }
      } @else {
        <button type="button" class="add-block" [disabled]="disabled()" (click)="addProperty()">
          <i class="icon" aria-hidden="true">add_circle_outline</i>{{ 'add_property' | translate }}
        </button>
      }
    </form-section>
  `,
  styleUrl: './blocks.css',
  styles: `
    profile-image {
      margin-inline-end: 4px;
    }
    p {
      display: grid;
      flex: 1;
      margin: 0;
    }
    b {
      font-weight: 550;
    }
  `,
})
export class ChosenPropertyComponent {
  /**
   * Null means that no property is chosen, and makes the template offer the button to add one.
   */
  readonly property = model.required<LeaseProperty | null>();
  /** The filter of the property picker, such as `{ interest: 'sale', status: ['available'] }`. */
  readonly search = input<PropertyPickerParams>({});
  readonly disabled = input(false);

  readonly #picker = inject(PropertyPicker);
  readonly #properties = inject(PropertiesService);
  readonly #navigation = inject(Navigation);
  /**
   * Shared by all readings of this component, so that removing the property can cancel whichever
   * one is under way.
   */
  protected readonly reading = new LatestAnswer();
  protected readonly lacksOwners = lacksOwners;
  /**
   * `streetOf` and `placeOf` are also called while the property is null, so they must accept that.
   */
  protected readonly address = computed(() => streetOf(this.property()));
  protected readonly place = computed(() => placeOf(this.property()));

  /**
   * Leaves the current property untouched if the picker returns nothing. The parent's `search` is
   * spread last, so it can override the settings above it, such as `showFilter`.
   */
  async addProperty(): Promise<void> {
    const row = await this.#picker.pickOne({
      notAllowMultiple: true,
      showFilter: true,
      propertySearchType: 'properties',
      ...this.search(),
    });
    if (!row) return;
    // The row may come without owners, but the model needs a list. The empty list is provisional
    // until the whole record replaces it.
    this.property.set({ ...row, owners: row.owners ?? [] });
    this.reading.ask({
      ask: () => this.#properties.getProperty(row._id, row.code, row.db_id),
      take: ({ property }) => this.property.set(property),
    });
  }

  /**
   * Cancels before clearing, since the answer of a reading still under way would otherwise put the
   * removed property back.
   */
  removeProperty(): void {
    this.reading.cancel();
    this.property.set(null);
  }

  /**
   * Opens the edit form for the property, and reads the record again only if the form returns a
   * saved one.
   */
  async addOwners({ _id, db_id, code }: LeaseProperty): Promise<void> {
    const saved = await this.#navigation.openModal(
      'property/edit',
      { _id, form_type: 'edit', dbId: db_id, code },
      LARGE_FORM,
    );
    if (!saved) return;
    // The form doesn't know the e-mail addresses and phones of new owners.
    this.reading.ask({
      // Uses the ids and code of the saved record, not those the form was opened with.
      ask: () => this.#properties.getProperty(saved._id, saved.code, saved.db_id),
      take: ({ property }) => this.property.set(property),
      // The edit is already saved at this point, so if reading fails, the form's own result is
      // shown rather than the state before the edit.
      fail: () => this.property.set(saved),
    });
  }
}
