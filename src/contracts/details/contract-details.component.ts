/*
 * Turns the inputs into one choice, from which OpenedContract reads the contract and
 * ContractInvoicing bills it; the template shows the result in a frame. Until the contract is
 * there, the frame has only the code and the status of the given row. Events from the frame and
 * the cards come back here and are passed to these two objects or to the host. Editing starts from
 * a fresh read and ends by reading again and telling other pages.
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
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { AgreementFrameComponent } from '#leases/inputs/cards/agreement-frame.component';
import type { Contract } from '../contract';
import { ContractPageTypeEnum } from '../contract-enums';
import { ContractDataComponent } from './contract-data.component';
import { ContractInvoicing } from './contract-invoicing';
import { type ChosenContract, OpenedContract } from './opened-contract';

/** The details of a contract, or of one of its revisions. */
@Component({
  selector: 'contract-details',
  imports: [AgreementFrameComponent, ContractDataComponent],
  template: `
    @let whole = opened.contract();
    <agreement-frame
      #frame
      kind="contract"
      [code]="choice().code"
      [status]="(whole ?? contract())?.status"
      [agreement]="agreement()"
      [failure]="opened.failure()"
      [revision]="choice().revision"
      [takesInvoices]="whole?.contract_type !== 'daily_signature'"
      (closed)="close()"
      (edited)="editContract()"
      (deleted)="deleteContract()"
      (retry)="opened.readAgain()"
      (invoiced)="opened.changed(choice().code)"
    >
      @if (whole) {
        <contract-data
          [contract]="whole"
          [canWrite]="opened.canWrite()"
          [invoicing]="invoicing"
          (updateChecklist)="opened.updateChecklist($event)"
          (goToActivities)="frame.tabChanged('activities')"
        />
      }
    </agreement-frame>
  `,
  styles: ':host { display: block; min-inline-size: 0; min-block-size: 0; block-size: 100% }',
})
export class ContractDetailsComponent {
  readonly code = input<RecordKey>();
  /** The tapped row, shown until the contract has been read, or a whole revision. */
  readonly contract = input<Contract>();
  readonly contractType = input<ContractPageTypeEnum>(ContractPageTypeEnum.Default);
  /** Opens the document form once the contract has been read. The host must reset it at `documentOpened`. */
  readonly openDocument = input(false);
  readonly documentOpened = output();
  readonly contractDeleted = output();
  readonly closed = output();

  readonly #screen = inject(Screen);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #injector = inject(Injector);
  private readonly frame = viewChild.required(AgreementFrameComponent);

  /**
   * Compared by content, as each computation makes a new object. Without this, an equal choice
   * would count as another contract, which flushes the pending ticks and resets
   * nextInvoiceCreated.
   */
  protected readonly choice = computed(
    (): ChosenContract => {
      const revision = this.contractType() === ContractPageTypeEnum.Revision;
      // The row is read for revisions only, so a new row object for a stored contract doesn't
      // change the choice.
      const given = revision ? this.contract() : undefined;
      // OpenedContract compares codes with ===, so a numeric key 7 has to become '7' here.
      return { code: String(given?.code ?? this.code() ?? ''), revision, given };
    },
    { equal: (one, other) => one.code === other.code && one.given === other.given },
  );
  /**
   * Needs the injection context of a field initializer, and must stand after choice and before
   * invoicing.
   */
  protected readonly opened = new OpenedContract(this.choice);
  protected readonly invoicing = new ContractInvoicing(this.opened);
  protected readonly agreement = computed(() => {
    const contract = this.opened.contract();
    return contract && { contract };
  });
  #editing = false;

  constructor() {
    // The frame receives the contract with the next rendering.
    afterRenderEffect(() => {
      // With openDocument set too early this returns, and runs again once the contract arrives.
      if (!this.openDocument() || !this.opened.contract()) return;
      // Untracked, so that signals read while the form opens can't trigger this effect and open it
      // again.
      untracked(() => void this.frame().openDocumentForm());
      this.documentOpened.emit();
    });
  }

  protected close(): void {
    // As a screen of its own it closes itself; embedded in another page, it leaves that to the
    // host.
    if (this.#screen.name === 'ContractDetailsComponent') this.#screen.close();
    else this.closed.emit();
  }

  /** Read the contract again: an invoice may have been generated since it was shown. */
  protected async editContract(): Promise<void> {
    if (this.#editing || !this.opened.canWrite()) return;
    this.#editing = true;
    // A failed read becomes a notice instead of a rejection, so the flag below is released either
    // way.
    const contract = await this.#dialogs
      .during(this.opened.current(this.choice().code))
      .catch(() => this.#notices.error('contract_get_error'));
    this.#editing = false;
    const saved = contract && (await this.#navigation.openModal('ContractFormComponent', { contract }, LARGE_FORM));
    if (!saved) return;
    // The choice stays the same after editing, so this signal wouldn't reset by itself.
    this.opened.nextInvoiceCreated.set(false);
    this.frame().refresh();
    await this.opened.changed(saved.code);
    // The frame gets the new contract with the next rendering. The injector is passed because
    // there is no injection context after an await.
    if (saved.openDocument) afterNextRender(() => this.frame().openDocumentForm(), { injector: this.#injector });
  }

  protected async deleteContract(): Promise<void> {
    // False covers both a cancelled confirmation and a failure, which delete() has already
    // reported.
    if (await this.opened.delete()) this.contractDeleted.emit();
  }
}
