import { booleanAttribute, Component, inject, input, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { WhatsAppCheck, type WhatsAppOption } from './whatsapp-check.service';

/** A switch for a notice by WhatsApp. Switching it on fails unless the agency's integration sends that notice. */
@Component({
  selector: 'whatsapp-switch',
  imports: [SwitchFieldComponent, TranslatePipe],
  template: `
    <switch-field
      [label]="label() | translate"
      [attr.aria-busy]="checking()"
      [checked]="checked()"
      (checkedChange)="switch($event)"
    />
  `,
  styles: `
    :host {
      display: block;
    }
    [aria-busy='true'] {
      opacity: 0.5;
      pointer-events: none;
    }
  `,
})
export class WhatsAppSwitchComponent {
  readonly checked = model.required<boolean>();
  /** A translation key. */
  readonly label = input.required<string>();
  readonly option = input.required<WhatsAppOption>();
  /** Only administrators of the integration may switch it on. */
  readonly adminsOnly = input(false, { transform: booleanAttribute });

  /** The integration doesn't send the notice, so it was switched off again. */
  readonly refused = output();

  readonly #check = inject(WhatsAppCheck);
  protected readonly checking = signal(false);

  protected async switch(on: boolean): Promise<void> {
    this.checked.set(on);
    if (!on || this.checking()) return;
    this.checking.set(true);
    if (!(await this.#check.activeIntegration(this.option(), this.adminsOnly()))) {
      this.checked.set(false);
      this.refused.emit();
    }
    this.checking.set(false);
  }
}
