/*
 * Lays out the lease's items, its next invoice and the charge settings; a vacation rental gets no
 * withholding switches. The component holds no state of its own: the template reads the lease from
 * the shared LeaseDraft and writes each edit back through `draft.change`, which also marks the
 * draft as having unsaved changes. Most switches set a single field, but the one for withholding
 * must keep the items in step as well. The two discount switches show only while `irrf` is on, and
 * their values stay in the draft when it is switched off.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { ChargeControlsComponent } from '../../inputs/charge-controls.component';
import { LeaseDraft } from '../lease-draft.service';
import { LeaseInvoiceValueComponent } from './lease-invoice-value.component';
import { LeaseItemListComponent } from './lease-item-list.component';
import { withFederalIncomeTax } from './lease-items';

/** The second step: items besides the rent, the next invoice, and how the tenant pays. */
@Component({
  selector: 'lease-wizard-step2',
  imports: [
    ChargeControlsComponent,
    LeaseInvoiceValueComponent,
    LeaseItemListComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    @let lease = draft.lease();
    <lease-item-list />
    <lease-invoice-value />
    <charge-controls [charges]="lease" (changed)="draft.change($event)">
      @if (!draft.isVacationRental()) {
        <switch-field
          [label]="'lease_irrf' | translate"
          [description]="'lease_irrf_automatic_warning' | translate"
          [checked]="lease.irrf"
          (checkedChange)="setWithholding($event)"
        />
        @if (lease.irrf) {
          <div class="options">
            <switch-field
              [label]="'lease_irrf_simplified_discount' | translate"
              [checked]="lease.irrf_simplified_discount"
              (checkedChange)="draft.change({ irrf_simplified_discount: $event })"
            />
            <switch-field
              [label]="'lease_irrf_management_fee_discount' | translate"
              [checked]="lease.irrf_management_fee_discount"
              (checkedChange)="draft.change({ irrf_management_fee_discount: $event })"
            />
          </div>
        }
      }
      <switch-field
        [label]="'lease_nota_fiscal' | translate"
        [description]="'lease_nota_fiscal_description' | translate"
        [checked]="lease.nota_fiscal"
        (checkedChange)="draft.change({ nota_fiscal: $event })"
      />
      <switch-field
        [label]="'lease_dimob' | translate"
        [description]="'lease_dimob_warning' | translate"
        [checked]="lease.include_in_dimob"
        (checkedChange)="draft.change({ include_in_dimob: $event })"
      />
    </charge-controls>
  `,
  styleUrl: '../../inputs/blocks.css',
  styles: `
    .options {
      padding-inline-start: 12px;
      border-inline-start: 2px solid var(--brand-third);
    }
  `,
})
export class LeaseWizardStep2Component {
  protected readonly draft = inject(LeaseDraft);

  /**
   * The empty list removes the withheld taxes together with the switch, without waiting for the
   * server. After switching on, they come back with the next invoice: `irrf` is part of
   * `amountTerms`, so NextInvoice asks again and `withAnswer` inserts the taxes of the answer.
   */
  protected setWithholding(irrf: boolean): void {
    this.draft.change(({ items }) => ({ irrf, items: withFederalIncomeTax(items, [], this.draft.today()) }));
  }
}
