import {
  DestroyRef,
  Directive,
  effect,
  ElementRef,
  type EmbeddedViewRef,
  inject,
  input,
  Renderer2,
  untracked,
} from '@angular/core';
import type { CellContext, TableCellDirective } from './table-templates';

export interface PaperCell<T> {
  text: string;
  align?: string;
  /** How many columns the cell spans. */
  span?: number;
  /** Draws the cell instead of `text`. */
  template?: TableCellDirective<T>['template'] | undefined;
  context?: CellContext<T>;
}

export interface PaperRow<T> {
  /** The row is the heading of a group. */
  heads?: boolean;
  style: string;
  cells: readonly PaperCell<T>[];
}

/**
 * Draws all rows of a table for printing. A long report has 100,000 cells, most of them plain text. Creating them
 * without Angular's views keeps the wait for the print dialog short.
 */
@Directive({ selector: 'tbody[paperRows]' })
export class PaperRowsDirective<T> {
  readonly paperRows = input.required<readonly PaperRow<T>[]>();

  /** The renderer of the table's component, which makes its scoped styles apply. */
  readonly #renderer = inject(Renderer2);
  readonly #body = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  #views: EmbeddedViewRef<unknown>[] = [];

  constructor() {
    effect(() => {
      const rows = this.paperRows();
      untracked(() => {
        this.#clear();
        this.#body.replaceChildren(...rows.map((row) => this.#drawRow(row)));
      });
    });
    inject(DestroyRef).onDestroy(() => this.#clear());
  }

  #drawRow({ heads, style, cells }: PaperRow<T>): HTMLElement {
    const row = this.#renderer.createElement('tr') as HTMLElement;
    if (style) row.className = style;
    for (const { text, align, span, template, context } of cells) {
      const cell = this.#renderer.createElement(heads ? 'th' : 'td') as HTMLTableCellElement;
      if (align) cell.className = align;
      if (span) cell.colSpan = span;
      if (template && context) cell.append(...this.#draw(template, context));
      else cell.textContent = text;
      row.append(cell);
    }
    return row;
  }

  #draw(template: TableCellDirective<T>['template'], context: CellContext<T>): Node[] {
    const view = template.createEmbeddedView(context);
    view.detectChanges();
    this.#views.push(view);
    return view.rootNodes as Node[];
  }

  #clear(): void {
    for (const view of this.#views.splice(0)) view.destroy();
  }
}
