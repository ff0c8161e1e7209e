import { Component, computed, DestroyRef, inject, input, type OnInit, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, EMPTY, firstValueFrom } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import type { ContractParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { FormMode } from '#core/utils/enumerations';
import { DocumentRights } from '#documents/document-rights';
import { LeaseDocumentStepComponent } from '#leases/inputs/document-step.component';
import { WizardFrameComponent } from '#widgets/wizard/wizard-frame.component';
import { WizardStepComponent } from '#widgets/wizard/wizard-step.component';
import type { Contract } from '../contract';
import { ContractState } from '../contract-enums';
import { ContractService } from '../contract.service';
import { ContractDraft } from './contract-draft.service';
import { toCreate, toEdit } from './contract-edits';
import { ContractWizardStep1Component } from './contract-wizard-step1.component';
import { ContractWizardStep2Component } from './contract-wizard-step2.component';
import { generationDay } from './invoice-dates';
import { asksAboutInvoice, messageErrorHandler, onTopOf, toSent } from './saving';

const GENERATE_NOW = {
  title: 'message_title_asking_generate_invoice',
  message: 'contract_generate_invoice_text',
  yes: 'button_ok_generate_invoice',
  no: 'button_cancel_generate_invoice',
};

/** The wizard for a contract: its terms first, then its next invoice. */
@Component({
  selector: 'contract-form',
  imports: [
    ContractWizardStep1Component,
    ContractWizardStep2Component,
    LeaseDocumentStepComponent,
    TranslatePipe,
    WizardFrameComponent,
    WizardStepComponent,
  ],
  providers: [ContractDraft],
  template: `
    <wizard-frame
      [title]="((!hasProperties(accountType) ? 'signature' : 'signature_and_sale') | translate) + shownCode()"
      [form]="draft.fields"
      [formType]="isEdit() ? modes.Edit : modes.New"
      [changed]="draft.changed()"
      [saving]="saveLoading()"
      [(step)]="step"
      (save)="save()"
    >
      <wizard-step name="contract_step_terms" [problem]="draft.termFaults()[0]?.message">
        <contract-wizard-step1 [accountType]="accountType" />
      </wizard-step>
      <wizard-step name="invoices" [problem]="draft.invoiceFaults()[0]?.message">
        @defer (when step() > 0 || draft.changed()) {
          <contract-wizard-step2 />
        } @error {
          <p role="alert">{{ 'page_load_error' | translate }}</p>
        }
      </wizard-step>
      @if (offersDocument) {
        <wizard-step name="document">
          <document-step description="contract_document_description" (addDocumentLease)="onAddDocument()" />
        </wizard-step>
      }
    </wizard-frame>
  `,
})
export class ContractFormComponent implements OnInit {
  protected readonly hasProperties = hasProperties;
  readonly contract = input<Contract>();

  readonly screen = inject<Screen<{ code: string; openDocument: boolean }>>(Screen);
  protected readonly draft = inject(ContractDraft);
  readonly #contracts = inject(ContractService);
  readonly #parameters = inject(ParametersService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #life = inject(DestroyRef);
  private readonly frame = viewChild.required<WizardFrameComponent<Contract>>(WizardFrameComponent);

  protected readonly modes = FormMode;
  protected readonly accountType = getAccountType(inject(CurrentUserService).user()?.profile);
  protected readonly offersDocument = inject(DocumentRights).on().write;
  protected readonly step = signal(0);
  protected readonly saveLoading = signal(false);
  protected readonly isEdit = computed(() => this.draft.contractState() === ContractState.EDIT);
  protected readonly shownCode = computed(() => (this.isEdit() ? ` · ${this.draft.contract().code}` : ''));
  #openDocument = false;
  /**
   * The draft and stored contract of the last try. A retry merges into the same one: if only the reply was lost, the
   * newest stored contract already has our changes.
   */
  #tried?: { draft: Contract; now: Contract };

  ngOnInit(): void {
    const [stored, today] = [this.contract(), this.draft.today()];
    this.draft.open(stored ? toEdit(stored, today) : toCreate(this.accountType, today));
    if (stored) return;
    this.#parameters
      .getParameters()
      .pipe(
        catchError(() => {
          this.#notices.error('contract_usual_charges_not_read', { duration: 5000 });
          return EMPTY;
        }),
        takeUntilDestroyed(this.#life),
      )
      .subscribe(({ contract }) => this.#takeParameters(contract ?? {}));
  }

  #takeParameters({ interest_percent, late_payment_fine_percent, billing_days }: Partial<ContractParameters>): void {
    const typed = this.draft.contract();
    this.draft.suggest({
      interest_percent_late_payment: typed.interest_percent_late_payment || interest_percent || 0,
      fine_percent_late_payment: typed.fine_percent_late_payment || late_payment_fine_percent || 0,
      next_invoice_generate_days_before: billing_days || 10,
    });
    this.draft.suggest({ next_invoice_generate_in: generationDay(this.draft.contract(), this.draft.today()) });
  }

  /**
   * The answer to the question about the invoice is only put into the sent copy, so a refused save leaves the draft
   * unchanged.
   */
  protected async save(): Promise<void> {
    const [contract, today, openDocument] = [this.draft.contract(), this.draft.today(), this.#openDocument];
    const asks = asksAboutInvoice(contract, today);
    const generate = asks ? await this.#dialogs.ask(GENERATE_NOW) : undefined;
    if ((asks && generate === undefined) || this.saveLoading()) return;
    this.saveLoading.set(true);
    try {
      const whole = this.isEdit() ? onTopOf(await this.#now(contract), contract, this.draft.opened(), asks) : contract;
      const code = await this.#send(toSent(whole, today, generate));
      this.screen.close({ code, openDocument });
    } catch (error) {
      const reason = messageErrorHandler(RequestError.from(error).message, contract) ?? 'contract_try_again';
      const keys = [this.isEdit() ? 'contract_update_error' : 'contract_save_error', reason];
      this.frame().refuse(keys.map((key) => this.#texts.getTranslation(key)).join(' '));
    } finally {
      this.saveLoading.set(false);
    }
  }

  async #now(draft: Contract): Promise<Contract> {
    if (this.#tried?.draft !== draft) {
      const stored = await firstValueFrom(this.#contracts.getContractByCode(draft.code!));
      this.#tried = { draft, now: toEdit(stored, this.draft.today()) };
    }
    return this.#tried.now;
  }

  async #send(contract: Contract): Promise<string> {
    if (!this.isEdit()) return (await firstValueFrom(this.#contracts.createContract(contract))).code;
    await firstValueFrom(this.#contracts.updateContract(contract));
    return contract.code!;
  }

  protected async onAddDocument(): Promise<void> {
    if (!this.isEdit() && !(await this.#dialogs.confirm({ title: 'document_alert_sub_title_contract_form' }))) return;
    // Applies to this save only.
    this.#openDocument = true;
    this.frame().finish();
    this.#openDocument = false;
  }
}
