/*
 * Posts files to the file store with XMLHttpRequest and publishes their progress while the
 * requests run. An upload registers its task under the path, waits for a token, sends the file and
 * settles with the reply; whoever shows or cancels the upload looks up that same task. Entries
 * outlive the upload, so the caller has to call done with the path afterwards.
 */
import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { toQueryText } from '#core/requests/query-text';
import { Identity } from '#platform/identity/identity';
import { settings } from '#platform/settings';

/** A running upload. */
export interface UploadTask {
  /** From 0 to 100. Fails if the upload does. */
  readonly percentage: Observable<number>;
  cancel(): void;
}

export class UploadCanceled extends Error {}

/** Running uploads to the file store, by path. */
@Injectable({ providedIn: 'root' })
export class AttachmentUploads {
  readonly #identity = inject(Identity);
  readonly #running = new Map<string, UploadTask>();

  task(path: string): UploadTask | undefined {
    return this.#running.get(path);
  }

  /** Resolves with the file's address. The upload's task exists until `done` is called. */
  async upload(path: string, file: File): Promise<string> {
    const percentage = new BehaviorSubject(0);
    const request = new XMLHttpRequest();
    const metadata = toQueryText({ file_name: file.name, file_type: file.type });
    let canceled = false;
    const cancel = (): void => {
      canceled = true;
      request.abort();
    };
    this.#running.set(path, { percentage: percentage.asObservable(), cancel });
    try {
      const token = await this.#identity.idToken();
      // Aborting a request that isn't sent yet fires no event, so a cancel during the wait for the
      // token is noticed only here.
      if (canceled) throw new UploadCanceled();
      return await new Promise<string>((resolve, reject) => {
        // With a total of 0, this gives 0 / 1 * 100 = 0 instead of NaN.
        request.upload.onprogress = ({ loaded, total }) => percentage.next((loaded / (total || 1)) * 100);
        // A refusal such as 404 also ends in onload, so the status has to decide.
        request.onload = () =>
          request.status === 200 ? resolve(addressIn(request.responseText)) : reject(new Error(String(request.status)));
        request.onerror = () => reject(new Error('0'));
        request.onabort = () => reject(new UploadCanceled());
        request.open('POST', `${settings.filesUrl}/${path}?${metadata}`);
        request.setRequestHeader('authorization', token);
        request.setRequestHeader('content-type', file.type || 'application/octet-stream');
        request.send(file);
      });
    } catch (error) {
      percentage.error(error);
      throw error;
    } finally {
      // Has no effect after an error, so a failed upload doesn't look complete.
      percentage.complete();
    }
  }

  /** Removes the upload's task. */
  done(path: string): void {
    this.#running.get(path)?.cancel();
    this.#running.delete(path);
  }
}

const addressIn = (reply: string): string =>
  new URL((JSON.parse(reply) as { url: string }).url, settings.filesUrl).href;
