import { computed, DestroyRef, inject, signal } from '@angular/core';
import { tap } from 'rxjs';
import { PagedList } from '#widgets/lists/paged-list';
import type { ContactSummary } from '../../contact';
import { ContactChanges } from '../contact-changes.service';
import { contactKey } from '../contact-key';
import { type ContactQuestion, ContactSearch } from './contact-search.service';

/** The results of a search, and the one that is highlighted. */
export class SearchResults {
  readonly #search = inject(ContactSearch);
  readonly #reached = signal<string | undefined>(undefined);
  #question?: ContactQuestion;
  /** The question of the shown rows, to which their cursor belongs. */
  #answered?: ContactQuestion;

  readonly list = new PagedList<ContactSummary>({
    key: contactKey,
    load: (cursor) => {
      const question = (cursor ? this.#answered : this.#question)!;
      return this.#search.find(question, cursor).pipe(tap(() => (this.#answered = question)));
    },
  });
  /** The highlighted result: the first, until the user moves with the arrow keys. */
  readonly active = computed(
    () => this.list.rows().find((row) => contactKey(row) === this.#reached()) ?? this.list.rows()[0],
  );
  readonly activeKey = computed(() => this.active() && contactKey(this.active()!));

  constructor() {
    const changes = inject(ContactChanges).changes.subscribe(({ key, row }) =>
      row ? this.list.replace(key, row) : this.list.remove(key),
    );
    inject(DestroyRef).onDestroy(() => {
      changes.unsubscribe();
      this.list.stop();
    });
  }

  /** Keeps the old results until the new ones arrive, to avoid flickering. */
  ask(question: ContactQuestion): void {
    this.#question = question;
    this.#reached.set(undefined);
    if (!question.text) return this.list.clear();
    this.list.reach = 0;
    this.list.restart();
  }

  /** Whether the rows belong to this text, and not to an older one whose successor is loading or has failed. */
  isAnswered(text: string): boolean {
    return this.#answered === this.#question && this.#question?.text === text;
  }

  /** Highlights the next or the previous result; after the last comes the first. */
  move(step: 1 | -1): string | undefined {
    const rows = this.list.rows();
    const next = rows.at((rows.indexOf(this.active()!) + step) % rows.length);
    this.#reached.set(next && contactKey(next));
    return this.activeKey();
  }
}
