import { type Signal, signal } from '@angular/core';
import { Subject } from 'rxjs';

export type ScreenParams = Record<string, unknown>;
export type ScreenKind = 'page' | 'modal' | 'popover';

/**
 * What a screen knows of the place it was opened in. Every screen can inject it, so the same
 * component serves as a page and as a modal.
 */
export class Screen<Result = unknown> {
  /** Never set: it lets the compiler tell an opener what comes back. */
  declare readonly result?: Result;
  readonly kind: ScreenKind;
  readonly name: string;
  /** The page is shown again after others stood above it. */
  readonly shownAgain = new Subject<void>();
  readonly #params = signal<ScreenParams>({});
  readonly params: Signal<ScreenParams> = this.#params.asReadonly();
  /** Asked before the screen goes; false keeps it open, for typed text that would be lost. */
  mayClose?: () => boolean | Promise<boolean>;
  readonly #close: (result: unknown) => void;
  readonly #changed?: () => void;

  constructor(
    kind: ScreenKind,
    name: string,
    params: ScreenParams,
    close: (result: unknown) => void,
    changed?: () => void,
  ) {
    this.kind = kind;
    this.name = name;
    this.#params.set(params);
    this.#close = close;
    this.#changed = changed;
  }

  /** Closes the screen and hands the result to its opener. Without a result the screen may still refuse; see `mayClose`. */
  close(result?: Result): void {
    this.#close(result);
  }

  /** Changes the page's parameters and with them its address, without an entry in the history. */
  setParams(changes: ScreenParams): void {
    this.#params.update((params) => ({ ...params, ...changes }));
    this.#changed?.();
  }
}
