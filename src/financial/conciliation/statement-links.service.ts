import { computed, DestroyRef, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { catchError, finalize, firstValueFrom, type Observable, of, type Subscription, tap } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { keepAgency } from '#core/requests/keep-agency';
import type { ConciliationTransaction, ConciliationTransactionItem } from '../conciliation';
import { ConciliationService } from '../conciliation.service';
import { FinancialRights } from '../financial-rights.service';
import { StatementMonth } from './statement-month.service';
import { isOpen, leftBy, matchKey, mayLinkByItself } from './statement-rules';

type Line = ConciliationTransaction;
type Candidates = readonly ConciliationTransactionItem[];

/** The latest save of a line. `done` resolves with the line as it is stored then. */
interface Save {
  after: Line;
  done: Promise<Line>;
}

/** Limits parallel requests, so that the user's own links don't have to wait. */
const AT_ONCE = 3;

/** Reads the candidates for each line, links lines with a single candidate, and saves the user's links. */
@Injectable()
export class StatementLinks {
  readonly #month = inject(StatementMonth);
  readonly #service = inject(ConciliationService);
  readonly #notices = inject(NoticeService);
  readonly #rights = inject(FinancialRights);
  readonly #values = new ValueFormatPipe();
  readonly #lines = this.#month.lines;

  readonly #matches = signal<ReadonlyMap<string, Candidates>>(new Map());
  readonly #asking = new Map<string, Subscription>();
  readonly #saving = signal<ReadonlyMap<string, Save>>(new Map());
  /** Transactions that are linked already. Each belongs to one line only. */
  readonly #taken = computed(
    () => new Set(this.#lines.rows().flatMap((line) => line.transactions.map((item) => item.transaction_id))),
  );
  /** Lines that were linked or unlinked here. They are never linked automatically again. */
  readonly #decided = new Set<string>();
  /** Saved lines whose month is read again because of changes by others, with the links that they should have. */
  readonly #unsure = new Map<string, Line>();
  /** Whether the month must be read again after the line's last save. */
  #isOutdated = false;
  #leaving = false;

  constructor() {
    effect(() => {
      // After a reload the lines may have other candidates.
      if (this.#lines.loading()) untracked(() => this.#forget(() => true));
    });
    effect(() => {
      const [lines, matches, saving] = [this.#lines.rows(), this.#matches(), this.#saving()];
      if (this.#lines.loading() || this.#leaving) return;
      untracked(() => {
        this.#tellSaved(lines);
        this.#askNext(lines.filter((line) => isOpen(line) && !matches.has(matchKey(line))));
        if (!saving.size && this.#rights.mayWrite()) this.#linkNext(lines);
      });
    });
    inject(DestroyRef).onDestroy(() => this.#forget(() => true));
  }

  /** Undefined while loading. */
  candidatesOf(line: Line): Candidates | undefined {
    return this.#matches()
      .get(matchKey(line))
      ?.filter(({ transaction_id }) => !this.#taken().has(transaction_id));
  }

  isSaving({ id }: Line): boolean {
    return this.#saving().has(id);
  }

  /** Stops linking and waits for running saves. */
  async finish(): Promise<void> {
    this.#leaving = true;
    await Promise.all([...this.#saving().values()].map(({ done }) => done));
  }

  addConciliation(line: Line, transactions: Candidates): void {
    this.#save(line, { ...line, transactions: [...transactions] });
  }

  removeConciliation(line: Line): void {
    this.#save(line, { ...line, transactions: [] });
  }

  deleteConciliationTransaction(line: Line): void {
    this.#change(line, { ...line, status: 'deleted' }, (accountId) =>
      this.#service.deleteConciliationTransaction(accountId, line),
    );
  }

  reactiveConciliationTransaction(line: Line): void {
    this.#save(line, { ...line, status: '' });
  }

  #askNext(waiting: readonly Line[]): void {
    for (const line of waiting) {
      const key = matchKey(line);
      if (this.#asking.size >= AT_ONCE) return;
      if (this.#asking.has(key)) continue;
      const asking = this.#service
        .getConciliationMatch(line.paid_at, line.value, this.#month.shown()!.account.db_id)
        .pipe(catchError(() => of([])))
        .subscribe((candidates) => {
          this.#asking.delete(key);
          this.#matches.update((matches) => new Map(matches).set(key, candidates));
        });
      if (!asking.closed) this.#asking.set(key, asking);
    }
  }

  /** Links one line at a time, because each link removes candidates of the others. */
  #linkNext(lines: readonly Line[]): void {
    for (const line of lines) {
      if (!mayLinkByItself(line) || this.#decided.has(line.id)) continue;
      const [candidate, ...others] = this.candidatesOf(line) ?? [];
      if (candidate && !others.length) return this.addConciliation(line, [candidate]);
    }
  }

  #save(before: Line, after: Line): void {
    const month = this.#month;
    this.#change(before, after, (accountId) => {
      month.conciliationsTransactionUpdating++;
      const state = {
        refresh_key: month.refreshKey,
        conciliation_transactions_updating: month.conciliationsTransactionUpdating,
      };
      return this.#service.updateConciliationTransaction(accountId, { ...after, ...state }).pipe(
        tap(({ refresh_key, reload }) => {
          month.refreshKey = refresh_key;
          this.#isOutdated ||= reload;
          if (this.#isFollowed(after)) return;
          if (!this.#isOutdated) {
            this.#tellRest(after, after);
            return month.getNewDayValues();
          }
          this.#isOutdated = false;
          this.#unsure.set(after.id, after);
          month.reload();
        }),
        finalize(() => month.conciliationsTransactionUpdating--),
      );
    });
  }

  /** Shows the change immediately, and saves it after the line's earlier ones. Undoes it if saving fails. */
  #change(before: Line, after: Line, send: (accountId: string) => Observable<unknown>): void {
    const { id } = before;
    const account = this.#month.shown()!.account.db_id!;
    const here = keepAgency();
    this.#decided.add(id);
    this.#unsure.delete(id);
    this.#lines.replace(id, after);
    const save = async (stored: Line): Promise<Line> => {
      const isSaved = await here(() => firstValueFrom(send(account))).then(
        () => true,
        () => false,
      );
      if (!isSaved) this.#notices.error('conciliation_save_error');
      const now = isSaved ? after : stored;
      if (this.#isFollowed(after)) return now;
      // The month may have been read again before the server had saved the line.
      if (!this.#unsure.has(id)) this.#lines.replace(id, now);
      this.#forget((key) => key === matchKey(before));
      this.#saving.update((saving) => new Map([...saving].filter(([other]) => other !== id)));
      // This save failed, or was a deletion: only links read the month again themselves.
      if (this.#isOutdated) this.#month.reload();
      this.#isOutdated = false;
      return now;
    };
    const done = (this.#saving().get(id)?.done ?? Promise.resolve(before)).then(save);
    this.#saving.update((saving) => new Map(saving).set(id, { after, done }));
  }

  /** Whether the user has changed the line again since. */
  #isFollowed(after: Line): boolean {
    return this.#saving().get(after.id)?.after !== after;
  }

  /** Tells what saved links have left, or that the server has kept a colleague's links instead. */
  #tellSaved(lines: readonly Line[]): void {
    for (const line of lines) {
      const wanted = this.#unsure.get(line.id);
      if (wanted && sameLinks(line, wanted)) this.#tellRest(line, wanted);
      else if (wanted) this.#notices.error('conciliation_changed_meanwhile', { duration: 5000 });
    }
    this.#unsure.clear();
  }

  #tellRest(line: Line, { transactions }: Line): void {
    const left = leftBy(line, transactions);
    if (!left) return;
    const params = { amount: this.#values.transform(left.amount, 'currency') };
    this.#notices.show(left.text, { params, duration: 6000 });
  }

  #forget(which: (key: string) => boolean): void {
    for (const [key, asking] of this.#asking) {
      if (!which(key)) continue;
      asking.unsubscribe();
      this.#asking.delete(key);
    }
    this.#matches.update((matches) => new Map([...matches].filter(([key]) => !which(key))));
  }
}

function sameLinks(one: Line, other: Line): boolean {
  const ids = ({ transactions }: Line): string =>
    transactions
      .map((item) => item.transaction_id)
      .sort()
      .join();
  return ids(one) === ids(other);
}
