import { LiveAnnouncer } from '@angular/cdk/a11y';
import { CdkDropList } from '@angular/cdk/drag-drop';
import {
  afterNextRender,
  booleanAttribute,
  Component,
  contentChildren,
  effect,
  inject,
  Injector,
  input,
  model,
  output,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { SortableItemComponent } from './sortable-item.component';

/**
 * A list that users sort by dragging an entry's handle, or with the arrow keys, Home and End on it. The parent draws a
 * `<sortable-item>` for each of `items` and updates the list after each `moved`. While dragging, the list scrolls by
 * itself, and so does an element around it marked `cdkScrollable`.
 */
@Component({
  selector: 'sortable-list',
  hostDirectives: [
    { directive: CdkDropList, inputs: ['cdkDropListDisabled: disabled'], outputs: ['cdkDropListDropped'] },
  ],
  template: '<ng-content />',
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      align-content: start;
      gap: 8px;
    }
    :host(.tiles) {
      grid-template-columns: repeat(auto-fill, minmax(var(--tile, 140px), 1fr));
    }
  `,
  host: { role: 'list', '[class.tiles]': 'tiles()', '(keydown)': 'onKey($event)' },
})
export class SortableListComponent<T> {
  readonly items = model.required<T[]>();
  /** Shows the entries as tiles, each at least `--tile` wide. */
  readonly tiles = input(false, { transform: booleanAttribute });
  readonly moved = output<{ from: number; to: number }>();

  private readonly entries = contentChildren(SortableItemComponent);
  readonly #injector = inject(Injector);
  readonly #announcer = inject(LiveAnnouncer);
  readonly #translate = inject(TranslateService);

  constructor() {
    const list = inject(CdkDropList);
    effect(() => {
      list.orientation = this.tiles() ? 'mixed' : 'vertical';
      // Tiles fill many screens.
      list.autoScrollStep = this.tiles() ? 10 : 2;
    });
    list.dropped.pipe(takeUntilDestroyed()).subscribe((drop) => this.#move(drop.previousIndex, drop.currentIndex));
  }

  protected onKey(event: KeyboardEvent): void {
    const from = this.entries().findIndex((entry) => entry.handle().nativeElement === event.target);
    const [before, after, last] = [from - 1, from + 1, this.items().length - 1];
    const to = { ArrowUp: before, ArrowLeft: before, ArrowDown: after, ArrowRight: after, Home: 0, End: last }[
      event.key
    ];
    if (from < 0 || to === undefined || event.altKey) return;
    event.preventDefault();
    if (to < 0 || to > last) return;
    this.#move(from, to);
    // Moving an element removes the focus from it.
    afterNextRender(() => this.entries()[to]?.handle().nativeElement.focus(), { injector: this.#injector });
  }

  #move(from: number, to: number): void {
    if (from === to) return;
    const items = this.items();
    const place = { name: this.entries()[from]!.name(), place: to + 1, total: items.length };
    this.items.set(items.toSpliced(from, 1).toSpliced(to, 0, items[from]!));
    this.moved.emit({ from, to });
    void this.#announcer.announce(this.#translate.instant('order_placed', place) as string);
  }
}
