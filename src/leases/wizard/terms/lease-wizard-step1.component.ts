import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { readDay } from '#core/dates/day';
import type { PropertyPickerParams } from '#properties/inputs/property-picker.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { LeaseGuaranteeComponent } from '../../guarantee/lease-guarantee.component';
import { LeaseInsuranceComponent } from '../../guarantee/insurance/lease-insurance.component';
import { ChosenPropertyComponent } from '../../inputs/chosen-property.component';
import { PayerContactsComponent } from '../../inputs/parties/payer-contacts.component';
import { TermFieldsComponent } from '../../inputs/term-fields.component';
import type { LeaseProperty } from '../../lease';
import { leaseTypes } from '../../lease-enums';
import { LeaseDraft } from '../lease-draft.service';
import { LeaseEnding } from './lease-ending.service';
import { pricedBy, statusChoices } from './lease-kind';
import { LeaseOwnersComponent } from './lease-owners.component';
import { timeOf } from './lease-term';
import { LeaseTerminationControlsComponent } from './lease-termination-controls.component';
import { LeaseTerms } from './lease-terms.service';
import { LeaseVacationControlsComponent } from './lease-vacation-controls.component';
import { LeaseValueControlsComponent } from './lease-value-controls.component';

/** The first step: property, tenants, term and price. */
@Component({
  selector: 'lease-wizard-step1',
  imports: [
    ChoiceFieldComponent,
    ChosenPropertyComponent,
    FormSectionComponent,
    InputFieldComponent,
    LeaseGuaranteeComponent,
    LeaseInsuranceComponent,
    LeaseOwnersComponent,
    LeaseTerminationControlsComponent,
    LeaseVacationControlsComponent,
    LeaseValueControlsComponent,
    PayerContactsComponent,
    TermFieldsComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './lease-wizard-step1.component.html',
  styleUrl: '../../inputs/blocks.css',
  styles: `
    .coming {
      block-size: 280px;
    }
  `,
})
export class LeaseWizardStep1Component {
  protected readonly draft = inject(LeaseDraft);
  protected readonly terms = inject(LeaseTerms);
  protected readonly ending = inject(LeaseEnding);

  protected readonly kinds = leaseTypes;
  protected readonly readDay = readDay;
  protected readonly timeOf = timeOf;
  /** Kinds that are disabled: a lease with invoices can't become a vacation rental or stop being one. */
  protected readonly otherKinds = computed(() =>
    this.draft.lease().has_invoice
      ? leaseTypes.filter((kind) => (kind === 'vacation_rental') !== this.draft.isVacationRental())
      : [],
  );
  protected readonly statuses = computed(() => statusChoices(this.draft.lease().status, !this.draft.isNew()));
  protected readonly units = computed(() => (this.draft.isVacationRental() ? ['day'] : ['month', 'year', 'day']));
  /** The stored price of a stay, while the form has another one. */
  protected readonly formerPrice = computed(() => {
    const [lease, known] = [this.draft.lease(), this.draft.known()];
    const isStoredStay = !this.draft.isNew() && known.lease_type === 'vacation_rental';
    return isStoredStay && this.draft.isVacationRental() && lease.value !== known.value ? known.value : 0;
  });
  /** A holiday home can be booked for free days while it is let on others. */
  protected readonly search = computed((): PropertyPickerParams =>
    this.draft.isVacationRental()
      ? { interest: 'vacation_rental', status: ['available', 'reserved', 'with_proposal', 'rented'] }
      : { interest: 'rent', status: ['available', 'reserved', 'with_proposal'] },
  );

  /** The rent may be that of a property which the user has replaced. */
  #hadProperty = false;
  /** The rent that the last property has set, or its price of a night. */
  #asked = 0;

  /**
   * A chosen property comes a second time when its owners have been read. Only a different property sets the price, so
   * that a rent typed in between stays. So does one that was typed before, and that of a lease which ran before.
   */
  protected getPropertyValues(property: LeaseProperty | null): void {
    const lease = this.draft.lease();
    const { value, in_progress } = lease;
    const isStay = this.draft.isVacationRental();
    this.#hadProperty ||= !!lease.property;
    const isTyped = !isStay && value > 0 && value !== this.#asked;
    const keepsRent = isTyped && (in_progress || !this.#hadProperty);
    const priced = this.draft.isNew() && property && property.db_id !== lease.property?.db_id && !keepsRent;
    const asking = priced ? pricedBy(lease, property, this.draft.rentalParams(), this.#asked) : {};
    this.#asked = (isStay ? asking.daily_value : asking.value) ?? this.#asked;
    this.draft.change({ property, ...asking });
    this.draft.setOwners(property?.owners ?? []);
  }
}
