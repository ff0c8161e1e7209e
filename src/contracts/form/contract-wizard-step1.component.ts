import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { ParentNameEnum } from '#contacts/contact-enums';
import { ChosenPropertyComponent } from '#leases/inputs/chosen-property.component';
import { PayerContactsComponent } from '#leases/inputs/parties/payer-contacts.component';
import { TermFieldsComponent } from '#leases/inputs/term-fields.component';
import type { LeaseTenant } from '#leases/lease';
import type { PropertyPickerParams } from '#properties/inputs/property-picker.service';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { type ContractStatus, contractStatuses, contractTypes } from '../contract-enums';
import { ContractDraft } from './contract-draft.service';
import { ContractInsuranceComponent } from './contract-insurance.component';
import { ContractValueControlsComponent } from './contract-value-controls.component';

/** The terms of the contract: parties, duration and value. */
@Component({
  selector: 'contract-wizard-step1',
  imports: [
    ChoiceFieldComponent,
    ChosenPropertyComponent,
    ContractInsuranceComponent,
    ContractValueControlsComponent,
    FormSectionComponent,
    InputTextareaComponent,
    PayerContactsComponent,
    TermFieldsComponent,
    TranslatePipe,
  ],
  templateUrl: './contract-wizard-step1.component.html',
  styleUrl: '../../leases/inputs/blocks.css',
  styles: `
    .parties {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(420px, 100%), 1fr));
      align-items: start;
      gap: 12px;
    }
  `,
})
export class ContractWizardStep1Component {
  protected readonly hasProperties = hasProperties;
  readonly accountType = input.required<string>();

  protected readonly draft = inject(ContractDraft);
  protected readonly parentName = ParentNameEnum.contract;
  protected readonly statuses: ContractStatus[] = contractStatuses.slice(0, 4);
  protected readonly forSale: PropertyPickerParams = { interest: 'sale', status: ['available'] };
  protected readonly types = computed(() =>
    contractTypes.filter((type) => type !== 'sale' || hasProperties(this.accountType())),
  );
  readonly #contacts = computed(() => this.draft.contract().contacts);
  readonly #property = computed(() => this.draft.contract().property);
  /** The block is made for leases, whose parties have a single phone. */
  protected readonly parties = computed(() =>
    this.#contacts().map((contact): LeaseTenant => ({ ...contact, emails: [], phone: null })),
  );
  protected readonly property = computed(() => {
    const property = this.#property();
    return property && { ...property, owners: property.owners ?? [] };
  });

  protected setContacts(parties: LeaseTenant[]): void {
    const known = new Map(this.#contacts().map(({ db_id, phone }) => [db_id, phone]));
    const contacts = parties.map(({ phone, ...party }) => ({
      ...party,
      phone: known.get(party.db_id) ?? (phone ? [phone] : []),
    }));
    this.draft.change({ contacts });
  }
}
