import type { Editor } from '@tiptap/core';
import { firstValueFrom } from 'rxjs';
import { blobToDataUrl, blobToFile, dataUrlToBlob } from '#core/files/image-file-utils';
import { drawPicture } from '#platform/device/draw-picture';
import type { PictureUpload } from '../editor-options';

export const PICTURE_TYPES = ['image/png', 'image/jpeg', 'image/gif', 'image/webp'];
const EMBEDDED = /^data:image\/(png|jpeg|gif|webp);base64,/;
/** In bytes. Larger pictures, such as a camera's photos, are scaled down. */
const SMALL_ENOUGH = 400_000;
const LONGEST = 1600;
/** After a failed upload, changes of the text try it again only from then on. In milliseconds. */
const RETRY = 30_000;

export async function embed(picture: File): Promise<string> {
  if (picture.size <= SMALL_ENOUGH || picture.type === 'image/gif') return blobToDataUrl(picture);
  const type = picture.type === 'image/jpeg' ? picture.type : 'image/png';
  return blobToDataUrl(await drawPicture(picture, { maxWidth: LONGEST, maxHeight: LONGEST, type }));
}

let lastName = 0;

/** Named by the time in milliseconds. Names must differ, because the store replaces files of the same name. */
function pictureFile(source: string): File {
  const picture = dataUrlToBlob(source);
  lastName = Math.max(Date.now(), lastName + 1);
  return blobToFile(picture, `${lastName}.${picture.type.slice('image/'.length).replace('jpeg', 'jpg')}`);
}

export interface PictureRules {
  upload: () => PictureUpload | undefined;
  /** Whether a picture may stay inside the text when the upload fails. */
  mayStay: () => boolean;
  refused: () => void;
}

/** Uploads the pictures inside a text and replaces them by their addresses. */
export class EmbeddedPictures {
  readonly #editor: Editor;
  readonly #rules: PictureRules;
  /**
   * By the embedded picture: its address once it is uploaded; the picture itself while it is uploading or may stay;
   * null if it must be removed.
   */
  readonly #fates = new Map<string, string | null>();
  readonly #underWay = new Set<Promise<unknown>>();

  constructor(editor: Editor, rules: PictureRules) {
    this.#editor = editor;
    this.#rules = rules;
  }

  /** Pictures that came with the text, such as in a quoted e-mail, must not be published. Keep them as they are. */
  leaveGiven(): void {
    for (const { source } of this.#embedded()) if (!this.#fates.has(source)) this.#fates.set(source, source);
  }

  /** Call it after every change. Uses the known address where "redo" brings a picture back. */
  store(): void {
    const upload = this.#rules.upload();
    if (!upload || this.#editor.isDestroyed) return;
    const change = this.#editor.state.tr.setMeta('addToHistory', false);
    for (const { source, at } of this.#embedded().reverse()) {
      const fate = this.#fates.get(source);
      if (fate === undefined) void this.track(this.#send(source, upload));
      else if (fate === null) change.delete(at, at + 1);
      else if (fate !== source) change.setNodeAttribute(at, 'src', fate);
    }
    if (change.docChanged) this.#editor.view.dispatch(change);
  }

  /** A refused picture that the user inserts again is uploaded again. */
  forgetRefusal(source: string): void {
    if (this.#fates.get(source) === null) this.#fates.delete(source);
  }

  async track(work: Promise<unknown>): Promise<void> {
    this.#underWay.add(work);
    await work.finally(() => this.#underWay.delete(work));
  }

  async settled(): Promise<void> {
    while (this.#underWay.size) await Promise.allSettled(this.#underWay);
  }

  async #send(source: string, upload: PictureUpload): Promise<void> {
    this.#fates.set(source, source);
    try {
      this.#fates.set(source, await firstValueFrom(upload(pictureFile(source))));
    } catch {
      if (this.#rules.mayStay()) {
        setTimeout(() => this.#fates.delete(source), RETRY);
        return;
      }
      this.#fates.set(source, null);
      this.#rules.refused();
      // Let the editor finish the change that inserted the picture.
      await Promise.resolve();
    }
    this.store();
  }

  #embedded(): { source: string; at: number }[] {
    const found: { source: string; at: number }[] = [];
    this.#editor.state.doc.descendants((node, at) => {
      const source = node.type.name === 'image' ? String(node.attrs['src']) : '';
      if (EMBEDDED.test(source)) found.push({ source, at });
    });
    return found;
  }
}
