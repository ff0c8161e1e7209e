import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  inject,
  Injector,
  input,
  linkedSignal,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import type { ParamsOf, RecordKey } from '#core/navigation/names';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { Merging } from '#core/notices/merging.service';
import { FormMode } from '#core/utils/enumerations';
import { catchUp } from '#widgets/forms/catch-up';
import { WizardFrameComponent } from '#widgets/wizard/wizard-frame.component';
import { WizardStepComponent } from '#widgets/wizard/wizard-step.component';
import { type Document, type DocumentSigner, fillDocument } from '../document';
import { DocumentStateEnum } from '../document-enums';
import { hasSigners } from '../document-kinds';
import { isFinished } from '../document-menu';
import { DocumentUtilsService } from '../document-utils.service';
import { DocumentService } from '../document.service';
import { documentRefusals } from '../server-refusals';
import { DocumentFiles } from './content/document-files.service';
import { DocumentTexts } from './content/document-texts.service';
import { DocumentDraft } from './document-draft.service';
import { setLinks } from './document-links';
import { afterSave, isDeletable, isLeaving, refusalKey, SAVE_TEXTS, toSent } from './document-rules';
import { DocumentSaver } from './document-saver.service';
import { DocumentWizardStep1Component } from './document-wizard-step1.component';
import { LinkedRecords } from './linked-records.service';
import { DocumentWizardStep2Component } from './signers/document-wizard-step2.component';
import { SignerNotices } from './signers/signer-notices.service';
import { goesOut } from './signers/signer-rules';

type Params = ParamsOf<'DocumentFormComponent'>;

/** How long the notices of refusals stay whose texts take longer to read. */
const DURATIONS: Partial<Record<string, number>> = {
  'd4sign/integration_not_enabled': 30_000,
  document_larger_than_10mb: 5000,
  document_larger_than_25mb: 5000,
};
const SIGNED = { title: 'document_already_signed', message: 'document_already_signed_reload_text' };

/** The wizard for a document: its content and links first, then its signers. */
@Component({
  selector: 'document-form',
  imports: [
    DocumentWizardStep1Component,
    DocumentWizardStep2Component,
    TranslatePipe,
    WizardFrameComponent,
    WizardStepComponent,
  ],
  providers: [DocumentDraft, DocumentFiles, DocumentSaver, DocumentTexts, LinkedRecords, SignerNotices],
  templateUrl: './document-form.component.html',
})
export class DocumentFormComponent implements OnInit {
  readonly documentId = input<RecordKey>();
  readonly goToStep = input<number>();
  /** The inputs from here on are for new documents only. */
  readonly documentType = input<string>();
  readonly contact = input<Params['contact']>();
  readonly deal = input<Params['deal']>();
  readonly lease = input<Params['lease']>();
  readonly contract = input<Params['contract']>();
  readonly property = input<Params['property']>();
  readonly visit = input<Params['visit']>();
  readonly name = input<Params['name']>();

  readonly screen = inject<Screen<RecordKey>>(Screen);
  protected readonly hasSigners = hasSigners;
  protected readonly draft = inject(DocumentDraft);
  protected readonly saver = inject(DocumentSaver);
  readonly #documents = inject(DocumentService);
  readonly #merging = inject(Merging);
  readonly #texts = inject(DocumentTexts);
  readonly #signerNotices = inject(SignerNotices);
  readonly #utils = inject(DocumentUtilsService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #injector = inject(Injector);
  readonly #catchUp = catchUp();
  readonly #life = inject(DestroyRef);
  private readonly frame = viewChild.required<WizardFrameComponent<Document>>(WizardFrameComponent);

  protected readonly step = linkedSignal(() => this.goToStep() ?? 0);
  protected readonly showLoading = signal(false);
  protected readonly loadFailure = signal('');
  protected readonly saveLoading = signal(false);
  /** Set when the document was saved while the wizard stayed open. The wizard closes with it. */
  protected readonly updateDocumentList = signal<RecordKey | undefined>(undefined);
  protected readonly key = computed(() => this.updateDocumentList() ?? this.documentId());
  /** New documents, too, can be saved at any step. */
  protected readonly formType = FormMode.Edit;
  protected readonly documentState = computed(() => (this.key() ? DocumentStateEnum.EDIT : DocumentStateEnum.CREATE));
  protected readonly saveText = computed(() =>
    this.draft.may().write ? SAVE_TEXTS[this.draft.document().status] : '',
  );
  /** Signers are checked in their own step, and before they get messages. */
  protected readonly signersProblem = computed(() =>
    this.step() || goesOut(this.draft.document()) ? this.draft.secondStepFault() : '',
  );
  /** Once offered, deletion stays offered while the wizard is open. */
  readonly #wasDeletable = linkedSignal<Document | undefined, boolean>({
    source: this.draft.stored,
    computation: (stored, before) => !!before?.value || (!!stored && isDeletable(stored)),
  });
  protected readonly showExcludebutton = computed(
    () => this.#wasDeletable() && !this.showLoading() && !this.loadFailure() && this.draft.may().delete,
  );
  /** Gets a WhatsApp message after the document was saved. */
  #notifySignerByWhats?: DocumentSigner | undefined;

  ngOnInit(): void {
    if (this.documentId()) return this.getDocument();
    const [contact, deal, lease, contract] = [this.contact(), this.deal(), this.lease(), this.contract()];
    const given = { contact, deal, lease, contract, property: this.property(), visit: this.visit() };
    const document = { name: this.name(), documentType: this.documentType() };
    if (contact) this.draft.pickedByHand.add(String(contact.db_id));
    this.draft.open(setLinks({ ...given, ...document }, this.draft.titleOf));
    if (!given.property) void this.draft.linkPropertyOfDeal();
  }

  protected getDocument(): void {
    const db_id = String(this.key());
    this.showLoading.set(true);
    this.loadFailure.set('');
    this.#documents
      .getDocument(db_id)
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe({
        next: (document) => {
          this.draft.open(fillDocument({ ...document, db_id }));
          this.showLoading.set(false);
        },
        error: (error: unknown) => {
          this.loadFailure.set(loadFailureKey(RequestError.from(error)));
          // The document was deleted, so the opener must refresh its list.
          if (this.loadFailure() === 'document_not_found') this.updateDocumentList.set(db_id);
        },
      });
  }

  /** Called by the wizard after all steps were checked. */
  protected async save(): Promise<void> {
    // A second click can come before the button is disabled.
    if (this.saveLoading()) return;
    const signer = this.#notifySignerByWhats;
    this.saveLoading.set(true);
    try {
      await this.#texts.settled();
      const sent = await this.#overLatest(toSent(this.draft.document()));
      const reply = await this.saver.save(sent);
      if (typeof reply === 'string') this.#refuse(reply);
      else if (reply) await this.#onSaveDocument(sent, reply, signer);
    } catch (error) {
      await this.#onSaveError(RequestError.from(error));
    } finally {
      this.saveLoading.set(false);
    }
  }

  protected saveToShare(signer: DocumentSigner): void {
    const notified = this.draft.withoutEmail();
    // This save only serves the message, so no signer needs an e-mail address yet.
    this.draft.withoutEmail.set(this.draft.document().signers.map(({ contact_id }) => contact_id));
    // The steps need a rendering to check the signers under the new setting.
    this.#catchUp();
    this.#notifySignerByWhats = signer;
    this.frame().finish();
    this.#notifySignerByWhats = undefined;
    this.draft.withoutEmail.set(notified);
  }

  protected async deleteDocument(): Promise<void> {
    const stored = this.draft.stored()!;
    if (this.saveLoading() || !(await this.#utils.documentConfirmation('document_delete'))) return;
    try {
      await this.#dialogs.during(firstValueFrom(this.#documents.deleteDocument(stored.db_id!)));
      this.screen.close(stored.db_id!);
    } catch {
      this.#notices.error('document_delete_error');
    }
  }

  /**
   * Merges the user's edits into the latest stored document, as a colleague may have saved it meanwhile. A document
   * that is sent out goes as the user sees it.
   */
  async #overLatest(sent: Document): Promise<Document> {
    const stored = this.draft.stored();
    if (!stored || isLeaving(sent, stored)) return sent;
    const latest = fillDocument(await firstValueFrom(this.#documents.getDocument(stored.db_id!)));
    // Send the status that the user knows: the server compares it to find out whether a colleague has sent or canceled
    // the document.
    const { db_id, document_type, status } = sent;
    return { ...this.#merging.over(sent, toSent(stored), latest), db_id, document_type, status };
  }

  async #onSaveDocument(sent: Document, reply: Document, signer?: DocumentSigner): Promise<void> {
    const [db_id, next] = [String(reply.db_id), afterSave(sent, reply.status)];
    if (signer) await this.#signerNotices.whatsappShare({ ...sent, ...reply }, signer);
    if (next === 'safe_pending') await this.#dialogs.alert('document_saved', 'document_d4sign_safe_pending');
    if (typeof next === 'string') return this.screen.close(db_id);
    this.#notices.show(next.notice);
    this.draft.open({ ...sent, db_id, status: reply.status });
    this.step.set(0);
    this.#reload(db_id);
  }

  async #onSaveError({ message }: RequestError): Promise<void> {
    const isSigned = message === documentRefusals.documentIsSigned || isFinished(message);
    if (!isSigned) this.#refuse(refusalKey(message, this.documentState() === DocumentStateEnum.CREATE));
    else if (await this.#dialogs.confirm(SIGNED)) this.#reload(this.key()!);
  }

  #refuse(key: string): void {
    this.frame().refuse(key);
    const duration = DURATIONS[key];
    // Replaces the frame's notice, which is shown first.
    if (duration) afterNextRender(() => this.#notices.error(key, { duration }), { injector: this.#injector });
  }

  #reload(db_id: RecordKey): void {
    this.updateDocumentList.set(db_id);
    this.getDocument();
  }
}

function loadFailureKey({ status }: RequestError): string {
  return status === 404 ? 'document_not_found' : status === 403 ? 'not_permitted' : 'document_get_error';
}
