import { computed, signal } from '@angular/core';
import { type FieldTree, submit, type ValidationError } from '@angular/forms/signals';
import { scrollToInvalidField } from '#core/utils/app-utils';

const REFUSED = 'refused';
const GENERAL = ['field_required', 'field_invalid'];

/** Errors from the server don't keep the form from being sent again. */
export const isRefusal = (error: ValidationError): boolean => error.kind === REFUSED;

export function countFields(errors: readonly ValidationError.WithFieldTree[]): number {
  return new Set(errors.map((error) => error.fieldTree)).size;
}

/** The translation key that says how many fields are invalid; empty for none. */
export function faultsText(count: number): string {
  return count ? (count === 1 ? 'form_fault' : 'form_faults') : '';
}

/** The first text that says what is wrong. "Required" doesn't, unless the error has no field to appear at. */
export function ownMessage(errors: readonly ValidationError.WithFieldTree[]): string {
  const told = errors.find(
    ({ message, fieldTree }) => message && (!GENERAL.includes(message) || !fieldTree().formFieldBindings().length),
  );
  return told?.message ?? '';
}

/**
 * Whether a text within the element would be lost by saving, because the record doesn't contain it: a name that nobody
 * was chosen for, or a date without its year. Such fields have `data-unresolved`.
 */
export function hasUnresolvedText(id: string): boolean {
  const boxes = document.querySelectorAll<HTMLInputElement>(`#${id} input[data-unresolved]:enabled`);
  return [...boxes].some(({ value }) => value.trim());
}

/** Scrolls to the first invalid field within the element and focuses it. */
export function showFirstMistake(id: string): void {
  setTimeout(() => {
    scrollToInvalidField(id);
    requestAnimationFrame(() => {
      const first = document.querySelector<HTMLElement>(
        `#${id} .mdc-text-field--invalid :is(input, textarea, button.date, [contenteditable])`,
      );
      first?.focus({ preventScroll: true });
    });
  });
}

/**
 * Tells why a form can't be saved: the number of invalid fields, or the server's error. Empty before the first attempt;
 * each failed attempt leads the user to the first invalid field.
 */
export class SaveAttempts<T> {
  readonly #form: FieldTree<T>;
  readonly #formId: string;
  /** Unfolds parts of the form that may hide invalid fields. */
  readonly #unfold: () => void;
  readonly #attempted = signal(false);

  readonly faults = computed(() => (this.#attempted() ? countFields(this.#form().errorSummary()) : 0));
  /** The translation key of the first error with a text of its own. */
  readonly failure = computed(() =>
    this.#attempted() ? this.#form().errors()[0]?.message || ownMessage(this.#form().errorSummary()) : '',
  );

  constructor(form: FieldTree<T>, formId: string, unfold: () => void = () => undefined) {
    this.#form = form;
    this.#formId = formId;
    this.#unfold = unfold;
  }

  /** Whether the form may be sent. If not, shows the first invalid field. */
  check(): boolean {
    this.#attempted.set(true);
    this.#form().markAsTouched();
    const errors = this.#form().errorSummary();
    const passes = errors.every(isRefusal) && !hasUnresolvedText(this.#formId);
    if (!passes) this.#show();
    return passes;
  }

  /** Shows the server's error at `field`, if given, until the user changes that field. */
  refuse(message: string, field?: FieldTree<unknown>): void {
    // Wizards also save between steps, without calling `check`.
    this.#attempted.set(true);
    const error: ValidationError.WithOptionalFieldTree = { kind: REFUSED, message, ...(field && { fieldTree: field }) };
    void submit(this.#form, { action: () => Promise.resolve(error), ignoreValidators: 'all' }).then(() => this.#show());
  }

  #show(): void {
    this.#unfold();
    showFirstMistake(this.#formId);
  }
}
