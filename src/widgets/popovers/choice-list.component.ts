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

/** What the list must know of an entry. Its look comes from the template. */
export interface ChoiceState {
  /** What it is called; its first letters find it. */
  name: string;
  disabled?: boolean;
  selected?: boolean;
  css?: string;
}

/** A list of up to so many rows is drawn whole; of a longer one, so many rows around those in sight. */
const DRAWN = 60;
const DRAWN_ABOVE = 20;
/** A pause this long, in milliseconds, begins another word. */
const TYPING_PAUSE = 800;

let nextId = 1;

/**
 * Rows to choose from, with the mouse, a thumb or the keyboard. The focus stays on the list, which
 * tells screen readers which row is meant, so a row may leave the screen without taking it along.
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
  /** A line between the rows. */
  readonly lines = input(false);
  readonly chosen = output<T>();

  protected readonly content = contentChild.required<TemplateRef<unknown>>(TemplateRef);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);
  readonly #id = `choices-${nextId++}`;
  readonly #scrolledTo = signal(0);
  #typed = '';
  #typedAt = 0;

  /** The row that the keyboard has reached. */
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

  /** Who comes with the keyboard starts at the chosen row, or at the first. */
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
    const row = (event.target as Element).closest<HTMLElement>('[data-row]')?.dataset['row'];
    if (row !== undefined) this.#choose(Number(row));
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

  /** Draws other rows only now and then, so that most scrolling costs nothing. */
  #follow(): void {
    const row = Math.floor(this.#host.scrollTop / this.rowHeight());
    if (Math.abs(row - this.#scrolledTo()) >= DRAWN_ABOVE / 3) this.#scrolledTo.set(row);
  }
}
