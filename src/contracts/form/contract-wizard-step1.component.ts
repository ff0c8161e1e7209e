/*
 * Prepares the first step of the form from the shared draft and keeps no state of its own. Its
 * warnings compare the draft with the contract as it was opened and with today. The blocks for
 * parties and property expect the data of a lease, so contacts and property are adapted on their
 * way in, and toContacts() turns the edited parties back into contacts.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { ParentNameEnum } from '#contacts/contact-enums';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ChosenPropertyComponent } from '#leases/inputs/chosen-property.component';
import { PayerContactsComponent } from '#leases/inputs/parties/payer-contacts.component';
import { TermFieldsComponent } from '#leases/inputs/term-fields.component';
import { toParty } from '#leases/inputs/parties/parties';
import type { LeaseParty, LeaseTenant } from '#leases/lease';
import type { PropertyPickerParams } from '#properties/inputs/property-picker.service';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { ContractContact } from '../contract';
import { type ContractStatus, contractStatuses, contractTypes } from '../contract-enums';
import { ContractDraft } from './contract-draft.service';
import { ContractInsuranceComponent } from './contract-insurance.component';
import { ContractValueControlsComponent } from './contract-value-controls.component';
import { billedPauses, outdatesInvoice, valueOfDays } from './invoice-dates';
import { endNotBilled } from './saving';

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
    ValueFormatPipe,
  ],
  templateUrl: './contract-wizard-step1.component.html',
  styleUrl: '../../leases/inputs/blocks.css',
})
export class ContractWizardStep1Component {
  protected readonly hasProperties = hasProperties;
  readonly accountType = input.required<string>();

  protected readonly draft = inject(ContractDraft);
  readonly #format = inject(ValueFormatPipe);
  protected readonly parentName = ParentNameEnum.contract;
  /**
   * Depends on the order of contractStatuses: a status inserted among the first four would push
   * another one out of the choice.
   */
  protected readonly statuses: ContractStatus[] = contractStatuses.slice(0, 4);
  protected readonly forSale: PropertyPickerParams = { interest: 'sale', status: ['available'] };
  /**
   * Has to be computed, because a required input can't be read yet while the component is being
   * constructed.
   */
  protected readonly types = computed(() =>
    contractTypes.filter((type) => type !== 'sale' || hasProperties(this.accountType())),
  );
  /**
   * The stop day comes from the opened contract and the status from the draft, so the text appears
   * once the user makes a stopped contract active again. It is empty if no pause is billed.
   */
  protected readonly billedPauses = computed(() =>
    billedPauses(this.draft.contract(), this.draft.opened().inactive_since, this.draft.today())
      .map((days) => {
        const [first, last] = days.map((day) => this.#format.transform(day, 'date'));
        // First and last day both count: at a monthly price of 300, the 10th to the 14th are five
        // days and cost 50.
        return `${first} – ${last} (${this.#format.transform(valueOfDays(this.draft.contract(), days), 'currency')})`;
      })
      .join(', '),
  );
  protected readonly outdatesInvoice = computed(() =>
    outdatesInvoice(this.draft.contract(), this.draft.opened(), this.draft.today()),
  );
  protected readonly endNotBilled = computed(() =>
    endNotBilled(this.draft.contract(), this.draft.opened(), this.draft.today()),
  );
  /**
   * As long as the draft holds the same array, changes to other fields don't rebuild the parties.
   */
  readonly #contacts = computed(() => this.draft.contract().contacts);
  readonly #property = computed(() => this.draft.contract().property);
  /** The block is made for leases, whose parties have a single phone. */
  protected readonly parties = computed(() =>
    this.#contacts().map((contact): LeaseTenant => ({ ...contact, emails: [], phone: null })),
  );
  /**
   * A missing property is passed on as it is, and one without owners gets an empty list.
   */
  protected readonly property = computed(() => {
    const property = this.#property();
    return property && { ...property, owners: property.owners ?? [] };
  });

  /**
   * The fields from toParty() win, but the others stay on the object, so that toContacts() can
   * store a new contact with all that was found.
   */
  protected readonly keptWhole = (contact: FoundContact): LeaseParty => ({ ...contact, ...toParty(contact) });

  /** Contacts stay as they were found or stored, apart from what the block changes. */
  protected toContacts(parties: readonly LeaseTenant[]): ContractContact[] {
    // Looked up by db_id. The result follows the order of the parties, and a contact that isn't
    // among them drops out.
    const known = new Map(this.#contacts().map((contact) => [contact.db_id, contact]));
    return parties.map(({ phone, ...party }) => {
      const { payer, cpf, cnpj } = party;
      // A known contact is taken from the draft, because its party had its emails and phone
      // emptied for the block. For a new one, a single phone becomes a list of one, and none an
      // empty list.
      const contact = known.get(party.db_id) ?? { ...party, phone: phone ? [phone] : [] };
      // An undefined cpf or cnpj leaves the stored one alone, but null or an empty text replaces
      // it.
      return { ...contact, payer, ...(cpf !== undefined && { cpf }), ...(cnpj !== undefined && { cnpj }) };
    });
  }
}
