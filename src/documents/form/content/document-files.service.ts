import { inject, Injectable } from '@angular/core';
import { formatFileSize } from '#core/files/image-file-utils';
import { CurrentUserService } from '#core/user/current-user.service';
import { FileStore } from '#platform/files/file-store';
import type { DocumentFile } from '../../document';
import { DocumentDraft } from '../document-draft.service';

/** Uploads each file as soon as the user picks it, and lists it meanwhile. */
@Injectable()
export class DocumentFiles {
  readonly #draft = inject(DocumentDraft);
  readonly #store = inject(FileStore);
  readonly #user = inject(CurrentUserService).user;
  /** Content of failed uploads, kept for another try. */
  readonly #unsent = new WeakMap<DocumentFile, File>();

  add(file: DocumentFile): void {
    this.#draft.change(({ files }) => ({ files: [...files.filter(({ file_type }) => file_type), file] }));
  }

  /** Replaces or removes a file. Does nothing if the user has removed it meanwhile. */
  replace(file: DocumentFile, ...by: DocumentFile[]): void {
    this.#draft.change(({ files }) => ({ files: files.flatMap((other) => (other === file ? by : [other])) }));
  }

  async upload(content: File, failed?: DocumentFile): Promise<void> {
    const { name, type, size } = content;
    const file = { name, file_type: type || 'application/octet-stream', size: formatFileSize(size), url: '' };
    const leaving: DocumentFile = { ...file, status: 'in_transfer' };
    if (failed) this.replace(failed, leaving);
    else this.add(leaving);
    try {
      const path = `users/${this.#user()!.uid}/documents/${crypto.randomUUID()}${/\.\w+$/.exec(name)?.[0] ?? ''}`;
      this.replace(leaving, { ...file, url: await this.#store.upload(path, content) });
    } catch {
      const unsent: DocumentFile = { ...file, status: 'error' };
      this.#unsent.set(unsent, content);
      this.replace(leaving, unsent);
    }
  }

  uploadAgain(file: DocumentFile): Promise<void> {
    return this.upload(this.#unsent.get(file)!, file);
  }
}
