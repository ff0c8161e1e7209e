/*
 * Holds the draft of a report while three steps edit it, and saves it. The structures are loaded
 * first; together with the report passed in they give the opened state, from which the writable
 * draft is derived. The steps change the draft through two-way bindings, while computed signals
 * compare it with the opened state and find a problem for each step, which the frame receives.
 * Saving takes over an address still being typed, sends the changes and closes the screen with the
 * saved report.
 */
import { Component, computed, inject, input, linkedSignal, signal, viewChild } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { form, pattern, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { differ } from '#core/utils/differ';
import { FormMode } from '#core/utils/enumerations';
import { WizardFrameComponent } from '#widgets/wizard/wizard-frame.component';
import { WizardStepComponent } from '#widgets/wizard/wizard-step.component';
import { fillReport, type Report, reportChanges } from '../report';
import { ReportsService } from '../reports.service';
import { reportRefusals } from '../server-refusals';
import { chartsOf, lacksValue } from './report-draft';
import { ReportWizardStep1Component } from './report-wizard-step1.component';
import { ReportWizardStep2Component } from './report-wizard-step2.component';
import { ReportWizardStep3Component } from './report-wizard-step3.component';

const TITLES = {
  [FormMode.New]: 'report_new',
  [FormMode.Edit]: 'report_edit',
  [FormMode.ReadOnly]: 'report_definition',
};
const REFUSALS = {
  notPermitted: 'not_permitted',
  recipientInvalid: 'mail_recipient_invalid',
  reportNotFound: 'report_not_found',
};

/** Edits a copy of a report in three steps: its content, its chart and its schedule. */
@Component({
  selector: 'report-wizard',
  imports: [
    ReportWizardStep1Component,
    ReportWizardStep2Component,
    ReportWizardStep3Component,
    TranslatePipe,
    WizardFrameComponent,
    WizardStepComponent,
  ],
  template: `
    <wizard-frame
      [title]="titles[formType()] | translate"
      [form]="fields"
      [formType]="formType()"
      [changed]="changed()"
      [loading]="!structure()"
      [loadFailure]="loadFailure()"
      [failureIsFinal]="loadFailure() === 'not_permitted'"
      [saving]="saving()"
      (retry)="structures.reload()"
      (save)="saveReport()"
    >
      <wizard-step name="data" [fields]="[fields.title]" [problem]="rowsProblem()">
        @if (structure(); as structure) {
          <report-wizard-step1
            [title]="fields.title"
            [structures]="known()"
            [structure]="structure"
            [(report)]="draft"
          />
        }
        @if (readOnly()) {
          <div class="report-readonly"></div>
        }
      </wizard-step>
      <wizard-step name="report_chart" [problem]="chartProblem()">
        <report-wizard-step2 [chartTypes]="grouping()" [(report)]="draft" />
        @if (readOnly()) {
          <div class="report-readonly"></div>
        }
      </wizard-step>
      <wizard-step name="report_sending" [problem]="sendingProblem()">
        <report-wizard-step3 [(report)]="draft" />
        @if (readOnly()) {
          <div class="report-readonly"></div>
        }
      </wizard-step>
    </wizard-frame>
  `,
  styles: `
    report-wizard-step1,
    report-wizard-step2,
    report-wizard-step3,
    .report-readonly {
      grid-area: 1 / 1;
    }
    .report-readonly {
      z-index: 1;
    }
  `,
})
export class ReportWizardComponent {
  /** Without one, a new report is created. */
  readonly report = input<Report>();
  readonly screen = inject<Screen<Report>>(Screen);

  readonly #service = inject(ReportsService);
  private readonly frame = viewChild.required(WizardFrameComponent);
  private readonly sending = viewChild.required(ReportWizardStep3Component);

  protected readonly titles = TITLES;
  protected readonly saving = signal(false);
  protected readonly structures = rxResource({ stream: () => this.#service.getReportStructures() });
  /**
   * Reading the value of a failed resource throws, so hasValue is asked first. While loading and
   * after an error the list is empty.
   */
  protected readonly known = computed(() => (this.structures.hasValue() ? this.structures.value() : []));
  /**
   * The state that changes are measured against. A new report starts with the source of the first
   * structure, so it is computed again once the structures arrive. A report that is passed in
   * doesn't depend on them.
   */
  readonly #opened = computed(() => fillReport(this.report() ?? { source: this.known()[0]?.source ?? '' }));
  /**
   * Writable, but reset whenever the opened state changes. Anything that makes the opened state
   * depend on more signals can therefore discard the user's edits.
   */
  protected readonly draft = linkedSignal(this.#opened);
  protected readonly fields = form(this.draft, (report) => {
    required(report.title);
    // A title of spaces only satisfies the required rule, so the pattern asks for at least one
    // other character.
    pattern(report.title, /\S/, { message: 'field_required' });
  });
  protected readonly changed = computed(() => differ(this.draft(), this.#opened()));
  /**
   * Judged by the opened state and not by the draft, so editing can't switch the mode. Without a
   * db_id the report counts as new, whatever editable says.
   */
  protected readonly formType = computed(() => {
    const { db_id, editable } = this.#opened();
    return !db_id ? FormMode.New : editable ? FormMode.Edit : FormMode.ReadOnly;
  });
  /**
   * The template then lays an empty element over each step. It shares the step's grid cell and
   * lies above it, so it receives the clicks instead.
   */
  protected readonly readOnly = computed(() => this.formType() === FormMode.ReadOnly);
  protected readonly structure = computed(() => this.known().find(({ source }) => source === this.draft().source));
  /**
   * Undefined if the draft's group_by names no group of the structure. The chart step then
   * explains why it has no tiles.
   */
  protected readonly grouping = computed(() =>
    this.structure()?.groups.find(({ name }) => name === this.draft().group_by),
  );
  /**
   * A structure that was found outweighs any error. If loading succeeded but the draft's source
   * isn't among the structures, the user lacks permission, and the template marks this failure as
   * final.
   */
  protected readonly loadFailure = computed(() => {
    if (this.structures.isLoading() || this.structure()) return '';
    return this.structures.error() ? 'report_structures_error' : 'not_permitted';
  });

  protected readonly rowsProblem = computed(() => {
    const { fields, filters } = this.draft();
    if (!fields.length) return 'report_fields_required';
    return filters.some(lacksValue) ? 'report_filter_value_required' : '';
  });
  /**
   * Nothing is required if the grouping offers no charts. Otherwise the chosen type must be among
   * them, so a change of grouping can make an earlier choice a problem again.
   */
  protected readonly chartProblem = computed(() => {
    const charts = chartsOf(this.grouping());
    return charts.length && !charts.some((type) => type === this.draft().graph_type) ? 'report_chart_required' : '';
  });
  protected readonly sendingProblem = computed(() => {
    const { schedule, recipients } = this.draft();
    return schedule && !recipients.length ? 'report_recipients_required' : '';
  });

  protected async saveReport(): Promise<void> {
    if (this.saving()) return;
    // Must come before the draft is read, because it may add the typed address to the recipients.
    // If the address is invalid, nothing is sent.
    if (!this.sending().takeTyped()) return this.frame().goTo(2);
    const report = this.draft();
    this.saving.set(true);
    // Only the differences from the opened report go to the service. A failure is shown by the
    // frame and doesn't reject, so the code below runs either way.
    const saved = await firstValueFrom(this.#service.saveReport(reportChanges(report, this.#opened()))).catch(
      (error: unknown) => this.frame().refuse(refusalKey(error)),
    );
    // Closes with the draft as it was sent, plus the db_id from the answer, which a new report
    // doesn't have before. After success saving stays set, so a further save can't start while the
    // screen closes.
    if (saved) this.screen.close({ ...report, db_id: saved.db_id });
    else this.saving.set(false);
  }
}

/**
 * Finds the text for a failed request by its message. A message that matches no known refusal gets
 * the general text.
 */
function refusalKey(error: unknown): string {
  const { message } = RequestError.from(error);
  return findRefusal(message, reportRefusals, REFUSALS, { exact: true }) ?? 'report_save_error';
}
