import { inject, Injectable } from '@angular/core';
import { editedOver } from '#core/utils/edited-over';
import { NoticeService } from './notice.service';

/** Merges a user's edits into the latest record, and says which lines of its lists somebody else has changed too. */
@Injectable({ providedIn: 'root' })
export class Merging {
  readonly #notices = inject(NoticeService);

  /** See `editedOver`. */
  over<T extends object>(edited: T, before: object, now: object): T {
    const clashes: string[] = [];
    const merged = editedOver(edited, before, now, clashes);
    this.tell(clashes);
    return merged;
  }

  /** `clashes` are the names that `editedOver` and `mergedLines` have collected. */
  tell(clashes: readonly string[]): void {
    if (!clashes.length) return;
    const lines = [...new Set(clashes)].join(', ');
    this.#notices.show('lines_changed_meanwhile', { params: { lines }, duration: 10_000 });
  }
}
