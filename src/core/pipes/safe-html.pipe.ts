import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';
import { cleanMarkup } from '#core/markup/clean-markup';

/** Markup from people or servers, cleaned, with its formatting: `<div [innerHTML]="note | safeHtml"></div>`. */
@Pipe({ name: 'safeHtml' })
export class SafeHtmlPipe implements PipeTransform {
  readonly #sanitizer = inject(DomSanitizer);

  transform(markup: string | null | undefined): SafeHtml {
    return this.#sanitizer.bypassSecurityTrustHtml(cleanMarkup(markup ?? ''));
  }
}
