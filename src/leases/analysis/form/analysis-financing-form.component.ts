import { Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable } from 'rxjs';
import type { Contact } from '#contacts/contact';
import { TranslateUtils } from '#core/language/translate-utils';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import type { Deal } from '#deals/deal';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { showFirstMistake } from '#widgets/forms/save-attempts';
import { AnalysisState, type CfAnalysis } from '../../analysis';
import { AnalysisService } from '../../analysis.service';
import { LatestAnswer } from '#core/requests/latest-answer';
import type { Lease, LeaseProperty } from '../../lease';
import { LeaseService } from '../../lease.service';
import { AnalysisUtilsService } from '../analysis-utils.service';
import { AnalysisDraft } from './analysis-draft.service';
import { AnalysisFees } from './analysis-fees.service';
import { AnalysisFinancingWizardStep1Component } from './analysis-financing-wizard-step1.component';
import { AnalysisLinks } from './analysis-links.service';
import { analysisName, isSending, propertyLink, refusalNotice } from './analysis-rules';
import { addSuitor, incomeFault } from './suitors';

/** Edits a credit analysis, sends it after the user has accepted the fee, and shows its report. */
@Component({
  selector: 'analysis-financing-form',
  imports: [AnalysisFinancingWizardStep1Component, FormFrameComponent, ReadingNoteComponent, TranslatePipe],
  providers: [AnalysisDraft, AnalysisFees, AnalysisLinks],
  template: `
    <form-frame
      [title]="(analysisState() === AnalysisState.EDIT ? 'analysis_financing' : 'analysis_new') | translate"
      [saveLabel]="saveLabel()"
      [saving]="saveLoading()"
      [readOnly]="!shown() || !draft.mayWrite()"
      (save)="finishAnalysis()"
    >
      @if (draft.mayDelete()) {
        <button
          toolbar
          type="button"
          class="icon-button"
          [class.delete-save_exit_end]="!saveLoading() && saveLabel() === 'save_and_exit'"
          [title]="'delete' | translate"
          [attr.aria-label]="'delete' | translate"
          [disabled]="saveLoading()"
          (click)="deleteAnalysis()"
        >
          <i class="icon" aria-hidden="true">delete</i>
        </button>
      }
      @if (shown()) {
        <analysis-financing-wizard-step1 [attempted]="attempted()" (openAgreement)="openAgreement()" />
      } @else {
        <reading-note [failure]="failure()" (again)="open()" />
      }
    </form-frame>
  `,
  styles: ':host { display: block; block-size: 100% }',
})
export class AnalysisFinancingFormComponent implements OnInit {
  readonly analysisId = input<RecordKey>();
  /** The records that a new analysis starts with. */
  readonly contact = input<Contact>();
  readonly deal = input<Deal>();
  readonly lease = input<Lease>();
  readonly leaseCode = input<RecordKey>();
  readonly property = input<Pick<LeaseProperty, 'db_id' | 'code' | 'address'>>();
  readonly screen = inject<Screen<RecordKey>>(Screen);

  readonly #service = inject(AnalysisService);
  readonly #leases = inject(LeaseService);
  readonly #utils = inject(AnalysisUtilsService);
  readonly #links = inject(AnalysisLinks);
  readonly #fees = inject(AnalysisFees);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #reading = new LatestAnswer();
  /** Set by a save that kept the form open. The form closes with it, so that the opener updates its list. */
  #savedKey?: string;
  /**
   * The reply to the last save was lost. The next try must send the same request: the server then returns the first
   * reply instead of charging again.
   */
  #replyLost = false;

  /** The name for which the user has typed none. It changes with the linked records. */
  #proposedName = '';

  protected readonly AnalysisState = AnalysisState;
  protected readonly draft = inject(AnalysisDraft);
  protected readonly analysisState = computed(() =>
    this.analysisId() || this.draft.stored().db_id ? AnalysisState.EDIT : AnalysisState.CREATE,
  );
  protected readonly failure = signal('');
  protected readonly shown = computed(() => !this.#reading.pending() && !this.failure());
  protected readonly saveLoading = signal(false);
  protected readonly attempted = signal(false);
  protected readonly saveLabel = computed(() => {
    const { status } = this.draft.analysis();
    if (!isSending(status)) return 'save_and_exit';
    return status === 'reanalyze' ? status : 'send';
  });

  constructor() {
    keepTyped({ isChanged: this.draft.edited, isSaving: this.saveLoading, leftWith: () => this.#savedKey });
  }

  ngOnInit(): void {
    this.#fees.read();
    this.open();
  }

  protected open(): void {
    const [id, code] = [this.analysisId(), this.leaseCode()];
    if (id) this.#read(this.#service.getAnalysis(String(id)), 'error_on_get_analysis', (one) => this.draft.open(one));
    else if (!code || this.lease()) this.#setLinks(this.lease());
    else this.#read(this.#leases.getLeaseByCode(String(code)), 'analysis_lease_error', (one) => this.#setLinks(one));
  }

  async finishAnalysis(): Promise<void> {
    if (this.saveLoading()) return;
    this.saveLoading.set(true);
    try {
      // Wait for what the linked records bring: applicants are part of the fee.
      await this.#links.settled();
      if (!this.#validateSteps()) return;
      await this.#catchUp();
      const analysis = this.draft.analysis();
      // A colleague has sent the draft meanwhile. The server would accept only the new name.
      if (analysis.db_id && analysis.status === 'draft' && this.draft.stored().status !== 'draft')
        return this.#notices.error('analysis_already_sent', { duration: 5000 });
      if (await this.#fees.analysisValuesConfirmation(analysis)) await this.#save(analysis);
    } catch (error) {
      const { text, duration } = refusalNotice(RequestError.from(error), this.analysisState());
      this.#notices.error(text, { duration });
    } finally {
      this.saveLoading.set(false);
    }
  }

  protected async deleteAnalysis(): Promise<void> {
    const stored = this.draft.stored();
    if (await this.#utils.deleteAnalysis(stored)) this.screen.close(stored.db_id!);
  }

  /** Opens the linked deal or lease. These are pages below this form, so the form must close first. */
  protected async openAgreement(): Promise<void> {
    const { deal, lease } = this.draft.analysis();
    const savedKey = this.#savedKey;
    // Without this, the form would close with a result, and `makeRoom` would take that for a refusal to close.
    this.#savedKey = undefined;
    if (!(await this.#navigation.makeRoom())) this.#savedKey = savedKey;
    else if (lease) await this.#navigation.push('leases-page', { code: lease.code });
    else if (deal) await this.#navigation.push('deal/details', { deal_id: deal.deal_key });
  }

  #read<T>(answer: Observable<T>, failure: string, take: (answer: T) => void): void {
    this.failure.set('');
    this.#reading.ask({
      ask: () => answer,
      take,
      fail: (error) => {
        this.failure.set(RequestError.from(error).status === 403 ? 'not_permitted' : failure);
        this.#notices.error(this.failure());
      },
    });
  }

  #setLinks(lease?: Lease): void {
    const [contact, deal, property] = [this.contact(), this.deal(), this.property()];
    if (contact) this.draft.follow({ suitors: addSuitor([], contact) });
    if (lease) this.#links.setLease(lease);
    else if (deal) this.#links.setDeal(deal);
    if (property) this.draft.follow({ property: propertyLink(property) });
  }

  #validateSteps(): boolean {
    const analysis = this.draft.analysis();
    if (['', this.#proposedName].includes(analysis.name.trim())) {
      this.#proposedName = analysisName(analysis, (key) => this.#texts.getTranslation(key));
      this.draft.follow({ name: this.#proposedName });
    }
    const fault = this.draft.editLinksPermitted() && analysis.suitors.map(incomeFault).find(Boolean);
    if (!fault) return true;
    this.attempted.set(true);
    this.#notices.error(fault, { duration: 6000 });
    showFirstMistake('analysis-form');
    return false;
  }

  /**
   * Merges changes by colleagues before saving: the server replaces the whole analysis, and charges for applicants that
   * they have added.
   */
  async #catchUp(): Promise<void> {
    const { db_id } = this.draft.stored();
    if (db_id && !this.#replyLost) this.draft.catchUp(await firstValueFrom(this.#service.getAnalysis(db_id)));
  }

  async #save(analysis: CfAnalysis): Promise<void> {
    const sent = { ...analysis, name: analysis.name.trim() };
    const request = sent.db_id ? this.#service.updateAnalysis(sent) : this.#service.insertAnalysis(sent);
    const { db_id, status } = await firstValueFrom(request).catch((error: unknown) => {
      this.#replyLost = RequestError.from(error).status === 0;
      throw error;
    });
    this.#replyLost = false;
    if (status === sent.status) return this.screen.close(db_id!);
    this.#savedKey = db_id!;
    // Keep the key even if the analysis can't be read again: the next save would charge for another one.
    this.draft.open({ ...sent, db_id, status });
    this.#notices.show('analysis_send_to_analysis', { duration: 12_000 });
    const stored = await firstValueFrom(this.#service.getAnalysis(db_id!)).catch(() => undefined);
    if (stored) this.draft.open(stored);
  }
}
