/*
 * Keeps the attachment list of a transaction in step with the server while the user adds and
 * removes files. Each picked file enters the list at once as `in_transfer`, and the reply later
 * swaps that row for an `uploaded` or `error` one. The `transaction` model is the single store for
 * the list, and each change writes a new entry object into it. The two components differ only in
 * the service and the key that they upload with.
 */
import { Component, computed, Directive, inject, input, model } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { formatFileSize } from '#core/files/image-file-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { catchUp } from '#widgets/forms/catch-up';
import { InputFileComponent } from '#widgets/pictures/input-file.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { type EntryAttachment, EntryAttachmentsService } from '../entry-attachments.service';
import type { FinancialTransaction } from '../financial-transaction';
import { FinancialTransactionsService } from '../financial-transactions.service';
import type { LandlordTransaction } from '../landlords/landlord-account';
import { LandlordTransactionsService } from '../landlords/landlord-transactions.service';
import { LeaseFileItemControlsComponent } from './lease-file-item-controls.component';

/**
 * The files of an entry. Uploads each file as soon as the user picks it. Forms must await `whenSettled` before saving.
 */
@Directive({ host: { style: 'display: grid; grid-template-columns: minmax(0, 1fr); gap: 8px' } })
abstract class AttachmentsBox<T extends { attachments: EntryAttachment[] }> {
  readonly transaction = model.required<T>();
  readonly readOnly = input(false);

  readonly #attachments = inject(EntryAttachmentsService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  readonly #catchUp = catchUp();
  /**
   * Holds uploads from the pick until they settle. Each one removes itself, so an empty set means
   * that nothing is left to wait for.
   */
  readonly #running = new Set<Promise<void>>();
  protected readonly files = computed(() => this.transaction().attachments ?? []);

  /** Waits for running uploads. False if the list has files that weren't uploaded: the entry would be saved without them. */
  async whenSettled(): Promise<boolean> {
    // Waits only for uploads that are running at this moment; files picked during the wait need
    // another call. A failed upload doesn't reject here, as `#uploadFile` turns it into the status
    // `error`.
    await Promise.all(this.#running);
    return this.files().every(({ status }) => status !== 'error');
  }

  onFileHandle(files: readonly File[]): void {
    for (const content of files) {
      const { name, type: file_type, size } = content;
      const picked: EntryAttachment = { name, file_type, size: formatFileSize(size), content, status: 'in_transfer' };
      // The row is added before the upload starts, so the list keeps the order of picking
      // whichever upload ends first.
      this.#set([...this.files(), picked]);
      // The callback of `finally` runs asynchronously, so `upload` is assigned and in the set
      // before it is deleted.
      const upload = this.#uploadFile(picked).finally(() => this.#running.delete(upload));
      this.#running.add(upload);
    }
  }

  async removeFile(file: EntryAttachment): Promise<void> {
    // Without an `attachment_id` there is nothing to delete on the server, for example after a
    // failed upload, so the row just goes.
    if (!file.attachment_id) return this.#replace(file);
    // This copy takes the row's place during the request, so the later calls must look for
    // `leaving` and no longer for `file`.
    const leaving: EntryAttachment = { ...file, status: 'in_transfer' };
    this.#replace(file, leaving);
    try {
      await firstValueFrom(this.#attachments.delete(file.attachment_id));
      this.#replace(leaving);
    } catch {
      // Puts the original object back in the same position, with its former status.
      this.#replace(leaving, file);
      this.#notices.error('attachment_not_deleted');
    }
  }

  protected abstract upload(file: EntryAttachment): Observable<EntryAttachment>;

  protected async onShowMenu({ file, event }: { file: EntryAttachment; event: Event }): Promise<void> {
    const items = [
      { name: 'view', icon: 'visibility', enabled: true },
      { name: 'delete', icon: 'delete', enabled: !this.readOnly() },
    ];
    const item = await this.#navigation.openPopover(
      PopoverMenuComponent,
      { items },
      { event, style: 'popover-toolbar property-details' },
    );
    if (item?.name === 'view') this.openFile(file);
    if (item?.name === 'delete') await this.removeFile(file);
  }

  protected openFile({ url }: EntryAttachment): void {
    if (url) this.#device.openInSystem(url);
  }

  async #uploadFile(picked: EntryAttachment): Promise<void> {
    const stored = await firstValueFrom(this.upload(picked)).catch(() => undefined);
    // A reply without an `attachment_id` counts as a failure too. The failed row is built from
    // `picked`, so it keeps the name and content of the file.
    this.#replace(picked, stored?.attachment_id ? { ...stored, status: 'uploaded' } : { ...picked, status: 'error' });
  }

  /**
   * Finds the row by object identity, not by name or key, so two files with the same name don't
   * get mixed up. With no `by` the row is removed: for [a, b], replacing a by nothing gives [b].
   * If the row is gone already, the list keeps its rows.
   */
  #replace(file: EntryAttachment, ...by: EntryAttachment[]): void {
    this.#catchUp();
    this.#set(this.files().flatMap((other) => (other === file ? by : [other])));
  }

  #set(attachments: EntryAttachment[]): void {
    this.transaction.update((transaction) => ({ ...transaction, attachments }));
  }
}

@Component({
  selector: 'transaction-file-input',
  imports: [InputFileComponent, LeaseFileItemControlsComponent],
  templateUrl: './attachments-box.html',
})
export class TransactionFileInputComponent extends AttachmentsBox<FinancialTransaction> {
  readonly #service = inject(FinancialTransactionsService);

  protected upload(file: EntryAttachment): Observable<EntryAttachment> {
    return this.#service.uploadAttachment(file, this.transaction().transaction_id);
  }
}

@Component({
  selector: 'landlord-transaction-attachments',
  imports: [InputFileComponent, LeaseFileItemControlsComponent],
  templateUrl: './attachments-box.html',
})
export class LandlordTransactionAttachmentsComponent extends AttachmentsBox<LandlordTransaction> {
  readonly #service = inject(LandlordTransactionsService);

  protected upload(file: EntryAttachment): Observable<EntryAttachment> {
    return this.#service.uploadAttachment(file, this.transaction().landlord_transaction_id);
  }
}
