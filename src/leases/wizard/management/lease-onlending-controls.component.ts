/*
 * Offers the payout settings and writes the choices to the draft. A new payout type replaces
 * several fields at once, and the payouts of the types tried so far are remembered, so going back
 * to one can restore it. That memory lives in this instance and is lost when the component is
 * destroyed.
 */
import { Component, computed, inject, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { pick } from '#core/utils/pick';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { DueDayFieldComponent } from '../../inputs/due-day-field.component';
import type { Onlending } from '../../lease';
import { OnlendingMode, OnlendingType, payoutDayModes } from '../../lease-enums';
import { LeaseDraft } from '../lease-draft.service';
import { PAYOUT } from '../saving';
import { canDiscountDebts, canGuarantee, type TriedPayouts, withGuaranteed, withTriedType } from './onlending';

/** How and when the rent is paid out to the landlords. */
@Component({
  selector: 'lease-onlending-controls',
  imports: [
    ChoiceFieldComponent,
    DueDayFieldComponent,
    FormSectionComponent,
    InputFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './lease-onlending-controls.component.html',
  styleUrl: '../../inputs/blocks.css',
})
export class LeaseOnlendingControlsComponent {
  /** Emits when the type of payout changes, because beneficiaries may then need another account. */
  readonly calculateBeneficiariesOnlending = output<void>();

  protected readonly draft = inject(LeaseDraft);
  protected readonly types = Object.values(OnlendingType);
  protected readonly debtModes = Object.values(OnlendingMode);
  protected readonly dayModes = payoutDayModes;
  /**
   * Discounting the whole balance is the one mode that can be ruled out; the others stay on offer
   * with any account.
   */
  protected readonly unavailable = computed((): OnlendingMode[] =>
    canDiscountDebts(this.draft.lease(), this.draft.pjBankAccountType()) ? [] : [OnlendingMode.DebitBalanceDiscount],
  );
  protected readonly canGuarantee = computed(() =>
    canGuarantee(this.draft.lease().onlending.onlending_type, this.draft.pjBankAccountType()),
  );
  /**
   * A plain field is enough, because setOnlendingType alone reads it and nothing on the page
   * depends on it.
   */
  #tried: TriedPayouts = new Map();

  /**
   * Not meant for a new type: that goes through setOnlendingType, which adapts the guarantee as
   * well.
   */
  protected setOnlending(changes: Partial<Onlending>): void {
    this.draft.change(({ onlending }) => ({ onlending: { ...onlending, ...changes } }));
  }

  protected setOnlendingType(type: OnlendingType): void {
    // Has to be taken before the draft changes, so that the payout being left can be remembered.
    const now = pick(this.draft.lease(), PAYOUT);
    this.#tried = withTriedType(this.#tried, now, type, this.draft.pjBankAccountType());
    this.draft.change(this.#tried.get(type)!);
    // Comes last, so that a listener finds the new type in the draft.
    this.calculateBeneficiariesOnlending.emit();
  }

  /**
   * More than the flag can change: a manual payout that becomes guaranteed also gets an item, and
   * its fine and interest go to the agency.
   */
  protected setGuaranteed(guaranteed: boolean): void {
    this.draft.change((lease) => withGuaranteed(lease, guaranteed));
  }
}
