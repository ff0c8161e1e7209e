/*
 * Joins the fee form, the payout settings, the notices and the list of beneficiaries in one step
 * of the wizard. The forms share the draft by injection, so they need no inputs; the one direct
 * link is the event of a new payout type, on which this component asks the list for its
 * beneficiaries again. The management type decides what is shown: for own properties the payout
 * settings are hidden and the list is removed. The notices come from a table that is filtered for
 * the lease, and a switch writes its flag back to the draft.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { WhatsAppOption } from '../../inputs/parties/whatsapp-check.service';
import { WhatsAppSwitchComponent } from '../../inputs/parties/whatsapp-switch.component';
import type { LeaseNotification } from '../../lease';
import { LeaseDraft } from '../lease-draft.service';
import { BeneficiaryItemListComponent } from './beneficiary-item-list.component';
import { LeaseFeeControlsComponent } from './lease-fee-controls.component';
import { LeaseOnlendingControlsComponent } from './lease-onlending-controls.component';

interface Notice {
  /**
   * Names the flag in the lease and also identifies the row in the template's loop, so a field may
   * appear only once in the table.
   */
  field: keyof LeaseNotification;
  /**
   * A translation key. The plain switch receives the translated text, the WhatsApp switch the key
   * itself.
   */
  label: string;
  /** The option of the WhatsApp integration that must be on. */
  option?: WhatsAppOption;
  /** Hides the notice for leases without landlords to pay ("landlord"), or for vacation rentals ("rent"). */
  needs?: 'landlord' | 'rent';
}

/**
 * The order here is the order on the page. Fields and options are separate sets of names:
 * send_invoice_to_tenant is the field of the first row and the option of the second.
 */
const NOTICES: readonly Notice[] = [
  { field: 'send_invoice_to_tenant', label: 'lease_notice_invoice' },
  {
    field: 'send_invoice_to_tenant_whatsapp',
    label: 'lease_notice_invoice_whatsapp',
    option: 'send_invoice_to_tenant',
  },
  { field: 'send_onlending_to_landlord', label: 'lease_notice_onlending', needs: 'landlord' },
  {
    field: 'send_landlord_onlending_whatsapp',
    label: 'lease_notice_onlending_whatsapp',
    option: 'notification_landlord_onlend',
    needs: 'landlord',
  },
  { field: 'send_notification_readjustment', label: 'lease_notice_readjustment', needs: 'rent' },
  {
    field: 'send_whatsapp_notification_readjustment',
    label: 'lease_notice_readjustment_whatsapp',
    option: 'notification_readjustment_lease',
    needs: 'rent',
  },
  { field: 'send_overdue_notification_to_tenant', label: 'lease_notice_overdue' },
  { field: 'send_due_notification_to_sponsor', label: 'lease_notice_overdue_sponsor' },
  { field: 'send_guarantee_closeduedate_to_tenant', label: 'lease_notice_guarantee' },
  { field: 'send_insurance_closeduedate_to_tenant', label: 'lease_notice_insurance' },
];

/** The third step: the agency's fees, payouts to the landlords, and notices. */
@Component({
  selector: 'lease-wizard-step3',
  imports: [
    BeneficiaryItemListComponent,
    FormSectionComponent,
    LeaseFeeControlsComponent,
    LeaseOnlendingControlsComponent,
    SwitchFieldComponent,
    TranslatePipe,
    WhatsAppSwitchComponent,
  ],
  template: `
    <lease-fee-controls />
    <!-- Only hidden, because it knows what the payout was before the user tried other types. -->
    <div [hidden]="!managed()">
      <lease-onlending-controls (calculateBeneficiariesOnlending)="beneficiaries()?.getBeneficiaries()" />
    </div>
    <form-section heading="notifications">
      <div class="halves">
        @for (notice of notices(); track notice.field) {
          @let on = draft.lease().notification[notice.field];
          @if (notice.option; as option) {
            <whatsapp-switch
              [label]="notice.label"
              [option]="option"
              [checked]="on"
              (checkedChange)="set(notice, $event)"
            />
          } @else {
            <switch-field [label]="notice.label | translate" [checked]="on" (checkedChange)="set(notice, $event)" />
          }
        }
      </div>
    </form-section>
    @if (managed()) {
      <beneficiary-item-list />
    }
  `,
  styleUrl: '../../inputs/blocks.css',
})
export class LeaseWizardStep3Component {
  protected readonly draft = inject(LeaseDraft);
  /**
   * Undefined while the list is not rendered, as for own properties, which is why the template
   * calls it with "?.".
   */
  protected readonly beneficiaries = viewChild(BeneficiaryItemListComponent);

  protected readonly managed = computed(() => this.draft.lease().management_fee.management_type !== 'own_properties');
  protected readonly notices = computed(() => {
    // The keys must match the values of "needs", which are looked up here. Of the ten notices, a
    // vacation rental with landlords to pay shows eight, and one of the agency's own properties
    // shows six.
    const has = { landlord: this.managed(), rent: !this.draft.isVacationRental() };
    return NOTICES.filter(({ needs }) => !needs || has[needs]);
  });

  protected set({ field }: Notice, on: boolean): void {
    // Only the flag of this notice changes. A notice that is filtered out therefore keeps its
    // stored value and shows it again when it returns.
    this.draft.change(({ notification }) => ({ notification: { ...notification, [field]: on } }));
  }
}
