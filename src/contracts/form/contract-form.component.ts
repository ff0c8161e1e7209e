/*
 * Runs the dialog in which a contract is created or changed, from filling the draft to closing
 * with the saved contract's code. On init the draft is opened with a prepared stored or new
 * contract, and a new one then gets the agency's parameters as suggestions. The steps share that
 * draft, and the wizard frame reports when to save. A new contract is sent directly, while an
 * edited one is first merged with what is stored by then and checked again. Both ways end in
 * `#send`, which may ask about the next invoice before anything goes to the server.
 */
import {
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  linkedSignal,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, EMPTY, firstValueFrom, type Observable } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import type { ContractParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import { type DialogText, Dialogs } from '#core/dialogs/dialogs.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { Merging } from '#core/notices/merging.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { RequestError } from '#core/requests/request-error';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { FormMode } from '#core/utils/enumerations';
import { DocumentRights } from '#documents/document-rights';
import { LeaseDocumentStepComponent } from '#leases/inputs/document-step.component';
import type { Fault } from '#leases/inputs/faults';
import { HomeHolders } from '#properties/inputs/home-holders.service';
import { WizardFrameComponent } from '#widgets/wizard/wizard-frame.component';
import { WizardStepComponent } from '#widgets/wizard/wizard-step.component';
import type { Contract } from '../contract';
import { ContractState } from '../contract-enums';
import { ContractService } from '../contract.service';
import { lastBilledDay } from '../next-invoice';
import { ContractDraft } from './contract-draft.service';
import { toCreate, toEdit } from './contract-edits';
import { ContractWizardStep1Component } from './contract-wizard-step1.component';
import { ContractWizardStep2Component } from './contract-wizard-step2.component';
import { termFaults } from './contract-faults';
import { skipsDeclined } from './invoice-dates';
import {
  asksAboutInvoice,
  editsBilledItem,
  messageErrorHandler,
  onTopOf,
  owedByEnding,
  toCreated,
  toSent,
} from './saving';

/**
 * The common base of the three questions that `#send` can ask. The variants are spread copies that
 * add a message and its parameters, so title and buttons stay the same and the answer is handled
 * in one way.
 */
const GENERATE_NOW = {
  title: 'message_title_asking_generate_invoice',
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
  providers: [ContractDraft, ValueFormatPipe],
  template: `
    <wizard-frame
      [title]="(!hasProperties(accountType) ? 'signature' : 'signature_and_sale') | translate"
      [form]="draft.fields"
      [formType]="isEdit() ? modes.Edit : modes.New"
      [changed]="draft.changed()"
      [saving]="saveLoading()"
      [saveText]="savesBelow() ? 'save' : ''"
      [noticeDuration]="4000"
      [(step)]="step"
      (passed)="draft.checkGenerateIn()"
      (save)="save()"
    >
      @if (savesAbove()) {
        <button
          headerAction
          type="button"
          class="icon-button"
          [attr.aria-label]="'save' | translate"
          [disabled]="saveLoading()"
          (click)="frame().finish()"
        >
          @if (saveLoading()) {
            <span class="spinner"></span>
          } @else {
            <i class="icon" aria-hidden="true">done</i>
          }
        </button>
      }
      <wizard-step name="contract_step_terms" [problem]="problem(0, draft.termFaults())">
        <contract-wizard-step1 [accountType]="accountType" />
        <div class="visually-hidden" tabindex="0" (keydown)="nextStepByKeyTab($event)"></div>
      </wizard-step>
      <wizard-step name="invoices" [problem]="problem(1, draft.invoiceFaults())">
        @defer (when step() > 0 || draft.changed()) {
          <contract-wizard-step2 />
        } @error {
          <p role="alert">{{ 'page_load_error' | translate }}</p>
        }
        @if (offersDocument) {
          <div class="visually-hidden" tabindex="0" (keydown)="nextStepByKeyTab($event)"></div>
        }
      </wizard-step>
      @if (offersDocument) {
        <wizard-step name="document">
          <contract-wizard-step3 description="contract_document_description" (addDocumentLease)="onAddDocument()" />
        </wizard-step>
      }
    </wizard-frame>
  `,
  styles: `
    /* The first step has no previous one. */
    :host ::ng-deep wizard-footer[data-key='0'] > button:first-child {
      visibility: hidden;
    }
    :host ::ng-deep .body {
      overflow-x: hidden;
    }
    :host ::ng-deep .body > section:not([hidden]) {
      animation: slide 300ms;
    }
    @keyframes slide {
      from {
        transform: translateX(var(--from));
      }
    }
  `,
  host: { '[style.--from]': 'from()' },
})
export class ContractFormComponent implements OnInit {
  protected readonly hasProperties = hasProperties;
  /**
   * Decides the mode at init: with a contract the form edits it, without one it starts a new
   * contract.
   */
  readonly contract = input<Contract>();

  readonly screen = inject<Screen<{ code: string; openDocument: boolean }>>(Screen);
  protected readonly draft = inject(ContractDraft);
  readonly #contracts = inject(ContractService);
  readonly #parameters = inject(ParametersService);
  readonly #dialogs = inject(Dialogs);
  readonly #merging = inject(Merging);
  readonly #holders = inject(HomeHolders);
  readonly #texts = inject(TranslateUtils);
  readonly #format = inject(ValueFormatPipe);
  readonly #life = inject(DestroyRef);
  protected readonly frame = viewChild.required<WizardFrameComponent<Contract>>(WizardFrameComponent);

  protected readonly modes = FormMode;
  protected readonly accountType = getAccountType(inject(CurrentUserService).user()?.profile);
  /**
   * Read once at construction, so the number of steps stays fixed while the form is open.
   */
  protected readonly offersDocument = inject(DocumentRights).on().write;
  protected readonly step = signal(0);
  protected readonly saveLoading = signal(false);
  protected readonly isEdit = computed(() => this.draft.contractState() === ContractState.EDIT);
  /** Where the shown step slides in from. */
  protected readonly from = linkedSignal<number, string>({
    source: this.step,
    // Going from step 0 to step 1 gives 100%, so the step comes from the right; going back from 2
    // to 0 gives -100%. The first run has no previous value and gives 0, so nothing slides on
    // opening.
    computation: (step, before) => (before ? `${Math.sign(step - before.source) * 100}%` : '0'),
  });
  /**
   * Steps count from 0, so the last one is 2 with the document step and 1 without it.
   */
  readonly #atEnd = computed(() => this.step() >= (this.offersDocument ? 2 : 1));
  /** Phones and tablets also save beside the title. On phones, the footer has a save button only at the end. */
  protected readonly savesAbove = computed(
    () => screenType() !== ScreenType.desktop && (this.isEdit() || this.#atEnd()),
  );
  /**
   * A new contract on a phone has no save button until the last step, which then has both. A
   * stored one on a phone has the upper button from the first step on. Desktops have only the
   * lower one.
   */
  protected readonly savesBelow = computed(() => screenType() !== ScreenType.phone || this.#atEnd());
  #openDocument = false;
  #hasParameters = false;

  ngOnInit(): void {
    const [stored, today] = [this.contract(), this.draft.today()];
    // The draft has to be open before the parameters arrive, as they are suggested on top of it. A
    // stored contract keeps its own charges, so the parameters aren't requested for it.
    this.draft.open(stored ? toEdit(stored, today) : toCreate(this.accountType, today));
    if (stored) return;
    this.#parameters
      .getParameters()
      .pipe(
        // Without them the charges stay unset, and the server fills them in.
        catchError(() => EMPTY),
        takeUntilDestroyed(this.#life),
      )
      .subscribe(({ contract }) => this.#takeParameters(contract ?? {}));
  }

  #takeParameters({ interest_percent, late_payment_fine_percent, billing_days }: Partial<ContractParameters>): void {
    // Later steps overwrite earlier ones here, which leaves the last value the user gave each
    // field. The response may arrive after the user has begun typing, and those values must win.
    const typed: Partial<Contract> = Object.assign({}, ...this.draft.steps());
    // Set even if the response has no contract part. While it is false, `#send` also hands the
    // user's steps to `toCreated`.
    this.#hasParameters = true;
    // A typed 0 stays, because `??` only replaces null and undefined. An agency value of 0 counts
    // as not set: billing days of 0 become 10, while the two percentages just stay 0.
    this.draft.suggest({
      interest_percent_late_payment: typed.interest_percent_late_payment ?? (interest_percent || 0),
      fine_percent_late_payment: typed.fine_percent_late_payment ?? (late_payment_fine_percent || 0),
      next_invoice_generate_days_before: typed.next_invoice_generate_days_before ?? (billing_days || 10),
    });
    this.draft.checkGenerateIn();
  }

  /** Edits check the open step only. Other steps stop them just for faults that the stored contract didn't have. */
  protected problem(step: number, faults: readonly Fault[]): string | undefined {
    // Known faults are compared by message. If the stored contract already lacked a description,
    // that doesn't stop an edit made in the invoice step, but it does count while the terms step
    // is open. A new contract has no known faults, so each fault counts in every step.
    const known = this.isEdit() && step !== this.step() ? this.draft.knownFaults() : [];
    return faults.find(({ message }) => !known.includes(message))?.message;
  }

  /** Tab at the end of a step goes on to the next one. With Shift it goes back as usual. */
  protected nextStepByKeyTab(event: KeyboardEvent): void {
    // The handler sits on an invisible element after the last field. Shift combinations and Escape
    // keep their usual effect, other keys are swallowed, and only Tab moves on.
    if (event.shiftKey || event.key === 'Escape') return;
    event.preventDefault();
    if (event.key === 'Tab') this.frame().next();
  }

  protected async save(): Promise<void> {
    // Also covers the time in which the question about the invoice is open, so a second click
    // can't send the contract twice.
    if (this.saveLoading()) return;
    // Both are read before the first await, so that what is sent, the error text and the closing
    // result belong to the same attempt.
    const [contract, openDocument] = [this.draft.contract(), this.#openDocument];
    this.saveLoading.set(true);
    try {
      const code = await (this.isEdit() ? this.#update(contract) : this.#send(contract));
      // No code means that the user closed the question or that the merge was refused. The form
      // then stays open with its draft.
      if (code) this.screen.close({ code, openDocument });
    } catch (error) {
      const refusal = RequestError.from(error);
      // The general text comes first, followed by a reason if there is one. What the holders
      // service tells about the refusal takes precedence over the reason found by message.
      const reason = messageErrorHandler(refusal.message, contract);
      const text = this.#texts.getTranslation(this.isEdit() ? 'contract_update_error' : 'contract_save_error');
      const why = this.#holders.tell(refusal) ?? (reason && this.#texts.getTranslation(reason));
      this.frame().refuse(text + (why ?? ''));
    } finally {
      this.saveLoading.set(false);
    }
  }

  /**
   * Three versions meet here: the contract as opened, as edited, and as stored now. The user's
   * steps are applied to the stored one, so that changes saved by others since the opening aren't
   * simply overwritten.
   */
  #update(edited: Contract): Promise<string | undefined> {
    const [opened, today, steps] = [this.draft.opened(), this.draft.today(), this.draft.steps()];
    const read = (): Observable<Contract> => this.#contracts.getContractByCode(edited.code!);
    return this.#merging.saveOver(edited, read, async (stored, clashes) => {
      // Prepared like the opened contract, so that differences between the two come from the data
      // and not from the form's own adjustments.
      const latest = toEdit(stored, today);
      const merged = onTopOf(latest, edited, opened, { steps, today }, clashes);
      // The merge can break rules that each version kept by itself. If the stored sale now has all
      // 12 of its 12 installments billed, a changed total gives `contract_all_billed`. Only the
      // first fault is told, which is the most important one.
      const [fault] = termFaults(merged, latest);
      const refusal = editsBilledItem(latest, edited, opened)
        ? ['contract_update_error', 'contract_item_billed_meanwhile']
        : fault && [fault.message, 'faults_since_merge'];
      // Passes the latest version, because the amount owed by ending must be measured against what
      // is stored now, not against what was opened.
      const code = refusal ? undefined : await this.#send(merged, latest);
      if (refusal) this.frame().refuse(refusal.map((key) => this.#texts.getTranslation(key)).join(' '));
      // The next try tells the user what a colleague has changed too: nothing was saved yet.
      if (!code) clashes.length = 0;
      return code;
    });
  }

  /**
   * Resolves with the contract's code, or with undefined if the user closes the question about the next invoice. The
   * answer is only put into the sent copy, so a refused save leaves the draft unchanged. `before` is the contract as it
   * is stored.
   */
  async #send(contract: Contract, before = this.draft.opened()): Promise<string | undefined> {
    const today = this.draft.today();
    const owed = owedByEnding(contract, before, today);
    // An amount owed takes precedence over the ordinary question. If 250 is owed and the user says
    // no, `toSent` gets undefined; if nothing is owed, it gets the false itself.
    const asks = owed > 0 || asksAboutInvoice(contract, today);
    const generate = asks
      ? await this.#dialogs.ask(owed > 0 ? this.#lastInvoice(owed) : this.#nextInvoice(contract))
      : undefined;
    // Only undefined stops the save. A "no" is false, and the contract is still sent.
    if (asks && generate === undefined) return undefined;
    // Without its last invoice, a contract that ends has nothing to postpone.
    const sent = toSent(contract, today, generate || owed <= 0 ? generate : undefined);
    if (!this.isEdit()) {
      const created = toCreated(sent, this.#hasParameters ? undefined : this.draft.steps());
      // The code of a new contract comes from the response. An update returns the code that the
      // contract already has. A failed request rejects in both cases and ends in the catch of
      // `save`.
      return (await firstValueFrom(this.#contracts.createContract(created))).code;
    }
    await firstValueFrom(this.#contracts.updateContract(sent));
    return contract.code!;
  }

  /** Says what a "no" means for a contract that was billed elsewhere before. */
  #nextInvoice(contract: Contract): DialogText {
    // If a "no" skips nothing, the plain question is enough. Otherwise the message names what
    // would count as billed elsewhere: the installment of a sale, or the period of the other
    // types.
    if (!skipsDeclined(contract)) return GENERATE_NOW;
    const { current_installment: installment, next_invoice_start_at } = contract;
    if (contract.contract_type === 'sale')
      return { ...GENERATE_NOW, message: 'contract_installment_billed_elsewhere', params: { installment } };
    // Both days go through the same format, and a missing one is passed as an empty string.
    const [first, last] = [next_invoice_start_at, lastBilledDay(contract)].map((day) =>
      this.#format.transform(day ?? '', 'date'),
    );
    return { ...GENERATE_NOW, message: 'contract_period_billed_elsewhere', params: { first, last } };
  }

  #lastInvoice(owed: number): DialogText {
    const value = this.#format.transform(owed, 'currency');
    return { ...GENERATE_NOW, message: 'contract_last_invoice_text', params: { value } };
  }

  protected async onAddDocument(): Promise<void> {
    if (!this.isEdit() && !(await this.#dialogs.confirm({ title: 'document_alert_sub_title_contract_form' }))) return;
    // `save` copies this flag when it starts, so it has to be set before the frame finishes. For a
    // new contract the user must first confirm, and declining leaves everything as it was.
    this.#openDocument = true;
    this.frame().finish();
  }
}
