/*
 * Edits one part of a commission without changing the object itself. The entry comes in as an
 * input and edits leave as partial changes through changed, so the parent has to merge them and
 * pass the new entry back. A receipt or a removal is likewise only asked for.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ContactLinkTypeEnum } from '#contacts/contact-enums';
import { readDay } from '#core/dates/day';
import { TranslateUtils } from '#core/language/translate-utils';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { shareByAmount, shareByPercent } from '../../commission-amounts';
import type { DealCommission } from '../../deal';
import { AmountFieldComponent } from '../../inputs/amount-field.component';
import { ContactLinkComponent } from '../contact-link.component';
import { DayFieldComponent } from '#widgets/dates/day-field.component';

/**
 * Keys for translation, not the texts that the user sees.
 */
const FUNCTIONS = ['realtor', 'listing broker', 'indicator', 'photographer', 'property inspector'];

/** Edits one part of a commission. */
@Component({
  selector: 'commission-entry',
  imports: [
    AmountFieldComponent,
    ContactLinkComponent,
    DayFieldComponent,
    InputAutocompleteComponent,
    InputTextareaComponent,
    TranslatePipe,
  ],
  templateUrl: './commission-entry.component.html',
  styleUrl: '../../inputs/field-rows.css',
  styles: `
    :host {
      display: grid;
      gap: 12px;
      padding-block-start: 16px;
      border-block-start: 1px solid var(--line);
    }
    .amounts {
      --least-field: 140px;
    }
    .entry {
      margin-block: -6px;
    }
    .text-link {
      min-block-size: var(--button);
      text-align: start;
    }
  `,
})
export class CommissionEntryComponent {
  readonly entry = input.required<DealCommission>();
  /**
   * Percentages and amounts are both converted against this number.
   */
  readonly base = input.required<number>();
  readonly disabled = input(false);
  readonly changed = output<Partial<DealCommission>>();
  readonly receiptAsked = output();
  readonly removalAsked = output();

  readonly #texts = inject(TranslateUtils);
  protected readonly realtors = ContactLinkTypeEnum.Link;
  /**
   * The translated text is both value and label, so an option carries the text and not its key.
   * The list is built once, when the component is created.
   */
  protected readonly linkFunctions = FUNCTIONS.map((key) => this.#texts.getTranslation(key)).map((value) => ({
    value,
    display_value: value,
  }));
  protected readonly showsMore = signal(false);
  /**
   * An entry with a transaction counts as fixed even if the parent hasn't disabled it.
   */
  protected readonly fixed = computed(() => this.disabled() || this.entry().has_transaction);
  protected readonly dueDay = computed(() => readDay(this.entry().due_date));

  /**
   * Emits what shareByPercent makes of the base and the new percentage. setCommissionValue is its
   * counterpart for an amount, so the user can start from either figure.
   */
  protected setCommissionPercent(percent: number): void {
    this.changed.emit(shareByPercent(this.base(), percent));
  }

  protected setCommissionValue(amount: number): void {
    this.changed.emit(shareByAmount(this.base(), amount));
  }
}
