/*
 * Runs the actions of a document's menu: it opens the menu, passes the chosen name on, asks for
 * confirmation where something would be lost, and sends the request. Requests go through `#send`,
 * which reports loading and changes to the subscribed lists and returns a failure instead of
 * throwing it. Each action then picks the notice for its own failure. Editing and creating go
 * through `#openForm`, which reports a change only if the form closes with one.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable, Subject, switchMap } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { commonRefusals } from '#core/requests/server-refusals';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { DocumentSummary } from './document';
import { isFinished, menuItems } from './document-menu';
import { DocumentRights } from './document-rights';
import { DocumentService } from './document.service';
import { documentRefusals } from './server-refusals';

/** Actions on one document outside its form. Lists subscribe to the two subjects. */
@Injectable({ providedIn: 'root' })
export class DocumentUtilsService {
  /** Emits after documents have changed on the server. */
  readonly updateEmit = new Subject<void>();
  /**
   * Emits true just before a request and false once it has ended, also after a failure.
   */
  readonly showLoading = new Subject<boolean>();

  readonly #documents = inject(DocumentService);
  readonly #rights = inject(DocumentRights);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  #formIsOpen = false;

  async showMenu(event: Event, document: DocumentSummary): Promise<void> {
    // The second call has no document, so it gives the rights on a new one, which duplicating
    // depends on.
    const items = menuItems(document, this.#rights.on(document), this.#rights.on().write);
    const item = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event });
    if (item) await this.emitMenuEvents(item.name, document);
  }

  /**
   * The names are those that `menuItems` gives its entries. Editing and viewing open the same
   * form, and an unknown name does nothing.
   */
  async emitMenuEvents(name: string, document: DocumentSummary): Promise<void> {
    if (name === 'cancel') await this.cancelDocument(document);
    if (name === 'delete') await this.deleteDocument(document);
    if (name === 'duplicate_document') await this.duplicatedDocument(document);
    if (name === 'edit_document' || name === 'view') await this.editDocument(document);
  }

  showFormDocument(): Promise<void> {
    return this.#openForm();
  }

  editDocument({ db_id }: Pick<DocumentSummary, 'db_id'>): Promise<void> {
    return this.#openForm(db_id!);
  }

  async cancelDocument(document: DocumentSummary): Promise<void> {
    if (!(await this.documentConfirmation('document_cancel'))) return;
    // Read it again: a colleague may have saved it since the list was read.
    const request = this.#documents
      .getDocument(document.db_id!)
      .pipe(switchMap((now) => this.#documents.updateDocument({ ...now, status: 'canceled' })));
    // Reading and saving form one request here, so a failure of either ends up in `error`, and the
    // lists hear of a change only after the save.
    const error = await this.#send(request);
    if (!error) return;
    const finished = isFinished(error.message);
    this.#notices.error(
      finished ? 'document_cancel_error_has_already_signed' : reasonOf(error, 'document_cancel_error'),
    );
    // The row still shows that it waits for signatures.
    if (finished) this.updateEmit.next();
  }

  async deleteDocument(document: DocumentSummary): Promise<void> {
    if (!(await this.documentConfirmation('document_delete'))) return;
    const error = await this.#send(this.#documents.deleteDocument(String(document.db_id)));
    if (error) this.#notices.error('document_delete_error');
  }

  async duplicatedDocument(document: DocumentSummary): Promise<void> {
    const error = await this.#send(this.#documents.duplicate(document));
    if (error) this.#notices.error(reasonOf(error, 'document_duplicate_error'));
  }

  documentConfirmation(key: string): Promise<boolean> {
    return this.#dialogs.confirm({ title: key, danger: true, style: 'cancellation-confirmation-alert' });
  }

  async #openForm(documentId?: string): Promise<void> {
    // The second click of a double click must not open a second form.
    if (this.#formIsOpen) return;
    // Set before the first `await`, so that a second call in the meantime already finds it.
    // `finally` clears it even if the modal fails; otherwise no form could be opened again.
    this.#formIsOpen = true;
    const changed = await this.#navigation
      .openModal('DocumentFormComponent', { documentId }, LARGE_FORM)
      .finally(() => (this.#formIsOpen = false));
    if (changed) this.updateEmit.next();
  }

  /** Returns the error if the request failed. */
  async #send(request: Observable<unknown>): Promise<RequestError | undefined> {
    this.showLoading.next(true);
    try {
      // `firstValueFrom` also rejects if the request completes without a value, so that counts as
      // a failure. After a success the lists hear of the change before loading ends, because
      // `finally` runs last.
      await firstValueFrom(request);
      this.updateEmit.next();
      return undefined;
    } catch (error) {
      return RequestError.from(error);
    } finally {
      this.showLoading.next(false);
    }
  }
}

const REASONS = {
  documentNotFound: 'document_not_found',
  notPermitted: 'not_permitted',
  notReadable: 'not_permitted',
} as const;

/** The server's reason for a refusal. Other failures, such as an ended session, have none that users understand. */
function reasonOf({ status, message }: RequestError, otherwise: string): string {
  // A message that merely repeats the status, such as '403' for status 403, explains nothing, so
  // the action's general text is used.
  if (status < 400 || status >= 500 || status === 401 || message === String(status)) return otherwise;
  // A message that matches none of the `REASONS` is passed on as the server wrote it.
  return findRefusal(message, { ...commonRefusals, ...documentRefusals }, REASONS) ?? message;
}
