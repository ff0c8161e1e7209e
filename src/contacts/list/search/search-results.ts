import { computed, DestroyRef, inject, signal } from '@angular/core';
import { PagedList } from '#widgets/lists/paged-list';
import type { ContactSummary } from '../../contact';
import { ContactChanges } from '../contact-changes.service';
import { contactKey } from '../contact-key';
import { type ContactQuestion, ContactSearch } from './contact-search.service';

/** What a search has found, and the result that the keyboard has reached. */
export class SearchResults {
  readonly #search = inject(ContactSearch);
  readonly #reached = signal<string | undefined>(undefined);
  #question?: ContactQuestion;

  readonly list = new PagedList<ContactSummary>({
    key: contactKey,
    load: (cursor) => this.#search.find(this.#question!, cursor),
  });
  /** The first result, until the arrow keys have chosen another. */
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

  /** The old results stay until the new ones are there, so that nothing flickers while somebody types. */
  ask(question: ContactQuestion): void {
    this.#question = question;
    this.#reached.set(undefined);
    if (!question.text) return this.list.clear();
    this.list.reach = 0;
    this.list.restart();
  }

  /** Goes on to the next result or back to the one before; behind the last stands the first. */
  move(step: 1 | -1): string | undefined {
    const rows = this.list.rows();
    const next = rows.at((rows.indexOf(this.active()!) + step) % rows.length);
    this.#reached.set(next && contactKey(next));
    return this.activeKey();
  }
}
