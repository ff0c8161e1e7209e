/*
 * Holds the stored list, the ticked names and the state of running uploads in signals, and derives
 * the visible list and the selection from them. Files are recognised by name throughout: ticks,
 * replacements and failed uploads are all matched that way. A finished batch of uploads or an
 * accepted deletion ends in getFiles, which clears the ticks and swaps the list when the answer
 * arrives. Each upload passes through #send, which turns an error into an entry in failedUploads,
 * so one refused file doesn't stop the batch.
 */
import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { defer, firstValueFrom, type Subscription } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { NoticeService } from '#core/notices/notice.service';
import { runEach } from '#widgets/lists/run-each';
import { FileManagerService } from './file-manager.service';
import type { SiteFile } from './site-file';
import { checkProtectedFiles, isHidden, listedFiles, withOwnNames } from './file-rules';

/** The files of one open file manager: the list, the selection and the uploads. */
@Injectable()
export class SiteFiles {
  readonly #service = inject(FileManagerService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #life = inject(DestroyRef);
  readonly #stored = signal<readonly SiteFile[] | undefined>(undefined);
  readonly #ticked = signal<ReadonlySet<string>>(new Set());
  /**
   * Kept so that a newer read or the end of the file manager cancels it. Otherwise a late answer
   * could overwrite a newer list.
   */
  #read?: Subscription;

  /** Undefined until the list has been read. */
  readonly files = computed(() => this.#stored() && listedFiles(this.#stored()!));
  /** Includes files that aren't listed. */
  readonly names = computed(() => new Set(this.#stored()?.map(({ name }) => name)));
  readonly checked = computed(() => this.files()?.filter((file) => this.isChecked(file)) ?? []);
  readonly failure = signal('');
  readonly progress = signal<{ done: number; count: number } | undefined>(undefined);
  readonly failedUploads = signal<readonly File[]>([]);

  constructor() {
    this.#life.onDestroy(() => this.#read?.unsubscribe());
  }

  getFiles(): void {
    // Uploads and deletions call this after waiting, perhaps when the manager is already closed. A
    // read started then would never be unsubscribed.
    if (this.#life.destroyed) return;
    this.#read?.unsubscribe();
    this.failure.set('');
    this.check([]);
    this.#read = this.#service.getFiles().subscribe({
      next: (files) => this.#stored.set(files),
      error: (key: string) => {
        this.failure.set(key);
        this.#notices.error(key);
      },
    });
  }

  isChecked({ name }: SiteFile): boolean {
    return this.#ticked().has(name);
  }

  check(files: readonly SiteFile[]): void {
    this.#ticked.set(new Set(files.map(({ name }) => name)));
  }

  /** Files with new names are sent at once. Others replace stored files, so the user is asked first. */
  async onUploadFilePicked(chosen: readonly File[]): Promise<void> {
    const picked = withOwnNames(
      chosen.filter((file) => !isHidden(file)),
      this.names(),
    );
    if (picked.length < chosen.length) this.#notices.error('site_file_text_refused');
    const existing = picked.filter(({ name }) => this.names().has(name));
    // Not awaited yet, so new files are on their way while the question about the others is still
    // open.
    const sending = this.upload(picked.filter((file) => !existing.includes(file)));
    const list = existing.map(({ name }) => name);
    const question = { title: 'confirm_file_replace', list, yes: 'ok', no: 'cancel', style: 'existing-file-alert' };
    if (list.length && (await this.#dialogs.confirm(question))) await this.upload(existing);
    await sending;
  }

  /** Files are sent separately, so that failed ones can be listed and sent again. */
  async upload(files: readonly File[]): Promise<void> {
    if (!files.length) return;
    this.failedUploads.update((failed) => failed.filter((one) => !files.some(({ name }) => name === one.name)));
    // A batch started during another is added to it: with 1 of 2 done, 3 more files give 1 of 5.
    this.progress.update((before) => ({ done: before?.done ?? 0, count: (before?.count ?? 0) + files.length }));
    await runEach(files, (file) => defer(() => this.#send(file)));
    this.getFiles();
  }

  async confirmDeleteAction(names: readonly string[]): Promise<void> {
    const agreed = await this.#dialogs.confirm({
      title: 'confirm_delete_action',
      message: names.length > 1 ? 'files' : 'file',
      list: names,
      no: 'cancel',
      danger: true,
      style: 'delete-alert',
    });
    if (agreed) await this.deleteFiles(names);
  }

  async deleteFiles(names: readonly string[]): Promise<void> {
    // One protected name stops the whole deletion, and the alert lists only the protected ones.
    const list = checkProtectedFiles(names);
    if (list.length) {
      const [title, message] =
        list.length > 1
          ? ['failed_to_delete_site_file_plural', 'could_not_delete_file_site_plural']
          : ['failed_to_delete_site_file', 'could_not_delete_file_site'];
      return this.#dialogs.alert(title, message, { list, style: 'delete-alert' });
    }
    try {
      // False means that some files weren't deleted. The list is read again then too, but not
      // after an error.
      const all = await this.#dialogs.during(firstValueFrom(this.#service.deleteFiles(names)));
      if (!all) this.#notices.error('file_manager_delete_partial_error');
      this.getFiles();
    } catch (key) {
      this.#notices.error(key as string);
    }
  }

  async #send(file: File): Promise<void> {
    try {
      // Send the name separately, because browsers encode some characters of it differently.
      await firstValueFrom(this.#service.uploadFiles([file], file.name));
    } catch (key) {
      this.failedUploads.update((failed) => [...failed, file]);
      this.#notices.error(key as string);
    }
    // Progress is defined here, because upload sets it before sending and only the last #send
    // clears it. Failed files count as done too. After 4 of 5, the fifth sets undefined, so the
    // next batch starts from 0.
    const { done, count } = this.progress()!;
    this.progress.set(done + 1 < count ? { done: done + 1, count } : undefined);
  }
}
