import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { runEach } from '#widgets/lists/run-each';
import { BulkFailuresComponent } from './bulk-failures.component';

export type BulkAction = 'activate' | 'inactivate' | 'delete';

export interface BulkJob<T> {
  action: BulkAction;
  items: readonly T[];
  nameOf: (item: T) => string;
  /** Fails with the translation key of the reason. */
  step: (item: T) => Observable<unknown>;
  /** Starts without a question. */
  atOnce?: boolean;
  /** Called when all requests have ended, before the user is told about failures. */
  settled: (done: T[], failed: T[]) => void;
}

/**
 * Runs an action on many records: asks for confirmation first, starts all requests at once, and lists the failures at the
 * end.
 */
@Injectable({ providedIn: 'root' })
export class BulkWork {
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  /** Resolves with false when the user cancels. */
  async run<T>({ action, items, nameOf, step, atOnce, settled }: BulkJob<T>): Promise<boolean> {
    const question = { title: action, message: 'are_sure', yes: action, no: 'cancel', danger: action === 'delete' };
    if (!atOnce && !(await this.#dialogs.confirm(question))) return false;
    const outcomes = await this.#dialogs.during(runEach(items, step, false, items.length));
    const refused = outcomes.filter(({ error }) => error !== undefined);
    const done = outcomes.filter(({ error }) => error === undefined).map(({ item }) => item);
    settled(
      done,
      refused.map(({ item }) => item),
    );
    if (done.length) this.#notices.show(`bulk_done_${action}`, { params: { count: done.length } });
    const failed = refused.map(({ item, error = '' }) => ({ name: nameOf(item), error }));
    if (failed.length) this.#notices.error(failed.at(-1)!.error);
    if (failed.length && items.length > 1)
      await this.#navigation.openModal(BulkFailuresComponent, { title: `bulk_failed_${action}`, failed });
    return true;
  }
}
