/*
 * Shows one lease or revision inside a frame and links the frame's events to the record that
 * OpenedLease holds. The inputs are reduced to one choice, which tells OpenedLease what to read;
 * its lease signal then feeds the template, and edits and deletions go back through it. Actions
 * requested through inputs wait until the lease has loaded and rendered.
 */
import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  inject,
  Injector,
  input,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { AgreementFrameComponent } from '../inputs/cards/agreement-frame.component';
import type { Lease, LeaseSummary } from '../lease';
import { LeasePageType } from '../lease-enums';
import type { SavedInWizard } from '../wizard/lease-form.component';
import { LeaseInfoComponent } from './lease-data.component';
import { type ChosenLease, OpenedLease } from './opened-lease';

/** The details of a lease, next to the list or as a modal, or one of its revisions. */
@Component({
  selector: 'lease-details',
  imports: [AgreementFrameComponent, LeaseInfoComponent],
  template: `
    <agreement-frame
      #frame
      kind="lease"
      [code]="choice().code"
      [status]="(opened.lease() ?? lease())?.status"
      [agreement]="agreement()"
      [failure]="opened.failure()"
      [revision]="choice().revision"
      (closed)="close()"
      (edited)="editLease()"
      (deleted)="deleteLease()"
      (retry)="opened.readAgain()"
      (invoiced)="opened.readAgain()"
    >
      @if (opened.lease(); as lease) {
        <lease-data
          [lease]="lease"
          [canWrite]="opened.canWrite()"
          [generation]="opened.generation()"
          (updateChecklist)="opened.updateChecklist($event)"
          (generateNextInvoice)="opened.generateNextInvoice()"
          (openLeaseWizardSteps)="editLease($event)"
          (goToActivities)="frame.tabChanged('activities')"
        />
      }
    </agreement-frame>
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
      min-block-size: 0;
      block-size: 100%;
    }
  `,
})
export class LeaseDetailsComponent {
  /**
   * Wins over the code of `lease` when both are given.
   */
  readonly code = input<RecordKey>();
  /** The row that the user tapped, shown until the lease has loaded; or a whole revision. */
  readonly lease = input<Lease | LeaseSummary>();
  /**
   * Only Revision matters here: it rules out writing and, without a `code`, shows the given lease
   * without a read.
   */
  readonly leaseType = input<LeasePageType>(LeasePageType.Default);
  /** Actions to start when the lease has loaded. The page resets them on `requestsDone`. */
  readonly openDocument = input(false);
  readonly bailInvoice = input(false);
  readonly documentActivity = input(false);
  readonly requestsDone = output();
  /** Emits when a change of owners has replaced the lease by a new one. */
  readonly leaseRenewed = output<SavedInWizard>();
  readonly leaseDeleted = output();
  readonly closed = output();

  readonly #screen = inject(Screen);
  readonly #navigation = inject(Navigation);
  readonly #injector = inject(Injector);
  private readonly frame = viewChild.required(AgreementFrameComponent);

  /**
   * The custom equality keeps the old object while the code and the given revision stay the same.
   * A refreshed row of the same lease therefore doesn't count as a new choice, even if its db_id
   * differs.
   */
  protected readonly choice = computed(
    (): ChosenLease => {
      const [lease, revision] = [this.lease(), this.leaseType() === LeasePageType.Revision];
      // The key becomes a string, so 12 and "12" are the same choice. With neither input it is
      // empty.
      const code = String(this.code() ?? lease?.code ?? '');
      // The row's key is used only if the row is the chosen lease: code "B2" beside a row "A1"
      // gives null, and the lease is read by its code.
      const db_id = lease?.code === code ? lease.db_id : null;
      return { code, db_id, revision, ...(revision && !this.code() && { given: lease as Lease }) };
    },
    { equal: (one, other) => one.code === other.code && one.given === other.given },
  );
  protected readonly opened = new OpenedLease(this.choice);
  protected readonly agreement = computed(() => {
    const lease = this.opened.lease();
    return lease && { lease };
  });
  /**
   * True while the lease is read before an edit, so that a second click doesn't open a second
   * wizard.
   */
  #editing = false;

  constructor() {
    // Runs after rendering, because the frame needs the lease too.
    afterRenderEffect(() => {
      // The lease and the requests are tracked, so this runs again when either changes. What the
      // frame reads while it follows them is untracked and can't start them again.
      if (this.opened.lease() && (this.openDocument() || this.bailInvoice() || this.documentActivity()))
        untracked(() => this.#followRequests());
    });
  }

  protected close(): void {
    // As a screen of its own it closes that screen; elsewhere the parent has to hide it.
    if (this.#screen.name === 'LeaseDetailsComponent') this.#screen.close();
    else this.closed.emit();
  }

  protected async editLease(goToStep?: number): Promise<void> {
    if (this.#editing || !this.opened.canWrite()) return;
    this.#editing = true;
    const lease = await this.opened.readToEdit().finally(() => (this.#editing = false));
    if (!lease) return;
    const saved = await this.#navigation.openModal('LeaseFormComponent', { lease, goToStep }, LARGE_FORM);
    // The user may have canceled an insurance before closing the wizard without saving.
    if (!saved) return this.opened.readAgain();
    // The saved lease is shown first. A leaseId other than the edited one means that a new lease
    // took its place, so the parent takes over and the steps for the same lease are skipped.
    this.opened.replace(saved.lease);
    if (saved.leaseId !== lease.db_id) return this.leaseRenewed.emit(saved);
    this.frame().refresh();
    // Waits until the replaced lease has been rendered. The injector is passed because there is no
    // injection context after an await.
    if (saved.openDocument) afterNextRender(() => this.frame().openDocumentForm(), { injector: this.#injector });
  }

  protected async deleteLease(): Promise<void> {
    // A canceled or refused deletion emits nothing.
    if (await this.opened.delete()) this.leaseDeleted.emit();
  }

  #followRequests(): void {
    const frame = this.frame();
    if (this.openDocument()) void frame.openDocumentForm();
    if (this.bailInvoice()) {
      void frame.createInvoice({ bailInvoice: true });
      frame.tabChanged('invoices');
    }
    if (this.documentActivity()) frame.showDocuments();
    // Emitted at once, without waiting for the started actions. Until the page resets its inputs,
    // the next change of the lease would start them again.
    this.requestsDone.emit();
  }
}
