import { type Signal, signal } from '@angular/core';
import { Subject } from 'rxjs';

export type ScreenParams = Record<string, unknown>;
export type ScreenKind = 'page' | 'modal' | 'popover';

/**
 * The connection between a screen and its opener. Every screen can inject it, so one component can be a page and a
 * modal.
 */
export class Screen<Result = unknown> {
  /** Never set. It tells the compiler the type of the result. */
  declare readonly result?: Result;
  readonly kind: ScreenKind;
  readonly name: string;
  /** Emits when the page is on top again after others above it have closed. */
  readonly shownAgain = new Subject<void>();
  readonly #params = signal<ScreenParams>({});
  readonly params: Signal<ScreenParams> = this.#params.asReadonly();
  /** Called before the screen closes. Return false to keep it open, for example to save unsaved text. */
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

  /** Closes the screen with a result. Without one, `mayClose` is asked first. */
  close(result?: Result): void {
    this.#close(result);
  }

  /** Changes the page's parameters and its address without adding a history entry. */
  setParams(changes: ScreenParams): void {
    this.#params.update((params) => ({ ...params, ...changes }));
    this.#changed?.();
  }
}
