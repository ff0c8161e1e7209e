/*
 * Shows the payment method and the late payment terms of a lease or contract, and reports edits to
 * its parent. It keeps no copy of the values: each edit is emitted as a partial object with the
 * one field that changed, and the parent has to merge it and pass the result back through
 * `charges`. That round trip also reveals the percentage fields, which are rendered only while
 * their switch is on in `charges`. The element's name doesn't select the texts, so contracts must
 * set `texts` as well.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { Lease } from '../lease';
import { receiptMethods } from '../lease-enums';

/**
 * Only these fields are needed, so any object that has them with the same types can be passed, not
 * just a whole lease.
 */
export type Charges = Pick<
  Lease,
  'receipt_method' | 'fine_charge' | 'fine_percent_late_payment' | 'interest_charge' | 'interest_percent_late_payment'
>;

/**
 * How invoices are paid, and fines and interest for late payment. Content is placed in the same group, such as tax
 * switches.
 */
@Component({
  selector: 'charge-controls, contract-charge-controls',
  imports: [ChoiceFieldComponent, FormSectionComponent, InputFieldComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    @let shown = charges();
    <form-section [heading]="texts() + '_charge_controls'">
      <div class="halves">
        <div class="column">
          <choice-field
            id="receipt-method"
            listClass="invoice-popover-default"
            [label]="texts() + '_receipt_method'"
            [prefix]="texts() + '_item_receipt_method_'"
            [options]="methods"
            [value]="shown.receipt_method"
            (valueChange)="changed.emit({ receipt_method: $event })"
          />
          <div id="item-fine-charge" class="late">
            <switch-field
              [label]="texts() + '_fine_charge' | translate"
              [checked]="shown.fine_charge"
              (checkedChange)="changed.emit({ fine_charge: $event })"
            />
            @if (shown.fine_charge) {
              <input-field
                id="fine-percent-late-payment"
                mask="percentage"
                defaultValue="0"
                [label]="'percentage' | translate"
                [value]="shown.fine_percent_late_payment || null"
                (valueChange)="changed.emit({ fine_percent_late_payment: +($event ?? 0) })"
              />
            }
          </div>
          <div id="item-interest-charge" class="late">
            <switch-field
              [label]="texts() + '_interest_charge' | translate"
              [checked]="shown.interest_charge"
              (checkedChange)="changed.emit({ interest_charge: $event })"
            />
            @if (shown.interest_charge) {
              <input-field
                id="interest-percent-late-payment"
                mask="percentage"
                defaultValue="0"
                placeholderFixed="per_day"
                [label]="'percentage' | translate"
                [value]="shown.interest_percent_late_payment || null"
                (valueChange)="changed.emit({ interest_percent_late_payment: +($event ?? 0) })"
              />
            }
          </div>
        </div>
        <div class="column"><ng-content /></div>
      </div>
    </form-section>
  `,
  styleUrl: './blocks.css',
  styles: `
    /* Contracts have few switches here, which follow in the same column. */
    :host(contract-charge-controls) .column {
      grid-column: 1;
    }
    .column {
      display: grid;
      gap: 8px;
    }
    .late {
      display: grid;
      gap: 8px;
      padding-block: 6px;
    }
  `,
})
export class ChargeControlsComponent {
  /** A lease or a contract. */
  readonly charges = input.required<Charges>();
  /** The prefix of the labels' translation keys. */
  readonly texts = input<'lease' | 'contract'>('lease');
  /**
   * Carries just the edited field, to be merged into the record rather than to replace it. Turning
   * off a switch emits `{ fine_charge: false }` and leaves the stored percentage as it was. The
   * percentage fields emit numbers: "2.5" becomes 2.5, and a cleared field, which gives null,
   * becomes 0. In the other direction, a stored 0 is passed to the field as null.
   */
  readonly changed = output<Partial<Charges>>();
  protected readonly methods = receiptMethods;
}
