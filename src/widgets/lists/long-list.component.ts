import { DecimalPipe, NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  contentChild,
  effect,
  ElementRef,
  inject,
  input,
  model,
  output,
  signal,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListSelection, type Selection } from './list-selection';
import { ListHeadingDirective, ListRowDirective } from './list-templates';
import { FIRST_ROWS, type ListPlace, MARGIN } from './rows/list-view';
import { ListWindow } from './rows/list-window';
import { LongPress } from './rows/long-press';
import { keyOf, PagedList, type RowKey } from './paged-list';
import { rowByKey, RowFocus } from './rows/row-focus';
import { RowLayout, RowSizes } from './rows/row-layout';
import { selectsText } from './rows/selects-text';

/** Loads the next page when this few rows are left. */
const ROWS_AHEAD = 20;
/** How long scrolling must pause before `place` changes, in milliseconds. */
const REST = 150;
/** Elements inside a row that handle clicks and keys themselves, and those marked "still", where a click does nothing. */
const CONTROLS = 'a, button, input, select, textarea, label, [contenteditable], [role=button], .still';

/**
 * The list that all areas use. It draws only the rows in view, loads more near its end, and keeps its scroll position.
 *
 *     <long-list [label]="'contacts' | translate" [rows]="contacts" [heading]="letterOf" [openRow]="open()" (opened)="show($event)">
 *       <list-text *listRow="let contact of contacts" [main]="contact.name" [more]="contact.phone" />
 *       <item-empty-message whenEmpty icon="people" message="no_contacts" />
 *       <button whenEmpty class="button main" (click)="add()">…</button>
 *     </long-list>
 *
 * Content marked `whenEmpty` replaces the rows of an empty list. Buttons marked `selectionAction` appear in the bar above
 * selected rows. Content marked `listEnd` scrolls below the rows.
 */
@Component({
  selector: 'long-list',
  imports: [DecimalPipe, ItemEmptyMessageComponent, NgTemplateOutlet, TranslatePipe],
  templateUrl: './long-list.component.html',
  styleUrl: './long-list.component.css',
  host: {
    '[class.in-page]': 'inPage()',
    '[class.table]': 'tableWidth()',
    '[class.with-to-top]': 'backToTop()',
    '[style.--table-width.px]': 'tableWidth()',
    '(keydown.escape)': 'leaveSelection($event)',
  },
})
export class LongListComponent<T> {
  /** All rows, or a `PagedList`. Undefined while they are loading. */
  readonly rows = input.required<PagedList<T> | readonly T[] | undefined>();
  /** Identifies a row after an edit; by default the key of the `PagedList`, or `db_id`. */
  readonly key = input<(row: T) => RowKey>();
  /** The group of a row. Called for every row: do expensive formatting in `*listHeading`. */
  readonly heading = input<(row: T) => string>();
  /** Describes the list to screen readers. */
  readonly label = input.required<string>();
  /** The key of the row whose record is open beside the list. */
  readonly openRow = input<RowKey>();
  /** Lets users select rows: by a long press, with Ctrl or Shift, or after the screen sets `selected`. */
  readonly selectable = input(false, { transform: booleanAttribute });
  readonly selected = model<Selection>();
  /** The scroll position. A new list starts at the given one. */
  readonly place = model<ListPlace>();
  /** The page scrolls instead of the list. */
  readonly inPage = input(false, { transform: booleanAttribute });
  /** Loads more rows by a button, so that users can reach the content below. */
  readonly readsOnTap = input(false, { transform: booleanAttribute });
  /** Shows a button that scrolls back to the top. */
  readonly backToTop = input(false, { transform: booleanAttribute });
  /** The translation key of the message when loading fails. */
  readonly failedText = input('');
  /** For `data-table`: the width of the rows in pixels. A narrower list scrolls sideways. */
  readonly tableWidth = input(0);
  /** How many rows are drawn first, before their height is known. Use less for high rows, which then appear sooner. */
  readonly firstRows = input(FIRST_ROWS);
  /** How far beyond the visible part rows are drawn, in pixels. Use less for rows that are slow to draw. */
  readonly drawAhead = input(MARGIN);
  readonly opened = output<T>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef);
  protected readonly locale = inject(TextsService).locale;
  protected readonly rowTemplate = contentChild.required<ListRowDirective<T>>(ListRowDirective);
  protected readonly headingTemplate = contentChild(ListHeadingDirective);
  protected readonly scroller = viewChild.required<ElementRef<HTMLElement>>('scroller');
  protected readonly content = viewChild<ElementRef<HTMLElement>>('content');
  protected readonly head = viewChild.required<ElementRef<HTMLElement>>('head');
  protected readonly foot = viewChild.required<ElementRef<HTMLElement>>('foot');
  protected readonly elements = viewChildren<ElementRef<HTMLElement>>('row');

  protected readonly list = computed(() => {
    const rows = this.rows();
    return rows instanceof PagedList ? rows : undefined;
  });
  readonly #sizes = new RowSizes();
  readonly layout = computed(() => {
    const rows = this.rows();
    const all = rows instanceof PagedList ? rows.rows() : (rows ?? []);
    return new RowLayout(all, this.key() ?? this.list()?.key ?? keyOf, this.heading(), this.#sizes);
  });
  readonly face = computed(() => {
    if (this.layout().size) return 'rows';
    const list = this.list();
    if (list?.failed() || list?.moreFailed()) return 'failed';
    return this.rows() && (!list || (list.ended() && !list.loading())) ? 'empty' : 'loading';
  });
  protected readonly failure = computed(
    () => this.failedText() || (this.list()?.failed()?.status ? 'list_load_error' : 'list_load_offline'),
  );
  readonly count = computed(() => (this.list() ? this.list()!.count() : this.layout().size));

  readonly #focused = signal<RowKey | undefined>(undefined);
  readonly view = new ListWindow<T>({
    layout: this.layout,
    sizes: this.#sizes,
    scroller: () => (this.inPage() ? scrollerAround(this.#host.nativeElement) : this.scroller().nativeElement),
    covered: () => [this.head().nativeElement.offsetHeight, this.foot().nativeElement.offsetHeight],
    content: this.content,
    elements: this.elements,
    pinned: this.#focused,
    place: this.place,
    firstRows: this.firstRows,
    drawAhead: this.drawAhead,
  });
  protected readonly focus = new RowFocus(this.layout, this.view, this.#focused);
  protected readonly focusedRow = this.#focused.asReadonly();
  readonly selection = new ListSelection(this.layout, this.selected);
  readonly #press = new LongPress();

  constructor() {
    this.#readOn();
    this.#tellPlace();
    // With other rights the user may see more or fewer rows. A first read that is still loading gets the new rights
    // anyway.
    const { rulesChanged } = inject(PermissionStoreService);
    rulesChanged.pipe(takeUntilDestroyed()).subscribe(() => this.face() !== 'loading' && this.list()?.restart());
  }

  /** Scrolls to the row if it isn't in view. */
  reveal(key: RowKey): void {
    const index = this.layout().indexOf(key);
    if (index >= 0) this.view.reveal(index);
  }

  /** Scrolls the row to the top. */
  bringToTop(key: RowKey): void {
    const index = this.layout().indexOf(key);
    if (index >= 0) this.view.bringToTop(index);
  }

  /** Moves the keyboard focus to a row, even to one that was just added. */
  focusRow(key: RowKey): void {
    const index = this.layout().indexOf(key);
    if (index >= 0) this.focus.to(index);
  }

  scrollToTop(): void {
    this.view.toTop();
  }

  protected click(event: MouseEvent): void {
    const item = this.view.itemOf(event.target);
    if (!item || this.#press.endsWithClick() || (event.target as Element).closest(CONTROLS)) return;
    if (this.selectable() && event.shiftKey) {
      // With Shift, the browser also selects the text in between.
      getSelection()?.removeAllRanges();
      this.selection.extend(item.index, this.openRow() ?? item.key);
    } else if (this.selectable() && (event.ctrlKey || event.metaKey || this.selected()))
      this.selection.toggle(item.key);
    else if (!selectsText(event)) this.#open(item.row);
  }

  protected pointerdown(event: PointerEvent): void {
    const item = this.view.itemOf(event.target);
    const begins = item && this.selectable() && !this.selected();
    this.#press.begin(event, begins ? () => this.selection.toggle(item.key) : undefined);
  }

  protected keydown(event: KeyboardEvent): void {
    const item = this.view.itemOf(event.target);
    const target = event.target as HTMLElement;
    if (!item || target.matches('input, textarea, select, [contenteditable]')) return;
    const index = this.focus.from(item.index);
    if (this.#move(event, index) || (target.matches('.row') && this.#act(event, index))) event.preventDefault();
  }

  /** Only ends the selection, without closing anything around the list. */
  protected leaveSelection(event: Event): void {
    if (!this.selected()) return;
    event.stopPropagation();
    this.selected.set(undefined);
  }

  #move(event: KeyboardEvent, from: number): boolean {
    const index = rowByKey(event.key, from, this.layout().size, this.view.page());
    if (index === undefined || event.altKey || event.ctrlKey || event.metaKey) return false;
    if (event.shiftKey && this.selectable()) this.selection.extend(index, this.layout().keys[from]!);
    this.focus.move(index);
    return true;
  }

  #act(event: KeyboardEvent, index: number): boolean {
    const selects = this.selectable();
    if (event.key === 'Enter' || (event.key === ' ' && !selects)) this.#open(this.layout().rows[index]!);
    else if (event.key === ' ') this.selection.toggle(this.layout().keys[index]!);
    else if (event.key === 'a' && (event.ctrlKey || event.metaKey) && selects) this.selection.all();
    else return false;
    return true;
  }

  #open(row: T): void {
    this.place.set(this.view.place());
    this.opened.emit(row);
  }

  #readOn(): void {
    effect(() => {
      const list = this.list();
      if (!list) return;
      const [length, last] = [list.rows().length, this.view.last()];
      list.reach = length ? last : (untracked(this.place)?.index ?? 0) + ROWS_AHEAD;
      // After a failed refresh, the shown rows still go on.
      const rests = !list.loading() && !list.loadingMore() && !list.moreFailed() && (length || !list.failed());
      if (rests && !this.readsOnTap() && last > length - ROWS_AHEAD) untracked(() => list.more());
    });
  }

  #tellPlace(): void {
    let shown = false;
    effect((onCleanup) => {
      const place = this.view.place();
      // Keep the given place until the first rows arrive.
      if (!this.layout().size && !shown) return;
      shown = this.layout().size > 0;
      const timer = setTimeout(() => this.place.set(place), shown ? REST : 0);
      onCleanup(() => clearTimeout(timer));
    });
  }
}

function scrollerAround(element: HTMLElement): HTMLElement {
  let around = element.parentElement;
  while (around && !/auto|scroll/.test(getComputedStyle(around).overflowY)) around = around.parentElement;
  return around ?? element;
}
