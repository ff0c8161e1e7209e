import { signal } from '@angular/core';
import { catchError, defer, delay, from, type Observable, of, Subject, switchMap, tap } from 'rxjs';
import { foldAccents } from '#core/texts/fold-accents';

/** A suggestion. Screens may add fields. */
export interface AutocompleteOption {
  /** What the form stores. */
  value: string;
  /** The shown text: a translation key or a plain text. */
  display_value: string;
  /** The address of a picture shown beside the text. */
  image?: string;
}

export type OptionSearch<T> = (text: string) => Observable<readonly T[]> | Promise<readonly T[]>;

/** Debounce in milliseconds: one request per word. */
const PAUSE = 200;

/** Searches while the user types. A new search cancels the one before. */
export class OptionFinder<T> {
  readonly #asked = new Subject<{ search: OptionSearch<T>; text: string } | undefined>();
  readonly found = signal<readonly T[]>([]);
  readonly isLoading = signal(false);
  readonly failed = signal(false);

  /** The searches run while this is subscribed. */
  readonly answers = this.#asked.pipe(
    tap((asked) => {
      this.isLoading.set(!!asked);
      this.failed.set(false);
    }),
    switchMap((asked) => {
      if (!asked) return of<readonly T[]>([]);
      const answer = defer(() => from(asked.search(asked.text)));
      return of(0).pipe(
        delay(PAUSE),
        switchMap(() => answer),
        catchError(() => {
          this.failed.set(true);
          return of<readonly T[]>([]);
        }),
      );
    }),
    tap((options) => {
      this.found.set(options);
      this.isLoading.set(false);
    }),
  );

  ask(search: OptionSearch<T>, text: string): void {
    this.#asked.next({ search, text });
  }

  stop(): void {
    this.#asked.next(undefined);
  }
}

/** An option with its text in lower case and without accents. */
export interface FoldedOption<T> {
  option: T;
  folded: string;
}

/**
 * Options that contain every typed word, ignoring case and accents. Those that start with the typed text come first.
 */
export function matchOptions<T>(options: readonly FoldedOption<T>[], typed: string): readonly T[] {
  const wanted = foldAccents(typed.trim());
  const words = wanted.split(/\s+/);
  const fitting = options.filter(({ folded }) => words.every((word) => folded.includes(word)));
  const first = fitting.filter(({ folded }) => folded.startsWith(wanted));
  return [...first, ...fitting.filter(({ folded }) => !folded.startsWith(wanted))].map(({ option }) => option);
}
