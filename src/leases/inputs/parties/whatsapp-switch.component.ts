import { booleanAttribute, Component, inject, input, model, output } from '@angular/core';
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
      [attr.aria-busy]="loader()"
      [checked]="checked()"
      (checkedChange)="switch($event)"
    />
    @if (loader()) {
      <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
    }
  `,
  styles: `
    :host {
      display: grid;
      align-items: center;
    }
    :host > * {
      grid-area: 1 / 1;
    }
    .spinner {
      justify-self: end;
    }
    /* Takes the place of the switch, which keeps the focus. */
    [aria-busy='true'] {
      pointer-events: none;
    }
    [aria-busy='true'] ::ng-deep input {
      opacity: 0;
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
  /** Without the integration, the notice can't be switched on. */
  readonly mustExist = input(false, { transform: booleanAttribute });

  /** The integration doesn't send the notice, so it was switched off again. */
  readonly refused = output();

  readonly #check = inject(WhatsAppCheck);
  protected readonly loader = this.#check.loader;
  #checking = false;

  protected async switch(on: boolean): Promise<void> {
    this.checked.set(on);
    if (!on || this.#checking) return;
    this.#checking = true;
    if (!(await this.#check.activeIntegration(this.option(), this.adminsOnly(), this.mustExist()))) {
      this.checked.set(false);
      this.refused.emit();
    }
    this.#checking = false;
  }
}
