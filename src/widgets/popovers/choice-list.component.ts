import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  contentChild,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  TemplateRef,
} from '@angular/core';
import { rowAfterKey, rowForText } from './list-keys';

/** What the list needs to know about an entry. The template draws it. */
export interface ChoiceState {
  /** Users find an entry by typing the start of this name. */
  name: string;
  disabled?: boolean;
  selected?: boolean;
  css?: string;
}

/** A longer list draws only this many rows around the visible ones. */
const DRAWN = 60;
const DRAWN_ABOVE = 20;
/** After this pause, in milliseconds, typed letters start a new search. */
const TYPING_PAUSE = 800;

let nextId = 1;

/**
 * A list to choose from, by mouse, touch or keyboard. The focus stays on the list itself, which names the active row to
 * screen readers, so that rows out of view can be removed from the page.
 */
@Component({
  selector: 'choice-list',
  imports: [NgTemplateOutlet],
  template: `
    @for (row of drawn(); track row.index) {
      <div
        class="choice"
        [class]="row.state.css"
        [class.active]="row.index === active()"
        [id]="idOf(row.index)"
        [title]="long() ? row.state.name : ''"
        [attr.data-row]="row.index"
        [attr.role]="role() === 'menu' ? 'menuitem' : 'option'"
        [attr.aria-selected]="row.state.selected"
        [attr.aria-disabled]="row.state.disabled || null"
        [attr.aria-setsize]="items().length"
        [attr.aria-posinset]="row.index + 1"
      >
        <ng-container *ngTemplateOutlet="content(); context: { $implicit: row.item, selected: row.state.selected }" />
      </div>
    }
  `,
  styleUrl: './choice-list.component.css',
  host: {
    tabindex: '0',
    cdkFocusInitial: '',
    '[attr.role]': 'role()',
    '[attr.aria-activedescendant]': 'activeId()',
    '[class.long]': 'long()',
    '[class.lines]': 'lines()',
    '[style.--above.px]': 'first() * rowHeight()',
    '[style.--below.px]': 'rowsBelow() * rowHeight()',
    '(focus)': 'onFocus()',
    '(keydown)': 'onKey($event)',
    '(click)': 'onClick($event)',
  },
})
export class ChoiceListComponent<T> {
  readonly items = input.required<readonly T[]>();
  readonly stateOf = input.required<(item: T) => ChoiceState>();
  readonly role = input<'listbox' | 'menu'>('listbox');
  /** Draws lines between the rows. */
  readonly lines = input(false);
  readonly chosen = output<T>();

  protected readonly content = contentChild.required<TemplateRef<unknown>>(TemplateRef);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);
  readonly #id = `choices-${nextId++}`;
  readonly #scrolledTo = signal(0);
  #typed = '';
  #typedAt = 0;

  /** The index of the row that the keyboard has reached. */
  protected readonly active = signal(-1);
  protected readonly rowHeight = signal(0);
  protected readonly long = computed(() => this.items().length > DRAWN);
  protected readonly first = computed(() =>
    Math.max(0, Math.min(this.#scrolledTo() - DRAWN_ABOVE, this.items().length - DRAWN)),
  );
  protected readonly rowsBelow = computed(() => Math.max(0, this.items().length - DRAWN - this.first()));
  protected readonly drawn = computed(() => {
    const first = this.first();
    return this.items()
      .slice(first, first + DRAWN)
      .map((item, i) => ({ index: first + i, item, state: this.stateOf()(item) }));
  });
  protected readonly activeId = computed(() =>
    this.drawn().some((row) => row.index === this.active()) ? this.idOf(this.active()) : null,
  );

  constructor() {
    afterNextRender(() => {
      if (!this.long()) return;
      this.rowHeight.set(this.#host.firstElementChild!.getBoundingClientRect().height);
      this.#host.addEventListener('scroll', () => this.#follow(), { passive: true });
    });
  }

  focus(): void {
    this.#host.focus({ preventScroll: true });
  }

  protected idOf(row: number): string {
    return `${this.#id}-${row}`;
  }

  /** When the keyboard focus reaches the list, start at the chosen row or the first. */
  protected onFocus(): void {
    if (this.active() >= 0 || !this.#host.matches(':focus-visible')) return;
    const selected = this.items().findIndex((item) => this.stateOf()(item).selected);
    this.#goTo(selected >= 0 ? selected : this.#after('Home'));
  }

  protected onKey(event: KeyboardEvent): void {
    if (event.ctrlKey || event.metaKey || event.altKey) return;
    const typing = this.#typed !== '' && event.timeStamp - this.#typedAt < TYPING_PAUSE;
    if (event.key === 'Enter' || (event.key === ' ' && !typing)) this.#choose(this.active());
    else if (event.key.length === 1)
      this.#goTo(this.#type(typing ? this.#typed + event.key : event.key, event.timeStamp));
    else if (!this.#goTo(this.#after(event.key))) return;
    event.preventDefault();
  }

  protected onClick(event: Event): void {
    const target = event.target as Element;
    const row = target.closest<HTMLElement>('[data-row]')?.dataset['row'];
    // A link in a description opens its page and chooses nothing.
    if (row !== undefined && !target.closest('a')) this.#choose(Number(row));
  }

  #choose(row: number): void {
    const item = this.items()[row];
    if (item !== undefined && !this.stateOf()(item).disabled) this.chosen.emit(item);
  }

  #after(key: string): number | undefined {
    return rowAfterKey(key, this.active(), this.items().length, (row) => !!this.#state(row).disabled);
  }

  #type(typed: string, at: number): number | undefined {
    this.#typed = typed;
    this.#typedAt = at;
    return rowForText(typed, this.active(), this.items().length, (row) => this.#state(row).name);
  }

  #state(row: number): ChoiceState {
    return this.stateOf()(this.items()[row]!);
  }

  #goTo(row: number | undefined): boolean {
    if (row === undefined) return false;
    this.active.set(row);
    if (row < this.first() || row >= this.first() + DRAWN) this.#scrolledTo.set(row);
    afterNextRender(() => document.getElementById(this.idOf(row))?.scrollIntoView({ block: 'nearest' }), {
      injector: this.#injector,
    });
    return true;
  }

  /** Changes the drawn rows only after some distance, which keeps scrolling fast. */
  #follow(): void {
    const row = Math.floor(this.#host.scrollTop / this.rowHeight());
    if (Math.abs(row - this.#scrolledTo()) >= DRAWN_ABOVE / 3) this.#scrolledTo.set(row);
  }
}
