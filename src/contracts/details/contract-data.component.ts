/*
 * Lays out a contract in two parts: checklist, terms, charges and notices in the main one,
 * property, contacts and insurances at the side. It holds no state of its own: headings and notice
 * labels are derived from the contract passed in. Changes go the other way, as events for the
 * parent to handle, and a ticked checklist comes back as part of the next contract. The checklist,
 * property and insurance cards are left out when there is nothing to show in them.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AgreementCardsComponent } from '#leases/inputs/cards/agreement-cards.component';
import { ChecklistCardComponent } from '#leases/inputs/cards/checklist-card.component';
import { InsurancesCardComponent } from '#leases/inputs/cards/insurances-card.component';
import { NoticesCardComponent } from '#leases/inputs/cards/notices-card.component';
import { PartyRowComponent } from '#leases/inputs/cards/party-row.component';
import { PropertyCardComponent } from '#leases/inputs/cards/property-card.component';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import type { Contract, ContractChecklistItem } from '../contract';
import { noticeGroups } from '../contract-notices';
import { ContractChargesComponent } from './contract-charges.component';
import { ContractInfoComponent } from './contract-info.component';
import type { ContractInvoicing } from './contract-invoicing';

/** The notices in the order in which the two columns show them. */
const ABOUT_INVOICES = [
  'send_overdue_notification_to_contact',
  'send_invoice_to_contact',
  'send_invoice_to_contact_whatsapp',
];
/**
 * Each name must equal the field of a notice in noticeGroups; one without a match is skipped
 * silently.
 */
const OTHERS = [
  'send_whatsapp_notification_readjustment',
  'send_notification_readjustment',
  'send_insurance_close_due_date_to_contact',
];

/** All data of a contract. */
@Component({
  selector: 'contract-data',
  imports: [
    AgreementCardsComponent,
    ChecklistCardComponent,
    ContractChargesComponent,
    ContractInfoComponent,
    DetailsCardComponent,
    InsurancesCardComponent,
    NoticesCardComponent,
    PartyRowComponent,
    PropertyCardComponent,
    TranslatePipe,
  ],
  template: `
    @let shown = contract();
    <agreement-cards [createdAt]="shown.created_at" (goToActivities)="goToActivities.emit()">
      @if (shown.checklist.length) {
        <contract-checklist
          kind="contract"
          [checkList]="shown.checklist"
          [disabled]="!canWrite()"
          (updateChecklist)="updateChecklist.emit($event)"
        />
      }
      <contract-info [contract]="shown" [invoicing]="invoicing()">
        <contract-charges [contract]="shown" />
        <notices-card [emptyText]="emptyText()" [notices]="notices()" />
      </contract-info>

      <ng-container side>
        @if (shown.property) {
          <contract-details-property [property]="shown.property" />
        }
        <details-card [heading]="contactsTitle() | translate">
          <div class="rows">
            @for (contact of shown.contacts; track $index) {
              <party-row [party]="contact" />
            }
          </div>
        </details-card>
        @if (shown.insurances.length) {
          <contract-details-insurance [insurances]="shown.insurances" />
        }
      </ng-container>
    </agreement-cards>
  `,
  styleUrl: '../../leases/inputs/cards/cards.css',
  styles: `
    .rows {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(300px, 100%), 1fr));
    }
  `,
})
export class ContractDataComponent {
  readonly contract = input.required<Contract>();
  readonly canWrite = input(false);
  /**
   * Made by the parent and handed on to contract-info, so its state outlives this component when
   * the parent removes it.
   */
  readonly invoicing = input.required<ContractInvoicing>();
  readonly updateChecklist = output<ContractChecklistItem[]>();
  readonly goToActivities = output();

  protected readonly contactsTitle = computed(() => {
    const { contract_type, contacts } = this.contract();
    // A sale with two contacts gives 'customers'; any other type with one contact, or none, gives
    // 'client'.
    const [one, several] = contract_type === 'sale' ? ['customer', 'customers'] : ['client', 'clients'];
    return contacts.length > 1 ? several : one;
  });
  protected readonly notices = computed(() => {
    const { contract_type, notification } = this.contract();
    // The groups depend on the contract type, so a notice that is on but not offered for this type
    // gets no label.
    const all = noticeGroups(contract_type).flatMap((group) => group.notices);
    // Keeps the order of the given fields, not that of the groups. A notice that is off or not
    // found gives an empty array, which flatMap drops: with only the second of OTHERS on, the
    // result is one label without gaps.
    const labelsOf = (fields: readonly string[]): string[] =>
      fields.flatMap((name) => all.find(({ field }) => field === name && notification[field])?.label ?? []);
    return [labelsOf(ABOUT_INVOICES), labelsOf(OTHERS)];
  });
  /** Daily contracts don't list notices about readjustments, but may have them on. */
  protected readonly emptyText = computed(() =>
    Object.values(this.contract().notification).includes(true) ? '' : 'message_empty_contract_notifications',
  );
}
