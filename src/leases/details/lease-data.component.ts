/*
 * Arranges the cards of a lease in a main and a side column and passes each one its part of the
 * lease. Data flows down through the inputs, and the actions of the cards are emitted again for
 * the parent, so nothing is saved or generated here. Cards for the checklist, beneficiaries,
 * guarantee and insurances appear only when there is something to show, while the card of the
 * tenants is always there. The headings of people turn plural from two entries on.
 */
import { Component, computed, input, output } from '@angular/core';
import { AgreementCardsComponent } from '../inputs/cards/agreement-cards.component';
import { ChecklistCardComponent } from '../inputs/cards/checklist-card.component';
import { InsurancesCardComponent } from '../inputs/cards/insurances-card.component';
import { NoticesCardComponent } from '../inputs/cards/notices-card.component';
import { PropertyCardComponent } from '../inputs/cards/property-card.component';
import type { Lease, LeaseChecklistItem, LeaseNotification } from '../lease';
import { LeaseChargesComponent } from './lease-charges.component';
import { LeaseContactComponent } from './lease-contact.component';
import { LeaseDetailsGuaranteeComponent } from './lease-details-guarantee.component';
import { LeaseDataComponent } from './lease-info.component';

/** Labels of the notices, the same as in the wizard. The first five stand in the left column. */
const NOTICES: Record<keyof LeaseNotification, string> = {
  send_due_notification_to_sponsor: 'lease_notice_overdue_sponsor',
  send_guarantee_closeduedate_to_tenant: 'lease_notice_guarantee',
  send_insurance_closeduedate_to_tenant: 'lease_notice_insurance',
  send_invoice_to_tenant: 'lease_notice_invoice',
  send_invoice_to_tenant_whatsapp: 'lease_notice_invoice_whatsapp',
  send_landlord_onlending_whatsapp: 'lease_notice_onlending_whatsapp',
  send_notification_readjustment: 'lease_notice_readjustment',
  send_onlending_to_landlord: 'lease_notice_onlending',
  send_overdue_notification_to_tenant: 'lease_notice_overdue',
  send_whatsapp_notification_readjustment: 'lease_notice_readjustment_whatsapp',
};

/**
 * All cards about a lease. The names are crossed, but fixed: `lease-data` is `LeaseInfoComponent`, and `lease-info` is
 * `LeaseDataComponent`.
 */
@Component({
  selector: 'lease-data',
  imports: [
    AgreementCardsComponent,
    ChecklistCardComponent,
    InsurancesCardComponent,
    LeaseChargesComponent,
    LeaseContactComponent,
    LeaseDataComponent,
    LeaseDetailsGuaranteeComponent,
    NoticesCardComponent,
    PropertyCardComponent,
  ],
  template: `
    @let shown = lease();
    <agreement-cards [createdAt]="shown.created_at" (goToActivities)="goToActivities.emit()">
      @if (shown.checklist.length) {
        <lease-checklist
          kind="lease"
          [checkList]="shown.checklist"
          [disabled]="!canWrite()"
          (updateChecklist)="updateChecklist.emit($event)"
        />
      }
      <lease-info
        [lease]="shown"
        [canWrite]="canWrite()"
        [generation]="generation()"
        (generateNextInvoice)="generateNextInvoice.emit()"
        (openLeaseWizardSteps)="openLeaseWizardSteps.emit($event)"
      />
      <lease-charges [lease]="shown" />
      <notices-card [emptyText]="emptyText()" [notices]="notices()" />

      <ng-container side>
        <lease-details-property [property]="shown.property" />
        @if (shown.beneficiaries.length) {
          <lease-contact
            [leaseContactType]="shown.beneficiaries.length > 1 ? 'beneficiaries' : 'beneficiary'"
            [leaseBeneficiaries]="shown.beneficiaries"
          />
        }
        <lease-contact
          [leaseContactType]="shown.tenants.length > 1 ? 'tenants' : 'tenant'"
          [leaseTenants]="shown.tenants"
        />
        @if (shown.property?.owners; as owners) {
          <lease-contact
            [leaseContactType]="owners.length > 1 ? 'landlords' : 'landlord'"
            [leasePropertyOwners]="owners"
          />
        }
        @if (shown.guarantee.guarantee_type) {
          <lease-details-guarantee [leaseGuarantee]="shown.guarantee" />
        }
        @if (shown.insurances.length) {
          <lease-details-insurance [insurances]="shown.insurances" />
        }
      </ng-container>
    </agreement-cards>
  `,
})
export class LeaseInfoComponent {
  /**
   * The template reads the lengths of `checklist`, `beneficiaries`, `tenants` and `insurances`
   * directly, so these lists must exist, even if empty, as must `guarantee` and `notification`.
   * Only `property` may be missing.
   */
  readonly lease = input.required<Lease>();
  /**
   * False by default, so the checklist stays disabled until the parent grants writing.
   */
  readonly canWrite = input(false);
  /**
   * Held by the parent and handed on to `lease-info`; emitting `generateNextInvoice` doesn't
   * change it here.
   */
  readonly generation = input<'ready' | 'running' | 'done'>('ready');
  /**
   * Passes on the list from the checklist's card. The lease shown stays the same until the parent
   * binds a new one.
   */
  readonly updateChecklist = output<LeaseChecklistItem[]>();
  readonly generateNextInvoice = output();
  /** Emits the step of the wizard to open. */
  readonly openLeaseWizardSteps = output<number>();
  readonly goToActivities = output();

  /**
   * Gives the labels of the notices that are switched on, in two columns. With only
   * `send_invoice_to_tenant` and `send_onlending_to_landlord` on, the result is
   * [['lease_notice_invoice'], ['lease_notice_onlending']].
   */
  protected readonly notices = computed(() => {
    const { notification } = this.lease();
    // Turns a missing flag into false, so its label is left out.
    const shown = ([flag]: [string, string]): boolean => !!notification[flag as keyof LeaseNotification];
    // Entries keep the order in which `NOTICES` is written, so moving a line there can move its
    // label to the other column. The split comes before the filter: a label keeps its column
    // whichever others are off, and a column without notices stays as an empty list.
    const columns = [Object.entries(NOTICES).slice(0, 5), Object.entries(NOTICES).slice(5)];
    return columns.map((column) => column.filter(shown).map(([, name]) => name));
  });
  /** The services may send notices that aren't listed. */
  protected readonly emptyText = computed(() =>
    Object.values(this.lease().notification).includes(true) ? '' : 'message_empty_lease_notifications',
  );
}
