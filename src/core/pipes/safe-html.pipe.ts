import { inject, PendingTasks, Pipe, type PipeTransform, signal, untracked } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';

/** Tags that Angular's own cleaning leaves unchanged. */
const PLAIN_TAGS = [
  /\/?(?:p|div|span|br|b|strong|i|em|u|s|ul|ol|li|h[1-6]|blockquote)(?: class="user-name-badge")? ?\/?>/,
  /a href="(?:mailto:[^"]*"|https?:[^"]*"(?: title="[^"]*")? target="_blank" rel="noopener")>|\/a>/,
  /img src="assets\/[^"]*" alt="[^"]*">/,
];
const OTHER_TAG = new RegExp(`<(?!${PLAIN_TAGS.map(({ source }) => source).join('|')})`, 'i');

/** Keeps positioned elements and large pictures inside the text. Wide content scrolls. */
const ownBox = (markup: string): string => `<div style="overflow: auto hidden; contain: paint">${markup}</div>`;

const cleaner = signal<((html: string) => string) | undefined>(undefined);
let fetching: Promise<void> | undefined;

function fetchCleaner(): Promise<void> {
  return (fetching ??= import('#core/markup/clean-markup').then(
    ({ cleanMarkup }) => cleaner.set(cleanMarkup),
    // Try again with the next text.
    () => (fetching = undefined),
  ));
}

/**
 * Shows markup from users or servers without anything dangerous: `<div [innerHTML]="note | safeHtml"></div>`.
 *
 * Angular cleans texts that have only plain tags. For others the pipe loads `cleanMarkup`, which keeps styles and makes
 * links open in a new window.
 */
@Pipe({ name: 'safeHtml', pure: false })
export class SafeHtmlPipe implements PipeTransform {
  readonly #sanitizer = inject(DomSanitizer);
  readonly #tasks = inject(PendingTasks);
  #markup = '';
  #shown: SafeHtml = '';
  #waits = false;

  transform(markup: string | null | undefined): SafeHtml {
    markup ??= '';
    if (markup !== this.#markup) {
      this.#markup = markup;
      this.#waits = OTHER_TAG.test(markup);
      this.#shown = this.#waits ? '' : markup;
      if (this.#waits && !untracked(cleaner)) this.#tasks.run(fetchCleaner);
    }
    const clean = this.#waits && cleaner();
    if (clean) {
      this.#waits = false;
      const cleaned = clean(markup);
      this.#shown = this.#sanitizer.bypassSecurityTrustHtml(OTHER_TAG.test(cleaned) ? ownBox(cleaned) : cleaned);
    }
    return this.#shown;
  }
}
