import { Directive, inject, input, TemplateRef } from '@angular/core';
import type { PagedList } from './paged-list';

/** The template of a row: `*listRow="let contact of contacts"`, where `contacts` are the `rows` of the list. */
@Directive({ selector: '[listRow]' })
export class ListRowDirective<T> {
  /** Only for types: gives the template's variable the type of the rows. */
  readonly listRowOf = input.required<PagedList<T> | readonly T[] | undefined>();
  readonly template = inject<TemplateRef<{ $implicit: T }>>(TemplateRef);

  static ngTemplateContextGuard<T>(_directive: ListRowDirective<T>, _context: unknown): _context is { $implicit: T } {
    return true;
  }
}

/** The template of a heading: `*listHeading="let day"`. By default the list shows the heading's text. */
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
