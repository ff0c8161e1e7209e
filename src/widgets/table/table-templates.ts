import { Directive, inject, input, TemplateRef } from '@angular/core';
import type { PagedList } from '#widgets/lists/paged-list';
import type { TableColumn } from './table-columns';

export interface CellContext<T> {
  $implicit: T;
  column: TableColumn<T>;
  /** Whether the cell is the table's `chosenCell`. */
  chosen: boolean;
}

/**
 * The template for the cells of one or more columns: `*tableCell="let unit of units; named: 'status'; let chosen =
 * chosen"`.
 */
@Directive({ selector: '[tableCell]' })
export class TableCellDirective<T> {
  /** Only for types: gives the template's variable the type of the rows. */
  readonly tableCellOf = input.required<PagedList<T> | readonly T[] | undefined>();
  /** Without names, the template draws all columns that have none of their own. */
  readonly tableCellNamed = input<string | readonly string[]>();
  readonly template = inject<TemplateRef<CellContext<T>>>(TemplateRef);

  static ngTemplateContextGuard<T>(_directive: TableCellDirective<T>, _context: unknown): _context is CellContext<T> {
    return true;
  }
}

/** An element around the cells of a row: `*tableRow="let cells"`. It must outlet them, and not change the layout. */
@Directive({ selector: '[tableRow]' })
export class TableRowDirective {
  readonly template = inject<TemplateRef<{ $implicit: TemplateRef<unknown> }>>(TemplateRef);

  static ngTemplateContextGuard(
    _directive: TableRowDirective,
    _context: unknown,
  ): _context is { $implicit: TemplateRef<unknown> } {
    return true;
  }
}

/** Content beside a heading, such as a button for the whole column: `*tableHead="let name"`. */
@Directive({ selector: '[tableHead]' })
export class TableHeadDirective {
  readonly template = inject<TemplateRef<{ $implicit: string }>>(TemplateRef);

  static ngTemplateContextGuard(_directive: TableHeadDirective, _context: unknown): _context is { $implicit: string } {
    return true;
  }
}
