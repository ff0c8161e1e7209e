import { inject, Injectable, Injector } from '@angular/core';
import { catchError, firstValueFrom, type Observable, of } from 'rxjs';
import { type Edits, hasLists, mergedEdits } from '#core/fields/merged-edits';
import { TranslateUtils } from '#core/language/translate-utils';
import { RequestError } from '#core/requests/request-error';
import { editedOver } from '#core/utils/edited-over';
import type { Clash } from '#core/utils/merged-lines';
import { NoticeService } from './notice.service';

/** Set by the server, or with a text of the same name that is no label. */
const WITHOUT_LABEL = new Set([
  'created_at',
  'updated_at',
  'next_invoice_generate_in',
  'next_invoice_generate_days_before',
]);

/** In milliseconds. Later, others may have saved the record again, and a retry must keep their lines. */
const RETRY = 60_000;

/**
 * Saves a user's edits into the latest version of a record, which others may have changed since the form was opened.
 * Says which values and lines somebody else has changed too.
 */
@Injectable({ providedIn: 'root' })
export class Merging {
  readonly #notices = inject(NoticeService);
  readonly #injector = inject(Injector);
  /** The last save without a reply, and the record into which it was merged. */
  #lost?: { draft: string; now: unknown; at: number };

  /** `before` is the record with which the form was opened. See `editedOver`. */
  save<T extends object, Result>(
    edited: T,
    before: object,
    read: () => Observable<object>,
    write: (merged: T) => Observable<Result>,
  ): Promise<Result> {
    return this.saveOver({ edited, before }, read, (now, clashes) =>
      firstValueFrom(write(editedOver(edited, before, now, clashes))),
    );
  }

  /**
   * For forms that send only what was edited. `read` must return the record in the same form as `before`. Pass `merge`
   * if values depend on each other.
   */
  saveEdits<T extends Edits, Before extends Edits, Result>(
    edits: T,
    before: Before,
    read: () => Observable<Before>,
    write: (merged: T) => Observable<Result>,
    merge: (edits: T, before: Before, now: Before, clashes: Clash[]) => T = mergedEdits,
  ): Promise<Result> {
    // Without lists there is nothing to merge: the latest record only shows what others have changed.
    const latest = hasLists(edits) ? read : () => read().pipe(catchError(() => of(before)));
    return this.saveOver({ edits, before }, latest, (now, clashes) =>
      firstValueFrom(write(merge(edits, before, now, clashes))),
    );
  }

  /** For forms that read the latest record themselves. */
  over<T extends object>(edited: T, before: object, now: object): T {
    const clashes: Clash[] = [];
    const merged = editedOver(edited, before, now, clashes);
    this.tell(clashes);
    return merged;
  }

  /**
   * For forms that merge in their own way. `write` adds to `clashes` what others have changed too. `edited` must contain
   * the record's key: by its content a retry is recognized.
   */
  async saveOver<Now, Result>(
    edited: object,
    read: () => Observable<Now>,
    write: (now: Now, clashes: Clash[]) => Promise<Result>,
  ): Promise<Result> {
    const draft = JSON.stringify(edited);
    // If only the reply was lost, the latest record has these edits already. The server recognizes a retry by its
    // content, so merge into the same record again.
    const lost = this.#lost?.draft === draft && Date.now() - this.#lost.at < RETRY ? this.#lost : undefined;
    const now = lost ? (lost.now as Now) : await firstValueFrom(read());
    this.#lost = undefined;
    const clashes: Clash[] = [];
    try {
      const result = await write(now, clashes);
      this.tell(clashes);
      return result;
    } catch (error) {
      const { status } = RequestError.from(error);
      if (status === 0 || status >= 500) this.#lost = { draft, now, at: Date.now() };
      throw error;
    }
  }

  /** `record` names the record if the user may not be looking at it. */
  tell(clashes: readonly Clash[], record = ''): void {
    const names = new Set(clashes.map((clash) => this.#nameOf(clash)).filter(Boolean));
    if (!names.size) return;
    const lines = `${record && `${record}: `}${[...names].join(', ')}`;
    this.#notices.show('lines_changed_meanwhile', { params: { lines }, duration: 10_000 });
  }

  /** The texts of most labels are called like the property. Empty for the others, which mostly follow from these. */
  #nameOf(clash: Clash): string {
    if (typeof clash === 'string') return clash;
    const texts = this.#injector.get(TranslateUtils);
    if ('field' in clash) return texts.translateKnown(clash.field);
    const label = WITHOUT_LABEL.has(clash.member) ? clash.member : texts.translateKnown(clash.member);
    return label === clash.member ? '' : label;
  }
}
