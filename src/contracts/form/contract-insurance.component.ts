import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { findField } from '#core/fields/custom-field';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { InsuranceEntryComponent } from '#leases/inputs/insurances/insurance-entry.component';
import { InsuranceFieldsComponent } from '#leases/inputs/insurances/insurance-fields.component';
import { InsuranceListComponent } from '#leases/inputs/insurances/insurance-list.component';
import { yearFrom } from '#leases/inputs/insurances/insurance-term';
import type { ContractInsurance } from '../contract';
import { ContractDraft } from './contract-draft.service';

/** The insurances and other attached services. Only the insurer can change an insurance that was hired online. */
@Component({
  selector: 'contract-insurance',
  imports: [
    InsuranceEntryComponent,
    InsuranceFieldsComponent,
    InsuranceListComponent,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  template: `
    <insurance-list
      description="contract_insurance_description"
      [empty]="!insurances().length"
      (added)="addInsurance()"
    >
      <!-- A new one comes first, and the others keep their fields. -->
      @for (insurance of insurances(); track insurances().length - $index) {
        <insurance-entry [insurance]="insurance" (removed)="removeInsurance($index)">
          @if (insurance.source === 'kavori') {
            <insurance-fields
              [insurance]="insurance"
              (changed)="change($index, $event)"
              (typeChosen)="change($index, { value: 0, installments: 0, installment_value: 0 })"
            />
          } @else {
            {{ insurance.description | translateKnown }}<br />
            <small>{{ 'contract_insurance_hired' | translate }}</small>
          }
        </insurance-entry>
      }
    </insurance-list>
  `,
})
export class ContractInsuranceComponent {
  readonly #draft = inject(ContractDraft);
  protected readonly insurances = computed(() => this.#draft.contract().insurances);

  protected addInsurance(): void {
    const insured = findField(this.#draft.contract().property?.fields, 'value_to_fire_insurance')?.value;
    const added: ContractInsurance = {
      ...yearFrom(this.#draft.today()),
      action: 'POST',
      description: '',
      value: 0,
      notes: '',
      source: 'kavori',
      base_value: Number(insured) || 0,
      company_type: 'service',
      installments: 0,
      installment_value: 0,
      insurance_id: null,
    };
    this.#draft.change({ insurances: [added, ...this.insurances()] });
  }

  protected change(index: number, changes: Partial<ContractInsurance>): void {
    this.#draft.change({ insurances: this.insurances().with(index, { ...this.insurances()[index]!, ...changes }) });
  }

  protected removeInsurance(index: number): void {
    this.#draft.change({ insurances: this.insurances().toSpliced(index, 1) });
  }
}
