/*
 * Shows the insurances that haven't been removed and writes the user's additions, edits and
 * removals to the shared `LeaseDraft`. Entries from the broker (`source` is `migra`) get their own
 * form, the others get plain fields. Edits go through `change` and so through `withInsurance`,
 * which also adjusts the charged item. Choosing a type can move an entry between the two forms,
 * which resets its amounts. The index in the draft identifies an entry throughout, because the
 * list is shown in reverse and with gaps.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { InsuranceEntryComponent } from '../../inputs/insurances/insurance-entry.component';
import { InsuranceFieldsComponent } from '../../inputs/insurances/insurance-fields.component';
import { InsuranceListComponent } from '../../inputs/insurances/insurance-list.component';
import { yearFrom } from '../../inputs/insurances/insurance-term';
import { isKept } from '../../inputs/items/item-rules';
import type { LeaseInsurance } from '../../lease-guarantee';
import { LeaseDraft } from '../../wizard/lease-draft.service';
import { FireInsuranceComponent } from './fire-insurance.component';
import { baseFireInsurance, FIRE_INSURANCE, insuranceTypes, newInsurance, withInsurance } from './insurance-rules';
import { LeaseHiring } from '../lease-hiring.service';
import { insurance_amount_on_rent_item as chargedInEnglish } from '../texts.en.json';
import { insurance_amount_on_rent_item as chargedInPortuguese } from '../texts.pt.json';

/**
 * Preset for an insurance that switches to the broker.
 */
const MOST_INSTALLMENTS = 11;

/** Only the broker charges the installments with the rent. A colleague may use the other language. */
const withoutPreset = (notes: string): string =>
  notes.replace(chargedInEnglish, '').replace(chargedInPortuguese, '').trim();

/** The insurances and other services of the lease, newest first. */
@Component({
  selector: 'lease-insurance',
  imports: [FireInsuranceComponent, InsuranceEntryComponent, InsuranceFieldsComponent, InsuranceListComponent],
  providers: [LeaseHiring],
  template: `
    <insurance-list
      id="lease-insurance-container"
      description="insurance_and_additional_description"
      [empty]="!entries().length"
      (added)="addInsurance()"
    >
      @for (entry of entries(); track entry.place) {
        @let insurance = entry.insurance;
        <insurance-entry
          [class.show-calendar]="isShowingCalendar()"
          [insurance]="insurance"
          (removed)="change(entry.place, { action: 'DELETE' })"
        >
          @if (insurance.source === 'migra') {
            <fire-insurance
              [class.show-calendar]="isShowingCalendar()"
              [insurance]="insurance"
              [place]="entry.place"
              (typeChosen)="onInsuranceTypeSelect(entry.place, $event)"
              (calendarShown)="isShowingCalendar.set($event)"
            />
          } @else {
            <insurance-fields
              [insurance]="insurance"
              [insuranceTypes]="insuranceTypes"
              (changed)="change(entry.place, $event)"
              (typeChosen)="onInsuranceTypeSelect(entry.place, $event)"
              (calendarShown)="isShowingCalendar.set($event)"
            />
          }
        </insurance-entry>
      }
    </insurance-list>
  `,
})
export class LeaseInsuranceComponent {
  readonly #draft = inject(LeaseDraft);
  readonly #texts = inject(TranslateUtils);
  /** The kinds that the user has chosen, by place. The descriptions already have the text of the latest choice. */
  readonly #kinds = new Map<number, string>();

  protected readonly insuranceTypes = insuranceTypes;
  /**
   * One flag for the whole list: a calendar opened in one entry sets the `show-calendar` class on
   * all of them.
   */
  protected readonly isShowingCalendar = signal(false);
  /**
   * Removed insurances stay in the draft, so that the `place` of the others doesn't change while one is being quoted.
   */
  protected readonly entries = computed(() =>
    this.#draft
      .lease()
      .insurances.flatMap((insurance, place) => (isKept(insurance) ? { insurance, place } : []))
      .toReversed(),
  );

  protected addInsurance(): void {
    // The sum insured and the term are worked out once, at this moment. Later changes to the rent
    // don't pass through here.
    const added = newInsurance(this.#draft.lease(), this.#draft.rentalParams(), this.#draft.today());
    // Appending keeps the places of the existing entries, on which `#kinds` relies. The reversed
    // list still shows the new entry first.
    this.#draft.change(({ insurances }) => ({ insurances: [...insurances, added] }));
  }

  /**
   * Removal comes through here too, as a change of `action`, so the entry keeps its place in the
   * array.
   */
  protected change(place: number, changes: Partial<LeaseInsurance>): void {
    this.#draft.change((lease) => withInsurance(lease, place, changes));
  }

  /**
   * `type` is a translation key or a text of the user's. Only `FIRE_INSURANCE` leads to the
   * broker; any other type makes or keeps the entry a manual one.
   */
  protected onInsuranceTypeSelect(place: number, type: string): void {
    const lease = this.#draft.lease();
    const { source, notes } = lease.insurances[place]!;
    const isBrokers = source === 'migra';
    // The entry's current description can't tell whether the type changed, as it already has the
    // new text. So the comparison uses the last choice made here, or else the description in
    // `known()`.
    const before = this.#kinds.get(place) ?? this.#draft.known().insurances[place]?.description;
    const description = this.#texts.getTranslation(type);
    // Recorded before the early returns, so that the next choice is compared with this one even if
    // nothing else changes.
    this.#kinds.set(place, description);
    if (type !== FIRE_INSURANCE) {
      // Choosing the same type again must not wipe the amounts that the user typed. A description
      // may hold the key itself or its translation, so both are compared.
      if (!isBrokers && (before === type || before === description)) return;
      // The preset sentence about charging with the rent goes when the entry leaves the broker,
      // while the user's own words in the notes stay. Notes of a manual entry aren't touched.
      const kept = isBrokers ? { notes: withoutPreset(notes) } : {};
      // Amounts of the former type don't carry over. Going from the broker to `insurance`, for
      // example, sets the value, the installments and the installment value to 0.
      const blank = { value: 0, installments: 0, installment_value: 0, ...kept };
      return this.change(place, { ...blank, source: 'kavori', description });
    }
    // Already with the broker: choosing it again would reset the term, the value and the notes.
    if (isBrokers) return;
    // A sum insured that was already filled in survives the switch. If it is 0 or empty, it is
    // derived from the rent or the property as for a new insurance.
    this.change(place, {
      ...yearFrom(this.#draft.today()),
      source: 'migra',
      value: 0,
      installments: MOST_INSTALLMENTS,
      notes: this.#texts.getTranslation('insurance_amount_on_rent_item'),
      base_value: lease.insurances[place]!.base_value || baseFireInsurance(lease, this.#draft.rentalParams()),
    });
  }
}
