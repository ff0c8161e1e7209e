/*
 * Searches a room through its rendered elements. Typed text reaches `searchText` after a pause,
 * and after rendering the elements with the class `highlight-text` inside `area` are collected and
 * counted. Buttons and the Enter key step through the same collection. The chosen element is
 * remembered between runs, so while it stays in the page, new messages change the count without
 * scrolling.
 */
import { afterRenderEffect, Component, DestroyRef, inject, input, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SearchBoxComponent } from '#widgets/search/search-box.component';

/** Debounce in milliseconds before the matches are marked. */
const PAUSE = 200;

/** Moves through the marked matches, from the newest to the oldest. */
@Component({
  selector: 'room-search',
  imports: [SearchBoxComponent, TranslatePipe],
  template: `
    <search-box
      hint="chat_search_messages"
      [text]="typed()"
      (typed)="type($event)"
      (cleared)="type('')"
      (left)="closed.emit()"
      (pressed)="pressed($event)"
    />
    @if (searchText()) {
      <span role="status">{{ 'chat_match_position' | translate: position() }}</span>
    }
    <button
      type="button"
      class="icon-button"
      [attr.aria-label]="'chat_older_match' | translate"
      (click)="focusSearchText(1)"
    >
      <i class="icon" aria-hidden="true">expand_less</i>
    </button>
    <button
      type="button"
      class="icon-button"
      [attr.aria-label]="'chat_newer_match' | translate"
      (click)="focusSearchText(-1)"
    >
      <i class="icon" aria-hidden="true">expand_more</i>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 4px;
      padding: 8px 12px;
      border-block-end: 1px solid var(--line);
      background: var(--card);
    }
    search-box {
      flex: 1;
      min-inline-size: 0;
    }
    span {
      padding-inline-start: 8px;
      color: var(--ink-second);
      font-size: 13px;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class RoomSearchComponent {
  /** The element with the messages. */
  readonly area = input.required<HTMLElement>();
  /** When it changes, the matches are counted again. */
  readonly messages = input<unknown>();
  readonly searchText = model('');
  readonly closed = output();

  protected readonly typed = signal('');
  protected readonly position = signal({ index: 0, count: 0 });
  /**
   * Compared by identity. If rendering replaces this element, the selection falls back to the
   * newest match.
   */
  #selected?: Element;
  #searched = '';
  #pause?: ReturnType<typeof setTimeout>;

  constructor() {
    afterRenderEffect(() => {
      // Read only to make the effect depend on it; the value itself isn't used.
      this.messages();
      // Must run before the matches are collected: with no selection, the new search starts at its
      // newest match and scrolls there.
      if (this.searchText() !== this.#searched) this.#select(undefined);
      this.#searched = this.searchText();
      this.focusSearchText();
    });
    inject(DestroyRef).onDestroy(() => clearTimeout(this.#pause));
  }

  protected type(text: string): void {
    this.typed.set(text);
    clearTimeout(this.#pause);
    // Each keystroke restarts the pause, so "a" and "ab" typed within 200 ms search only for "ab".
    // The box keeps the untrimmed text.
    this.#pause = setTimeout(() => this.searchText.set(text.trim()), PAUSE);
  }

  protected pressed({ key, shiftKey }: KeyboardEvent): void {
    if (key === 'Escape') this.closed.emit();
    if (key === 'Enter') this.focusSearchText(shiftKey ? -1 : 1);
  }

  /**
   * 1 goes to the next older match, -1 to the next newer one, and marks it. 0 shows the newest match of a new search, and
   * otherwise only updates the count.
   */
  protected focusSearchText(step = 0): void {
    // The query returns document order with the newest message last, so reversing puts the newest
    // match at index 0.
    const matches = [...this.area().querySelectorAll('.highlight-text')].reverse();
    const at = Math.max(0, matches.indexOf(this.#selected!));
    // Steps stop at both ends. With three matches, index 2 plus 1 finds nothing and stays 2; index
    // 0 minus 1 stays 0.
    const index = matches[at + step] ? at + step : at;
    const match = matches[index];
    // Has to compare before `#select` overwrites the old selection.
    if (step || match !== this.#selected) match?.parentElement?.scrollIntoView({ block: 'start' });
    this.#select(match);
    if (step) match?.classList.add('highlight-select');
    this.position.set({ index: match ? index + 1 : 0, count: matches.length });
  }

  #select(match: Element | undefined): void {
    // Selecting the same element again keeps its mark, so a mere recount doesn't clear it.
    if (match !== this.#selected) this.#selected?.classList.remove('highlight-select');
    this.#selected = match;
  }
}
