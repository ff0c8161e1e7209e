/*
 * Offers three ways to handle installments and a help link beside them. The choice lives in the
 * two-way `installment` model, so the form around it holds the value, while a click on the link
 * goes to the device.
 */
import { Component, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';

/** Whether invoices can be paid in installments by credit card, and who pays the fees. */
@Component({
  selector: 'installment-field',
  imports: [ChoiceFieldComponent, TranslatePipe],
  template: `
    <choice-field
      label="installment_invoice"
      prefix="invoice_installment_"
      [options]="options"
      [disabled]="readOnly()"
      [(value)]="installment"
    />
    <a class="text-link" [href]="help" (click)="openHelp($event)">{{ 'know_more' | translate }}</a>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 4px 16px;
    }
    /* Narrower fields would cut off the chosen option. */
    choice-field {
      flex: 1 0 280px;
      min-inline-size: 0;
    }
  `,
})
export class InstallmentFieldComponent {
  readonly installment = model.required<string>();
  /**
   * Disables the choice only; the help link still works.
   */
  readonly readOnly = input(false);

  readonly #device = inject(Device);
  protected readonly options = ['disabled', 'tenant', 'agency'];
  protected readonly help = settings.installmentHelpUrl;

  protected openHelp(event: Event): void {
    // Without this, the browser would also follow the link's `href` and leave the page with the
    // form on it.
    event.preventDefault();
    this.#device.openInSystem(this.help);
  }
}
