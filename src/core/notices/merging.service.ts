import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { type Edits, hasLists, mergedEdits } from '#core/fields/merged-edits';
import { RequestError } from '#core/requests/request-error';
import { editedOver } from '#core/utils/edited-over';
import { NoticeService } from './notice.service';

/**
 * Saves a user's edits into the latest version of a record, which others may have changed since the form was opened.
 * Says which lines of its lists somebody else has changed too.
 */
@Injectable({ providedIn: 'root' })
export class Merging {
  readonly #notices = inject(NoticeService);
  /** The last save without a reply. */
  #lost?: { draft: string; now: unknown };

  /** `before` is the record with which the form was opened. See `editedOver`. */
  save<T extends object, Result>(
    edited: T,
    before: object,
    read: () => Observable<object>,
    write: (merged: T) => Observable<Result>,
  ): Promise<Result> {
    return this.saveOver(edited, read, (now, clashes) =>
      firstValueFrom(write(editedOver(edited, before, now, clashes))),
    );
  }

  /**
   * For forms that send only what was edited: the record needs to be read only if that includes lists. `read` must
   * return it in the same form as `before`.
   */
  async saveEdits<T extends Edits, Result>(
    edits: T,
    before: Edits,
    read: () => Observable<Edits>,
    write: (merged: T) => Observable<Result>,
  ): Promise<Result> {
    if (!hasLists(edits)) return firstValueFrom(write(edits));
    return this.saveOver(edits, read, (now, clashes) =>
      firstValueFrom(write(mergedEdits(edits, before, now, clashes))),
    );
  }

  /** For forms that read the latest record themselves. */
  over<T extends object>(edited: T, before: object, now: object): T {
    const clashes: string[] = [];
    const merged = editedOver(edited, before, now, clashes);
    this.tell(clashes);
    return merged;
  }

  /** For forms that merge in their own way. `write` adds the names of lines that others have changed to `clashes`. */
  async saveOver<Now, Result>(
    edited: object,
    read: () => Observable<Now>,
    write: (now: Now, clashes: string[]) => Promise<Result>,
  ): Promise<Result> {
    const draft = JSON.stringify(edited);
    // If only the reply was lost, the latest record has these edits already. The server recognizes a retry by its
    // content, so merge into the same record again.
    const now = this.#lost?.draft === draft ? (this.#lost.now as Now) : await firstValueFrom(read());
    this.#lost = undefined;
    const clashes: string[] = [];
    try {
      const result = await write(now, clashes);
      this.tell(clashes);
      return result;
    } catch (error) {
      const { status } = RequestError.from(error);
      if (status === 0 || status >= 500) this.#lost = { draft, now };
      throw error;
    }
  }

  /** `record` names the record if the user may not be looking at it. */
  tell(clashes: readonly string[], record = ''): void {
    if (!clashes.length) return;
    const lines = `${record && `${record}: `}${[...new Set(clashes)].join(', ')}`;
    this.#notices.show('lines_changed_meanwhile', { params: { lines }, duration: 10_000 });
  }
}
