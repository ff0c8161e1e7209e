import { inject, PendingTasks, Pipe, type PipeTransform, signal, untracked } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';

/** Tags that come through Angular's cleaning as they are: without styles, and with links that open beside the app. */
const PLAIN_TAGS = [
  /\/?(?:p|div|span|br|b|strong|i|em|u|s|ul|ol|li|h[1-6]|blockquote)(?: class="user-name-badge")? ?\/?>/,
  /a href="(?:mailto:[^"]*"|https?:[^"]*"(?: title="[^"]*")? target="_blank" rel="noopener")>|\/a>/,
  /img src="assets\/[^"]*" alt="[^"]*">/,
];
const OTHER_TAG = new RegExp(`<(?!${PLAIN_TAGS.map(({ source }) => source).join('|')})`, 'i');

/** Styles and large pictures could paint over what stands beside the text. What is too wide scrolls. */
const ownBox = (markup: string): string => `<div style="overflow: auto hidden; contain: paint">${markup}</div>`;

const cleaner = signal<((html: string) => string) | undefined>(undefined);
let fetching: Promise<void> | undefined;

function fetchCleaner(): Promise<void> {
  return (fetching ??= import('#core/markup/clean-markup').then(
    ({ cleanMarkup }) => cleaner.set(cleanMarkup),
    // The next markup asks again.
    () => (fetching = undefined),
  ));
}

/**
 * Markup from people or servers, cleaned, with its formatting: `<div [innerHTML]="note | safeHtml"></div>`.
 *
 * Most of it has only plain tags, and goes on as a text for Angular to clean. Our own cleaner, which keeps
 * styles and makes links open beside the app, is fetched for the first markup that has more.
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
