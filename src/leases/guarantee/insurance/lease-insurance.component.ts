import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { InsuranceFieldsComponent } from '../../inputs/insurance-fields.component';
import { yearFrom } from '../../inputs/insurance-term';
import { isKept } from '../../inputs/items/item-rules';
import type { LeaseInsurance } from '../../lease-guarantee';
import { LeaseDraft } from '../../wizard/lease-draft.service';
import { FireInsuranceComponent } from './fire-insurance.component';
import { baseFireInsurance, FIRE_INSURANCE, insuranceTypes, newInsurance, withInsurance } from './insurance-rules';
import { LeaseHiring } from '../lease-hiring.service';

const MOST_INSTALLMENTS = 11;

/** The insurances and other services of the lease, the newest first: entered by hand, or hired through the broker. */
@Component({
  selector: 'lease-insurance',
  imports: [FireInsuranceComponent, FormSectionComponent, InsuranceFieldsComponent, TranslatePipe],
  providers: [LeaseHiring],
  template: `
    <form-section
      id="lease-insurance-container"
      heading="insurance_and_additional"
      [action]="entries().length ? 'add' : ''"
      (act)="addInsurance()"
    >
      <p class="note">{{ 'insurance_and_additional_description' | translate }}</p>
      @for (entry of entries(); track entry.place) {
        @let insurance = entry.insurance;
        <div class="entry">
          @if (insurance.source === 'migra') {
            <fire-insurance
              [insurance]="insurance"
              [place]="entry.place"
              (typeChosen)="onInsuranceTypeSelect(entry.place, $event)"
            />
          } @else {
            <insurance-fields
              [insurance]="insurance"
              [insuranceTypes]="insuranceTypes"
              (changed)="change(entry.place, $event)"
              (typeChosen)="onInsuranceTypeSelect(entry.place, $event)"
            />
          }
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="('remove' | translate) + ' ' + texts.translateKnown(insurance.description)"
            [disabled]="!!insurance.insurance_id"
            (click)="change(entry.place, { action: 'DELETE' })"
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
  styleUrls: ['../../inputs/blocks.css', '../../inputs/insurance-entries.css'],
})
export class LeaseInsuranceComponent {
  readonly #draft = inject(LeaseDraft);
  protected readonly texts = inject(TranslateUtils);

  protected readonly insuranceTypes = insuranceTypes;
  /** A removed entry keeps its place in the draft, so that no other one moves while it is being quoted. */
  protected readonly entries = computed(() =>
    this.#draft
      .lease()
      .insurances.flatMap((insurance, place) => (isKept(insurance) ? { insurance, place } : []))
      .toReversed(),
  );

  protected addInsurance(): void {
    const added = newInsurance(this.#draft.lease(), this.#draft.rentalParams(), this.#draft.today());
    this.#draft.change(({ insurances }) => ({ insurances: [...insurances, added] }));
  }

  protected change(place: number, changes: Partial<LeaseInsurance>): void {
    this.#draft.change((lease) => withInsurance(lease, place, changes));
  }

  protected onInsuranceTypeSelect(place: number, type: string): void {
    const lease = this.#draft.lease();
    const isBrokers = lease.insurances[place]!.source === 'migra';
    if (isBrokers === (type === FIRE_INSURANCE)) return;
    if (isBrokers) {
      const description = this.texts.getTranslation(type);
      const blank = { value: 0, installments: 0, installment_value: 0, notes: '' };
      return this.change(place, { ...blank, source: 'kavori', description });
    }
    this.change(place, {
      ...yearFrom(this.#draft.today()),
      source: 'migra',
      value: 0,
      installments: MOST_INSTALLMENTS,
      notes: this.texts.getTranslation('insurance_amount_on_rent_item'),
      base_value: lease.insurances[place]!.base_value || baseFireInsurance(lease, this.#draft.rentalParams()),
    });
  }
}
