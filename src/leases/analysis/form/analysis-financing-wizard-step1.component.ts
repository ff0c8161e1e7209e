/*
 * Supplies the template of the analysis form with values from the shared `AnalysisDraft` and
 * writes the user's input back to it. The computed signals derive from the draft, so they also
 * follow changes made by linked records or merged from the server. New applicants and typed
 * amounts end in `draft.change`, which marks the analysis as edited and turns a finished one into
 * `reanalyze`. Opening the linked agreement is left to the parent, because the form must close
 * first.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FoundContactComponent } from '#contacts/inputs/found-contact.component';
import { PriceListComponent } from '#core/money/price-list.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { type AnalysisStatus, AnalysisType } from '../../analysis';
import { PartyContacts } from '../../inputs/parties/party-contacts.service';
import { joined } from '../../inputs/property-lines';
import { AnalysisReportControlsComponent } from '../report/analysis-report-controls.component';
import { AnalysisReportComponent } from '../report/analysis-report.component';
import { AnalysisDraft } from './analysis-draft.service';
import { AnalysisFees } from './analysis-fees.service';
import { AnalysisLinkComponent } from './analysis-link.component';
import { AnalysisLinks } from './analysis-links.service';
import { isSending } from './analysis-rules';
import { AnalysisSuitorComponent } from './analysis-suitor.component';
import { isPresent, suitorKey } from './suitors';

/**
 * The literal types from `as const` limit `setAmount` to these amounts, so a wrong field name
 * fails to compile.
 */
const RENT_VALUES = [
  { field: 'lease_value', label: 'rent_value' },
  { field: 'iptu_value', label: 'analysis_iptu_value' },
  { field: 'condominium_value', label: 'condominium_value' },
] as const;

/** The content of the analysis form: report, applicants, linked records, values and fee. */
@Component({
  selector: 'analysis-financing-wizard-step1',
  imports: [
    PriceListComponent,
    AnalysisLinkComponent,
    AnalysisReportComponent,
    AnalysisReportControlsComponent,
    AnalysisSuitorComponent,
    ChoiceFieldComponent,
    FormSectionComponent,
    FoundContactComponent,
    InputFieldComponent,
    InputValueCurrencyComponent,
    TranslatePipe,
  ],
  templateUrl: './analysis-financing-wizard-step1.component.html',
  styleUrls: [
    '../../inputs/blocks.css',
    '../../../widgets/forms/form-columns.css',
    './analysis-financing-wizard-step1.component.css',
  ],
  host: { class: 'form-columns' },
})
export class AnalysisFinancingWizardStep1Component {
  /** The user has tried to save, so missing values are marked. */
  readonly attempted = input(false);
  /** Emits when the user taps the linked deal or lease. */
  readonly openAgreement = output();

  readonly #people = inject(PartyContacts);
  protected readonly draft = inject(AnalysisDraft);
  protected readonly links = inject(AnalysisLinks);
  protected readonly fees = inject(AnalysisFees);
  protected readonly types = Object.values(AnalysisType);
  protected readonly rentValues = RENT_VALUES;
  protected readonly keyOf = suitorKey;
  /**
   * Applicants that fail `isPresent` are left out here but remain in the draft's own list.
   */
  protected readonly suitors = computed(() => this.draft.analysis().suitors.filter(isPresent));
  protected readonly sending = computed(() => isSending(this.draft.analysis().status));
  /** An analysis that was sent can't become a draft again. */
  protected readonly statuses = computed((): AnalysisStatus[] =>
    this.draft.stored().report || this.draft.stored().status === 'analysis_done'
      ? ['reanalyze']
      : ['draft', 'send_to_analysis'],
  );
  /**
   * An empty address counts as missing and gives way to the code. Without a property the result is
   * undefined.
   */
  protected readonly address = computed(() => {
    const { property } = this.draft.analysis();
    return property?.address || property?.code;
  });
  /**
   * Gives the user the shape of a contact. The fixed values and the joined name come after the
   * spread, so they win over fields of the same name.
   */
  protected readonly user = computed(() => {
    const { user } = this.draft.analysis();
    return user && { ...user, db_id: '', type: 'user' as const, name: joined(' ', user.firstname, user.lastname) };
  });

  protected async searchContact(): Promise<void> {
    // `suitorKey` replaces the contact's own `db_id`, so the picker receives the same key by which
    // the draft finds its applicants.
    const present = this.suitors().map((one) => ({ ...one.suitor, db_id: suitorKey(one) }));
    // If nothing new was picked, the list stays the same and the analysis doesn't count as edited.
    this.draft.addContacts(await this.#people.pick(present, 'all'));
  }

  protected setAmount(field: (typeof RENT_VALUES)[number]['field'], typed: unknown): void {
    // Cleared or unreadable input is stored as 0: "1200" gives 1200, while "" and "abc" give 0.
    this.draft.change({ [field]: Number(typed) || 0 });
  }
}
