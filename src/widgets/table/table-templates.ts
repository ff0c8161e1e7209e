import { Directive, inject, input, TemplateRef } from '@angular/core';
import type { PagedList } from '#widgets/lists/paged-list';
import type { TableColumn } from './table-columns';

export interface CellContext<T> {
  $implicit: T;
  column: TableColumn<T>;
  /** The cell is the table's `chosenCell`. */
  chosen: boolean;
}

/** Draws the cells of one column or of several: `*tableCell="let unit of units; named: 'status'; let chosen = chosen"`. */
@Directive({ selector: '[tableCell]' })
export class TableCellDirective<T> {
  /** Tells templates which type a row has. */
  readonly tableCellOf = input.required<PagedList<T> | readonly T[] | undefined>();
  /** Without names it draws every column that has no template of its own. */
  readonly tableCellNamed = input<string | readonly string[]>();
  readonly template = inject<TemplateRef<CellContext<T>>>(TemplateRef);

  static ngTemplateContextGuard<T>(_directive: TableCellDirective<T>, _context: unknown): _context is CellContext<T> {
    return true;
  }
}

/** What stands beside a heading, such as a button for the whole column: `*tableHead="let name"`. */
@Directive({ selector: '[tableHead]' })
export class TableHeadDirective {
  readonly template = inject<TemplateRef<{ $implicit: string }>>(TemplateRef);

  static ngTemplateContextGuard(_directive: TableHeadDirective, _context: unknown): _context is { $implicit: string } {
    return true;
  }
}
