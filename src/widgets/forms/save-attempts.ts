import { computed, signal } from '@angular/core';
import { type FieldTree, submit, type ValidationError } from '@angular/forms/signals';
import { scrollToInvalidField } from '#core/utils/app-utils';

const REFUSED = 'refused';

/** What the server refused may be sent again. */
export const isRefusal = (error: ValidationError): boolean => error.kind === REFUSED;

export function countFields(errors: readonly ValidationError.WithFieldTree[]): number {
  return new Set(errors.map((error) => error.fieldTree)).size;
}

/** Brings the first wrong field within an element into view, and the caret into it. */
export function showFirstMistake(id: string): void {
  setTimeout(() => {
    scrollToInvalidField(id);
    requestAnimationFrame(() => {
      const first = document.querySelector<HTMLElement>(
        `#${id} .mdc-text-field--invalid :is(input, textarea, [contenteditable])`,
      );
      first?.focus({ preventScroll: true });
    });
  });
}

/**
 * What keeps a form from being saved: how many fields are wrong, and why the server refused. Before
 * the first attempt it says nothing; after one it leads to the first mistake.
 */
export class SaveAttempts<T> {
  readonly #form: FieldTree<T>;
  readonly #formId: string;
  /** Brings mistakes into the page that stand in a folded part. */
  readonly #unfold: () => void;
  readonly #attempted = signal(false);

  /** How many fields are wrong. */
  readonly faults = computed(() => (this.#attempted() ? countFields(this.#form().errorSummary()) : 0));
  /** Why the record wasn't saved, where that is no single field's fault: a translation key. */
  readonly failure = computed(() => (this.#attempted() ? (this.#form().errors()[0]?.message ?? '') : ''));

  constructor(form: FieldTree<T>, formId: string, unfold: () => void = () => undefined) {
    this.#form = form;
    this.#formId = formId;
    this.#unfold = unfold;
  }

  /** Whether the record may be sent; if not, the person stands at the first mistake. */
  check(): boolean {
    this.#attempted.set(true);
    this.#form().markAsTouched();
    const errors = this.#form().errorSummary();
    const passes = errors.every(isRefusal);
    if (!passes) this.#show();
    return passes;
  }

  /** The server didn't take the record. The word stands at its field, if it has one, until somebody changes that. */
  refuse(message: string, field?: FieldTree<unknown>): void {
    // A wizard also saves on the way, without a check of all its steps.
    this.#attempted.set(true);
    const error: ValidationError.WithOptionalFieldTree = { kind: REFUSED, message, ...(field && { fieldTree: field }) };
    void submit(this.#form, { action: () => Promise.resolve(error), ignoreValidators: 'all' }).then(() => this.#show());
  }

  #show(): void {
    this.#unfold();
    showFirstMistake(this.#formId);
  }
}
