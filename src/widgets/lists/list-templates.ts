import { Directive, inject, input, TemplateRef } from '@angular/core';
import type { PagedList } from './paged-list';

/** How a `long-list` draws a row: `*listRow="let contact of contacts"`, with the same rows that the list has. */
@Directive({ selector: '[listRow]' })
export class ListRowDirective<T> {
  /** Tells templates which type a row has. */
  readonly listRowOf = input.required<PagedList<T> | readonly T[] | undefined>();
  readonly template = inject<TemplateRef<{ $implicit: T }>>(TemplateRef);

  static ngTemplateContextGuard<T>(_directive: ListRowDirective<T>, _context: unknown): _context is { $implicit: T } {
    return true;
  }
}

/** How a `long-list` draws a heading: `*listHeading="let day"`. Without it the heading shows as it is. */
@Directive({ selector: '[listHeading]' })
export class ListHeadingDirective {
  readonly template = inject<TemplateRef<{ $implicit: string }>>(TemplateRef);

  static ngTemplateContextGuard(
    _directive: ListHeadingDirective,
    _context: unknown,
  ): _context is { $implicit: string } {
    return true;
  }
}
