/*
 * Sends a file to the files service with the user's ID token and resolves with its absolute
 * address.
 */
import { inject, Injectable } from '@angular/core';
import { askBeforeUnload } from '../device/ask-before-unload';
import { Identity } from '../identity/identity';
import { settings } from '../settings';
import { FileStore } from './file-store';

@Injectable()
export class ServiceFileStore extends FileStore {
  readonly #identity = inject(Identity);

  override upload(path: string, file: Blob): Promise<string> {
    return askBeforeUnload(this.#upload(path, file));
  }

  async #upload(path: string, file: Blob): Promise<string> {
    const reply = await fetch(`${settings.filesUrl}/${path}`, {
      method: 'POST',
      headers: {
        authorization: await this.#identity.idToken(),
        'content-type': file.type || 'application/octet-stream',
      },
      body: file,
    });
    // An error reply may lack a JSON body; then its status, such as "413", becomes the message.
    if (!reply.ok)
      throw new Error(((await reply.json().catch(() => ({}))) as { message?: string }).message ?? String(reply.status));
    const { url } = (await reply.json()) as { url: string };
    // A path such as "/files/1.jpg" gets the service's host; an absolute address stays unchanged.
    return new URL(url, settings.filesUrl).href;
  }
}
