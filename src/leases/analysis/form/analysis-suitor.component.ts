/*
 * Shows one applicant and passes each edit on to the shared `AnalysisDraft`, keeping no copy of
 * its own. Name, contact, income and errors are computed from the `applicant` input, so they
 * change only when a new applicant is passed in. Income edits go through `changeIncome`, which
 * builds a whole profile and hands it to `change`.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { contactName } from '#contacts/contact';
import { FoundContactComponent } from '#contacts/inputs/found-contact.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import {
  type AnalysisSourceIncome,
  AnalysisSuitorType,
  type CfAnalysisFinancialProfile,
  type CfAnalysisSuitor,
  type IncomeFilter,
} from '../../analysis';
import { errorsByField } from '../../inputs/faults';
import { AnalysisDraft } from './analysis-draft.service';
import {
  INCOME_KINDS,
  incomeFault,
  NO_INCOME,
  removeSuitor,
  REPORTED_SOURCES,
  suitorKey,
  withIncomeKind,
} from './suitors';

/** One applicant: the contact, the part in the lease, and a person's income. */
@Component({
  selector: 'analysis-suitor',
  imports: [ChoiceFieldComponent, FoundContactComponent, InputValueCurrencyComponent, TranslatePipe],
  templateUrl: './analysis-suitor.component.html',
  styleUrl: '../../inputs/blocks.css',
  styles: `
    :host(:not(:first-of-type)) {
      padding-block-start: 16px;
      border-block-start: 1px solid var(--line);
    }
    .analyzed .icon {
      color: var(--good);
    }
    .analyzed .text-link {
      min-block-size: var(--button);
      margin-inline-start: auto;
      text-align: end;
    }
  `,
  host: { role: 'group', '[attr.aria-label]': 'name()' },
})
export class AnalysisSuitorComponent {
  readonly applicant = input.required<CfAnalysisSuitor>();
  /** The user has tried to save, so missing values are marked. */
  readonly attempted = input(false);

  protected readonly draft = inject(AnalysisDraft);
  protected readonly roles = Object.values(AnalysisSuitorType);
  protected readonly kinds = INCOME_KINDS;
  protected readonly sources = REPORTED_SOURCES;
  /**
   * 'none' exists only as a choice. `setSecondSource` turns it into the empty source that a
   * profile holds.
   */
  protected readonly secondSources: (AnalysisSourceIncome | 'none')[] = [...REPORTED_SOURCES, 'none'];
  protected readonly name = computed(() => contactName(this.applicant().suitor));
  protected readonly contact = computed(() => {
    const { suitor } = this.applicant();
    return { ...suitor, email: suitor.email ?? undefined };
  });
  /**
   * Organizations have no profile, so this fallback keeps the value defined for them.
   */
  protected readonly income = computed(() => this.applicant().financial_profile ?? NO_INCOME);
  protected readonly errors = computed(() => {
    const message = incomeFault(this.applicant());
    // There is one fault at most, and its key is both the text and the place, such as
    // 'income_value_required'.
    return errorsByField(message ? [{ message, at: message }] : []);
  });

  protected change(changes: Partial<CfAnalysisSuitor>): void {
    this.draft.changeSuitor(this.applicant(), changes);
  }

  protected changeIncome(changes: Partial<CfAnalysisFinancialProfile>): void {
    // The profile is a single field of the applicant, so it is passed on whole. With the changes
    // alone, typing an amount would lose the source.
    this.change({ financial_profile: { ...this.income(), ...changes } });
  }

  protected setIncomeKind(kind: IncomeFilter): void {
    this.changeIncome(withIncomeKind(this.income(), kind));
  }

  protected setSecondSource(source: AnalysisSourceIncome | 'none'): void {
    // The amount is cleared along with its source, so no second value remains without one.
    // Switching between two sources keeps the amount.
    if (source === 'none') this.changeIncome({ secondary_source_income: '', secondary_value: 0 });
    else this.changeIncome({ secondary_source_income: source });
  }

  protected setAmount(field: 'value' | 'secondary_value', typed: unknown): void {
    // Empty or non-numeric input becomes 0, which `incomeFault` reports as missing wherever an
    // amount is required.
    this.changeIncome({ [field]: Number(typed) || 0 });
  }

  protected remove(): void {
    // The callback works on the draft's current list. A stored applicant stays in it marked
    // DELETE, and a new one disappears.
    this.draft.change(({ suitors }) => ({ suitors: removeSuitor(suitors, suitorKey(this.applicant())) }));
  }
}
