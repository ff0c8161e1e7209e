/*
 * Edits the insurances of the shared contract draft without holding a copy. The rows are computed
 * from the draft, and each handler builds a new array from them and hands it to draft.change,
 * which brings the new rows back to the template. A row is known by its index in that array, so
 * the template has to show the list unfiltered and in the same order.
 */
import { Component, computed, inject, signal } from '@angular/core';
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
  imports: [InsuranceEntryComponent, InsuranceFieldsComponent, InsuranceListComponent, TranslateKnownPipe],
  template: `
    <insurance-list
      description="contract_insurance_description"
      [empty]="!insurances().length"
      (added)="addInsurance()"
    >
      <!-- A new one comes first, and the others keep their fields. -->
      @for (insurance of insurances(); track insurances().length - $index) {
        <insurance-entry
          [class.show-calendar]="isShowingCalendar()"
          [insurance]="insurance"
          (removed)="removeInsurance($index)"
        >
          @if (insurance.source === 'kavori') {
            <insurance-fields
              [insurance]="insurance"
              (changed)="change($index, $event)"
              (typeChosen)="onInsuranceTypeSelect($index, insurance.description, $event)"
              (calendarShown)="isShowingCalendar.set($event)"
            />
          } @else {
            {{ insurance.description | translateKnown }}
          }
        </insurance-entry>
      }
    </insurance-list>
  `,
})
export class ContractInsuranceComponent {
  readonly #draft = inject(ContractDraft);
  protected readonly insurances = computed(() => this.#draft.contract().insurances);
  /**
   * One flag serves the whole list: a calendar that opens in one row sets the class on every
   * entry.
   */
  protected readonly isShowingCalendar = signal(false);
  /** The value that the stored contract's property is insured for. A property that is chosen now doesn't change it. */
  readonly #baseFireInsurance = computed(() => {
    const rows = this.#draft.opened().property?.fields?.['additional_values'] ?? [];
    // If several rows carry this field, the last one with a value counts: 100000 followed by an
    // empty one gives 100000.
    const field = rows.flat().findLast(({ field_id, value }) => field_id === 'value_to_fire_insurance' && value);
    // Number gives NaN for a missing field or a text that isn't a number, and both become 0 here.
    return Number(field?.value) || 0;
  });

  protected addInsurance(): void {
    const added: ContractInsurance = {
      ...yearFrom(this.#draft.today()),
      action: 'POST',
      description: '',
      value: 0,
      notes: '',
      source: 'kavori',
      base_value: this.#baseFireInsurance(),
      company_type: 'service',
    };
    // The template counts its track keys from the end for this order: two rows have the keys 2 and
    // 1, and after an addition 3, 2 and 1.
    this.#draft.change({ insurances: [added, ...this.insurances()] });
  }

  protected change(index: number, changes: Partial<ContractInsurance>): void {
    // Fields that aren't among the changes keep their values. An index outside the list makes
    // with() throw.
    this.#draft.change({ insurances: this.insurances().with(index, { ...this.insurances()[index]!, ...changes }) });
  }

  /** Choosing the same type again changes nothing. */
  protected onInsuranceTypeSelect(index: number, before: string, type: string): void {
    // Only the amounts are reset. The term, the notes and base_value stay, and the new description
    // isn't written here.
    if (before !== type) this.change(index, { value: 0, installments: 0, installment_value: 0 });
  }

  protected removeInsurance(index: number): void {
    // The row leaves the array at once, and those after it move up by one index.
    this.#draft.change({ insurances: this.insurances().toSpliced(index, 1) });
  }
}
