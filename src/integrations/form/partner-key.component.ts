import { Component, computed, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { HIDDEN_KEY } from '../integration';

/** The key of a partner. A stored key is hidden and sent back unchanged, unless the user enters a new one. */
@Component({
  selector: 'partner-key',
  imports: [FormField, InputFieldComponent, TranslatePipe],
  template: `
    <input-field
      select
      autocomplete="off"
      [label]="label() | translate"
      [helperText]="(isStored() ? 'integration_key_stored' : hint()) | translate"
      [formField]="key()"
    />
  `,
})
export class PartnerKeyComponent {
  readonly key = input.required<FieldTree<string>>();
  /** Translation keys. */
  readonly label = input('integration_api_key');
  readonly hint = input('integration_key_hint');

  protected readonly isStored = computed(() => this.key()().value().startsWith(HIDDEN_KEY));
}
