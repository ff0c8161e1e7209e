/*
 * Binds the inputs for a network's name, description, picture, privacy and sharing periods to the
 * wizard's field tree. The step has no state of its own, so typing changes the wizard's draft at
 * once. The picture takes another path: its picker gets the current value and reports a new one,
 * which the step writes into the draft itself.
 */
import { Component, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputItemComponent } from '#widgets/fields/input-item.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { ImagePickerComponent } from '#widgets/pictures/image-picker.component';
import type { NetworkDraft } from './network-draft';

/** The name of a network and what its members share. */
@Component({
  selector: 'network-wizard-step1',
  imports: [
    FormField,
    FormSectionComponent,
    ImagePickerComponent,
    InputFieldComponent,
    InputItemComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    @let fields = network();
    <form-section>
      <div class="identity">
        <image-picker
          [image]="fields.profile_image_url().value()"
          [imageRounded]="true"
          (afterGetImage)="saveProfileImage($event)"
        />
        <div>
          <input-field controlName="name" [label]="'name' | translate" [formField]="fields.name" />
          <input-item inputType="textArea" labelName="description" [formField]="fields.description" />
        </div>
      </div>
    </form-section>
    <form-section heading="network_sharing">
      <switch-field
        [label]="'netwtork_is_private' | translate"
        [description]="'network_is_private_description' | translate"
        [formField]="fields.private"
      />
      <switch-field
        [label]="'netwtork_allow_sync_only_real_estate' | translate"
        [description]="'netwtork_allow_sync_description' | translate"
        [formField]="fields.allow_sync_only_real_estate"
      />
      <div class="periods">
        <input-field
          mask="days"
          [label]="'show_only_updated_rental_properties_at' | translate"
          [formField]="fields.rental_updated_days"
        />
        <input-field
          mask="days"
          [label]="'show_only_updated_sale_properties_at' | translate"
          [formField]="fields.sale_updated_days"
        />
      </div>
      <p class="note">{{ 'network_periods_note' | translate }}</p>
    </form-section>
  `,
  styleUrls: ['../../settings/inputs/field-grid.css', './steps.css'],
  styles: `
    .periods {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(300px, 100%), 1fr));
      gap: 12px;
    }
  `,
})
export class NetworkWizardStep1Component {
  /**
   * The live tree of the whole draft. Calling the input gives the tree, and calling the tree gives
   * its state, whose value signal can be written.
   */
  readonly network = input.required<FieldTree<NetworkDraft>>();

  /**
   * Null is accepted too and then replaces both picture fields. The picker shows
   * profile_image_url, so the result comes back to it through the draft.
   */
  saveProfileImage(image: string | null): void {
    // Both fields get the same value, so that they don't differ after a change. Build a new object
    // instead of changing the old one, because signals compare objects by identity and wouldn't
    // notice a change in place.
    this.network()().value.update((network) => ({ ...network, profile_image_url: image, profile_image: image }));
  }
}
