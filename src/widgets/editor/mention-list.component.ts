/*
 * Filters the given people by the text of the current query and shows the matches as a popover
 * placed at the query's position. The query drives everything: its text selects the rows, its
 * place positions the list, and its `pick` receives the person chosen by click or Enter. The focus
 * never moves here, so the owner has to pass key events to `takesKey` and expose `activeId`
 * itself.
 */
import { afterRenderEffect, Component, computed, ElementRef, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { foldAccents } from '#core/texts/fold-accents';
import { rowAfterKey } from '#widgets/popovers/list-keys';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { Mentionable, MentionQuery } from './editor-options';

const GAP = 4;
let nextId = 0;

/** People whose names contain the text after the at sign. Floats at the caret while the focus stays in the editor. */
@Component({
  selector: 'mention-list',
  imports: [ProfileImageComponent, TranslatePipe],
  template: `
    @for (person of found(); track person.id) {
      <button
        type="button"
        role="option"
        tabindex="-1"
        [id]="id + '-' + $index"
        [class.item-inactive]="person.inactive"
        [attr.aria-selected]="$index === active()"
        (click)="query()?.pick(person)"
      >
        <profile-image [profileImageUrl]="person.image" [letterProfileImage]="person.name" />
        <span>{{ person.name }}</span>
        @if (person.inactive) {
          <small>{{ 'inactive' | translate }}</small>
        }
      </button>
    }
  `,
  styles: `
    :host {
      inset: auto;
      inline-size: min(280px, 100vw - 16px);
      max-block-size: 232px;
      margin: 0;
      padding: 4px;
      border: 0;
      border-radius: var(--corner-card);
      background: var(--card);
      color: var(--ink);
      box-shadow: var(--shadow);
      --size: 28px;
    }
    button {
      display: flex;
      align-items: center;
      gap: 10px;
      inline-size: 100%;
      min-block-size: max(40px, var(--button));
      padding: 0 8px;
      border-radius: var(--corner);
      text-align: start;
    }
    button:hover,
    [aria-selected='true'] {
      background: var(--chip);
    }
    span {
      flex: 1;
    }
    .item-inactive {
      color: var(--ink-quiet);
    }
  `,
  host: { popover: 'manual', role: 'listbox', '[id]': 'id', '(mousedown)': '$event.preventDefault()' },
})
export class MentionListComponent {
  readonly people = input.required<readonly Mentionable[]>();
  readonly query = input<MentionQuery>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Prefixes the option ids, so that several lists on one page don't share ids. The template and
   * `activeId` must build them the same way.
   */
  protected readonly id = `mentions-${nextId++}`;
  /**
   * A separate computed, so that a new query object with the same text, for instance with another
   * place, neither filters again nor resets the active row.
   */
  readonly #text = computed(() => this.query()?.text);
  protected readonly found = computed(() => {
    const text = this.#text();
    return text === undefined ? [] : this.people().filter(({ name }) => foldAccents(name).includes(foldAccents(text)));
  });
  /**
   * -1 means that no row is chosen. Each new result returns to it, so an old index can't point at
   * another person.
   */
  protected readonly active = linkedSignal({ source: this.found, computation: () => -1 });
  /** For `aria-activedescendant`: screen readers announce this option while the focus stays in the text. */
  readonly activeId = computed(() => (this.active() < 0 ? '' : `${this.id}-${this.active()}`));

  constructor() {
    // Runs after rendering because it measures the rows. The popover must open first: while
    // hidden, its width and height are 0.
    afterRenderEffect(() => {
      const place = this.found().length ? this.query()?.place : undefined;
      this.#host.togglePopover(!!place);
      if (!place) return;
      const { style, offsetWidth, offsetHeight } = this.#host;
      // With a caret from 680 to 700, a list 200 high and a viewport of 800, 700 + 4 + 200 doesn't
      // fit, so the top becomes 680 - 4 - 200 = 476.
      const fitsBelow = place.bottom + GAP + offsetHeight < (visualViewport?.height ?? innerHeight);
      style.top = `${fitsBelow ? place.bottom + GAP : Math.max(GAP, place.top - GAP - offsetHeight)}px`;
      style.left = `${Math.min(place.left, innerWidth - offsetWidth - GAP)}px`;
      // At -1 there is no such child, and nothing scrolls.
      this.#host.children[this.active()]?.scrollIntoView({ block: 'nearest' });
    });
  }

  /**
   * Returns true only for a key it has used. Enter without an active row returns false, so the
   * caller can still handle it.
   */
  takesKey({ key }: KeyboardEvent): boolean {
    const found = this.found();
    const person = found[this.active()];
    if (key === 'Enter' && person) this.query()?.pick(person);
    else if (key.startsWith('Arrow') && found.length) {
      const row = rowAfterKey(key, this.active(), found.length, () => false);
      if (row === undefined) return false;
      this.active.set(row);
    } else return false;
    return true;
  }
}
