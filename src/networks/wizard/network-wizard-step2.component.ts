/*
 * Edits how a network can be reached, directly in the wizard's draft. The site and cities are
 * bound as form fields. The e-mail addresses, phones and social networks are lists whose inputs
 * take a value and report a new one, so their changes go through one shared writer.
 */
import { Component, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { EmailInputComponent } from '#contacts/inputs/email-input.component';
import { PhoneFormComponent } from '#contacts/inputs/phone-form.component';
import { SocialNetworkInputComponent } from '#contacts/inputs/social-network-input.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { NetworkDraft } from './network-draft';

/** The contact data of a network. */
@Component({
  selector: 'network-wizard-step2',
  imports: [
    EmailInputComponent,
    FormField,
    FormSectionComponent,
    InputFieldComponent,
    PhoneFormComponent,
    SocialNetworkInputComponent,
    TranslatePipe,
  ],
  template: `
    @let fields = network();
    <form-section heading="network_how_reached">
      <email-input [emails]="fields.email().value()" (emailsChange)="put(fields.email, $event)" />
      <phone-form [phones]="fields.phone().value()" (phonesChange)="put(fields.phone, $event)" />
      <input-field [label]="'site' | translate" [formField]="fields.site" />
      <input-field [label]="'network_cities' | translate" [formField]="fields.cities" />
      <social-network-input
        [socialNetworks]="fields.social_networks().value()"
        (socialNetworksChange)="put(fields.social_networks, $event)"
      />
    </form-section>
  `,
  styleUrls: ['../../settings/inputs/field-grid.css', './steps.css'],
})
export class NetworkWizardStep2Component {
  /**
   * The same tree that the other steps write to, so a change here is part of the draft before the
   * step is left.
   */
  readonly network = input.required<FieldTree<NetworkDraft>>();

  /**
   * Asks only for a field whose value can be set, so one method serves lists of different row
   * types.
   */
  protected put<T>(field: () => { value: { set(rows: T[]): void } }, rows: readonly T[] | null | undefined): void {
    // Copies the rows, so that the draft doesn't share its array with the input. Null or undefined
    // becomes an empty list.
    field().value.set([...(rows ?? [])]);
  }
}
