/*
 * Shows the next invoice if one follows, otherwise what is still owed at the end, and failing that
 * a note that no invoice follows or that its date is unknown. The choice is computed from the
 * draft, so a change elsewhere in the form updates it. New dates come from a popover, pass through
 * chosenReference and return to the draft together with a new generation day.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { NextInvoiceBoxComponent } from '#leases/inputs/next-invoice-box.component';
import { isOver } from '../contract-enums';
import { beginsInTerm, isProportional, lastBilledDay } from '../next-invoice';
import { ContractDraft } from './contract-draft.service';
import { chosenReference, dayBefore, hasFreePeriod } from './invoice-dates';
import { owedByEnding } from './saving';

/** Shows the next invoice, with a button to change its dates. */
@Component({
  selector: 'contract-invoice-total',
  imports: [NextInvoiceBoxComponent, TranslatePipe, ValueFormatPipe],
  template: `
    @let contract = draft.contract();
    @if (follows()) {
      <next-invoice-box
        [value]="contract.next_invoice_value"
        [startAt]="contract.next_invoice_start_at"
        [endAt]="lastBilledDay(contract)"
        [hasPeriod]="!draft.isSale()"
        [dueDate]="contract.next_invoice_due_date"
        [generateIn]="contract.next_invoice_generate_in"
        [editable]="!draft.isDailySignature() || isPast()"
        [about]="installment()"
        (editInvoiceReference)="onEditInvoiceReference($event)"
      />
      @if (contract.next_invoice_value < 0) {
        <p class="warning">{{ 'contract_invoice_below_zero' | translate }}</p>
      }
    } @else if (owed(); as value) {
      <p class="warning">{{ 'contract_owed_at_end' | translate: { value: value | valueFormat: 'currency' } }}</p>
    } @else {
      <p class="warning">
        {{
          (isOver() || draft.isDailySignature() ? 'contract_no_further_invoices' : 'contract_next_invoice_unknown')
            | translate
        }}
      </p>
    }
  `,
  styleUrl: '../../leases/inputs/blocks.css',
})
export class ContractInvoiceTotalComponent {
  protected readonly draft = inject(ContractDraft);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);

  /**
   * Inside the arrow function, isOver is the imported function and not this field. A contract also
   * counts as over if its next period would no longer begin within the term.
   */
  protected readonly isOver = computed(() => isOver(this.draft.contract()) || !beginsInTerm(this.draft.contract()));
  protected readonly follows = computed(() => !!this.draft.contract().next_invoice_due_date && !this.isOver());
  /**
   * Only shown if no invoice follows. An amount of 0 is falsy, so the template goes on to its last
   * message.
   */
  protected readonly owed = computed(() =>
    owedByEnding(this.draft.contract(), this.draft.opened(), this.draft.today()),
  );
  /** If the period is past, the user has to choose a due date. */
  protected readonly isPast = computed(() => this.draft.contract().next_invoice_due_date! < this.draft.today());
  protected readonly lastBilledDay = lastBilledDay;
  /**
   * Installment 3 of a sale with a duration of 12 ends in "3/12". Other contracts get an empty
   * text.
   */
  protected readonly installment = computed(() => {
    const { current_installment, duration } = this.draft.contract();
    return this.draft.isSale() ? `${this.#texts.getTranslation('installment')} ${current_installment}/${duration}` : '';
  });

  protected async onEditInvoiceReference(event: Event): Promise<void> {
    // Read once, before the popover opens: chosenReference finds out what the user changed by
    // comparing the answer with the dates that the popover was given.
    const contract = this.draft.contract();
    const chosen = await this.#navigation.openPopover(
      'LeaseInvoiceReferenceComponent',
      {
        startAt: contract.next_invoice_start_at,
        endAt: contract.next_invoice_end_at,
        dueDate: contract.next_invoice_due_date,
        isProporcionalValue: isProportional(contract) && !contract.proportional_in_next_invoice,
        allowEditReference: hasFreePeriod(contract),
        isSale: this.draft.isSale(),
      },
      { event, style: 'popover-lease-invoice-reference' },
    );
    // Without an answer the draft stays as it is.
    if (!chosen) return;
    // The third element is the due date. If it is the 20th and invoices are generated 5 days
    // before, this gives the 15th, but on the 18th it gives the 18th, as the day is never a past
    // one.
    const next_invoice_generate_in = dayBefore(
      chosen[2],
      contract.next_invoice_generate_days_before,
      this.draft.today(),
    );
    // The stored period can differ from the chosen one, and due_day can change too. For a new
    // monthly contract with a partial first period from the 5th, moving only the due date to the
    // 20th makes the period end on the 19th.
    this.draft.change({ ...chosenReference(contract, chosen), next_invoice_generate_in });
  }
}
