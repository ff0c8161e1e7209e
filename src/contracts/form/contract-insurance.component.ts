import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { findField } from '#core/fields/custom-field';
import { TranslateUtils } from '#core/language/translate-utils';
import { InsuranceFieldsComponent } from '#leases/inputs/insurance-fields.component';
import { yearFrom } from '#leases/inputs/insurance-term';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { ContractInsurance } from '../contract';
import { ContractDraft } from './contract-draft.service';

/** The insurances, and what else goes with the contract. One that was hired is the insurer's to change. */
@Component({
  selector: 'contract-insurance',
  imports: [FormSectionComponent, InsuranceFieldsComponent, TranslatePipe],
  template: `
    <form-section heading="insurance_and_additional" [action]="insurances().length ? 'add' : ''" (act)="addInsurance()">
      <p class="note">{{ 'contract_insurance_description' | translate }}</p>
      <!-- A new one comes first, and the others keep their fields. -->
      @for (insurance of insurances(); track insurances().length - $index) {
        <div class="entry">
          @if (insurance.source === 'kavori') {
            <insurance-fields
              [insurance]="insurance"
              (changed)="change($index, $event)"
              (typeChosen)="change($index, { value: 0, installments: 0, installment_value: 0 })"
            />
          } @else {
            <p>
              {{ texts.translateKnown(insurance.description) }}
              <span class="note">{{ 'contract_insurance_hired' | translate }}</span>
            </p>
          }
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="('remove' | translate) + ' ' + texts.translateKnown(insurance.description)"
            [disabled]="!!insurance.insurance_id"
            (click)="removeInsurance($index)"
          >
            <i class="icon" aria-hidden="true">remove_circle_outline</i>
          </button>
        </div>
      } @empty {
        <button type="button" class="add-block" (click)="addInsurance()">
          <i class="icon" aria-hidden="true">add_circle_outline</i>{{ 'add_insurance_and_additional' | translate }}
        </button>
      }
    </form-section>
  `,
  styleUrls: ['../../leases/inputs/blocks.css', '../../leases/inputs/insurance-entries.css'],
})
export class ContractInsuranceComponent {
  readonly #draft = inject(ContractDraft);
  protected readonly texts = inject(TranslateUtils);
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
