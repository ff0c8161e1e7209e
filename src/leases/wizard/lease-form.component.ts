/*
 * Hosts the steps of the lease wizard and carries a lease from opening to saving. The providers
 * give each wizard its own LeaseDraft and services, so the steps share one lease and two wizards
 * never mix theirs. Opening comes first; only when it succeeds do the following services start and
 * the steps render. After that the steps edit the draft, the frame reports passed steps and
 * saving, and LeaseSaver delivers the stored lease with which the screen closes. A refusal by the
 * saver goes back to the frame, and the wizard stays open.
 */
import { Component, computed, inject, input, linkedSignal, type OnInit, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { FormMode } from '#core/utils/enumerations';
import { DocumentRights } from '#documents/document-rights';
import { WizardFrameComponent } from '#widgets/wizard/wizard-frame.component';
import { WizardStepComponent } from '#widgets/wizard/wizard-step.component';
import { LeaseDocumentStepComponent } from '../inputs/document-step.component';
import { LatestAnswer } from '#core/requests/latest-answer';
import type { Lease } from '../lease';
import type { LeaseFromDeal } from '../names';
import { ChargesCheck } from './charges/charges-check.service';
import { LeaseWizardStep2Component } from './charges/lease-wizard-step2.component';
import { NextInvoice } from './charges/next-invoice.service';
import { LeaseDraft } from './lease-draft.service';
import { LeaseOpening } from './lease-opening.service';
import { LeaseSaver } from './lease-saver.service';
import { managementFaults } from './management/fees';
import { LeaseFees } from './management/lease-fees.service';
import { LeaseWizardStep3Component } from './management/lease-wizard-step3.component';
import { LeaseEnding } from './terms/lease-ending.service';
import { LeaseTerms } from './terms/lease-terms.service';
import { LeaseWizardStep1Component } from './terms/lease-wizard-step1.component';

/**
 * Reaches the opener in two ways: `save` closes the screen with it, or the frame gets it as
 * `leftWith` when the lease was stored earlier in the same wizard.
 */
export interface SavedInWizard {
  /** Differs from the opened lease if a change of owners created a new one. */
  leaseId: string;
  lease: Lease;
  /** The opener should open the document form next. */
  openDocument: boolean;
}

/** The wizard that creates and edits leases: terms, charges, management. */
@Component({
  selector: 'lease-form',
  imports: [
    LeaseDocumentStepComponent,
    LeaseWizardStep1Component,
    LeaseWizardStep2Component,
    LeaseWizardStep3Component,
    TranslatePipe,
    WizardFrameComponent,
    WizardStepComponent,
  ],
  providers: [
    ChargesCheck,
    LeaseDraft,
    LeaseEnding,
    LeaseFees,
    LeaseOpening,
    LeaseSaver,
    LeaseTerms,
    NextInvoice,
    ValueFormatPipe,
  ],
  template: `
    <wizard-frame
      [title]="(isEdit() ? 'lease_wizard_edit' : 'lease_wizard_new') | translate: { code: shownCode() }"
      [form]="draft.fields"
      [formType]="isEdit() ? modes.Edit : modes.New"
      [changed]="draft.changed()"
      [leftWith]="savedMeanwhile()"
      [loading]="!ready()"
      [loadFailure]="failed() ? 'lease_wizard_load_error' : ''"
      [waiting]="terms.calculating()"
      [saving]="saver.saveLoading()"
      [phonesSaveLast]="true"
      [nextPause]="draft.isNew() && step() === 0 ? 1000 : 0"
      [(step)]="step"
      (passed)="$event === 0 && draft.completeFirstStep()"
      (retry)="open()"
      (save)="save()"
    >
      @if (ready()) {
        <wizard-step name="lease_step_terms" [problem]="draft.firstStepFaults()[0]?.message">
          <lease-wizard-step1 />
        </wizard-step>
        <wizard-step name="lease_step_charges" [problem]="charges.problem()" [noticeDuration]="5000">
          @defer (when loadsLaterSteps()) {
            <lease-wizard-step2 />
          } @error {
            <p role="alert">{{ 'page_load_error' | translate }}</p>
          }
        </wizard-step>
        <wizard-step name="lease_step_management" [problem]="managementProblem()">
          @defer (when loadsLaterSteps()) {
            <lease-wizard-step3 />
          } @error {
            <p role="alert">{{ 'page_load_error' | translate }}</p>
          }
        </wizard-step>
        @if (offersDocument) {
          <wizard-step name="document"><document-step (addDocumentLease)="onAddDocument()" /></wizard-step>
        }
      }
    </wizard-frame>
  `,
})
export class LeaseFormComponent implements OnInit {
  /** The lease as the opener has just read it: an older copy would lack the last invoice. */
  readonly lease = input<Lease>();
  /**
   * Index of the step to begin with, counted from 0. With 1 the wizard opens at the charges, and
   * the later steps load at once.
   */
  readonly goToStep = input<number>();
  /**
   * This and the six inputs below prefill a lease that comes from a deal. `open` bundles them and
   * passes them on with `lease`.
   */
  readonly dealValue = input<LeaseFromDeal['dealValue']>();
  readonly dealBooksCommission = input<LeaseFromDeal['dealBooksCommission']>();
  readonly dealContact = input<LeaseFromDeal['dealContact']>();
  readonly propertyReserve = input<LeaseFromDeal['propertyReserve']>();
  readonly dealStartDate = input<LeaseFromDeal['dealStartDate']>();
  readonly dealEndDate = input<LeaseFromDeal['dealEndDate']>();
  readonly dealDuration = input<LeaseFromDeal['dealDuration']>();

  readonly screen = inject<Screen<SavedInWizard>>(Screen);
  protected readonly draft = inject(LeaseDraft);
  protected readonly saver = inject(LeaseSaver);
  protected readonly terms = inject(LeaseTerms);
  protected readonly charges = inject(ChargesCheck);
  readonly #nextInvoice = inject(NextInvoice);
  readonly #fees = inject(LeaseFees);
  readonly #opening = inject(LeaseOpening);
  readonly #dialogs = inject(Dialogs);
  readonly #reading = new LatestAnswer();
  /**
   * Angular doesn't allow view queries on `#` fields, hence `private`. Reading it before the view
   * exists would throw, so only callbacks and handlers read it.
   */
  private readonly frame = viewChild.required<WizardFrameComponent<Lease>>(WizardFrameComponent);

  protected readonly modes = FormMode;
  /** The last step offers to continue with a document. The opener then opens the document form. */
  protected readonly offersDocument = inject(DocumentRights).on().write;
  /**
   * Keeps the steps out of the template until the draft is filled, and stays true from then on.
   */
  protected readonly ready = signal(false);
  protected readonly failed = signal(false);
  /**
   * Follows the input, yet stays writable for the frame's two-way binding.
   */
  protected readonly step = linkedSignal(() => this.goToStep() ?? 0);
  /** Loads the later steps once the user has begun to fill in the first one. */
  protected readonly loadsLaterSteps = computed(() => this.step() > 0 || this.draft.changed());
  protected readonly managementProblem = computed(() => managementFaults(this.draft.lease())[0]?.message);
  protected readonly shownCode = computed(() => this.draft.lease().code ?? this.lease()?.code);
  /**
   * Becomes true as soon as a save that keeps the wizard open has given the draft its key, whereas
   * `draft.isNew` stays true.
   */
  protected readonly isEdit = computed(() => !!(this.draft.lease().db_id ?? this.lease()?.db_id));
  /** The wizard's result if the user closes it after `saveAndStay` stored the lease. */
  protected readonly savedMeanwhile = computed(() => {
    const lease = this.saver.lastSaved();
    return lease && resultOf(lease);
  });
  /**
   * True only while `onAddDocument` runs the frame's `finish`.
   */
  #openDocument = false;

  constructor() {
    // `takeUntilDestroyed` without an argument needs an injection context, so the subscription
    // belongs in the constructor.
    this.saver.refused.pipe(takeUntilDestroyed()).subscribe((text) => this.frame().refuse(text));
  }

  ngOnInit(): void {
    this.open();
  }

  /**
   * Also runs on a retry, so it first clears the failure of the previous attempt.
   */
  protected open(): void {
    this.failed.set(false);
    const deal: LeaseFromDeal = {
      dealValue: this.dealValue(),
      dealBooksCommission: this.dealBooksCommission(),
      dealContact: this.dealContact(),
      propertyReserve: this.propertyReserve(),
      dealStartDate: this.dealStartDate(),
      dealEndDate: this.dealEndDate(),
      dealDuration: this.dealDuration(),
    };
    this.#reading.ask({
      ask: () => this.#opening.open(this.lease(), deal),
      take: () => {
        // The followers read the draft when they start. NextInvoice notes the terms that the
        // stored invoice dates belong to; with a draft still blank it would take those dates for
        // outdated and replace them.
        for (const follower of [this.terms, this.#nextInvoice, this.#fees]) follower.start();
        this.ready.set(true);
      },
      fail: () => this.failed.set(true),
    });
  }

  protected async save(): Promise<void> {
    // Copied before the `await`, because the flag is already false again when the saver answers.
    const openDocument = this.#openDocument;
    const lease = await this.saver.finish();
    // Without a lease nothing was saved, so the wizard stays open with the user's edits.
    if (lease) this.screen.close(resultOf(lease, openDocument));
  }

  protected async onAddDocument(): Promise<void> {
    // Continuing with a document stores the lease first, so a lease that isn't stored yet needs
    // the user's consent. Declining changes nothing.
    if (!this.isEdit() && !(await this.#dialogs.confirm({ title: 'documet_alert_sub_title_lease_form' }))) return;
    // `save` reads this flag synchronously; it must not affect a later save.
    this.#openDocument = true;
    // Finishes through the frame, like the ordinary save button, instead of calling `save`
    // directly.
    this.frame().finish();
    // Reset even if the frame didn't emit `save`; otherwise the next ordinary save would open the
    // document form.
    this.#openDocument = false;
  }
}

/**
 * Expects a stored lease, since `db_id` is asserted. Both callers pass only what the saver
 * returned.
 */
const resultOf = (lease: Lease, openDocument = false): SavedInWizard => ({
  leaseId: lease.db_id!,
  lease,
  openDocument,
});
