/*
 * Turns the counts of one search into a short text. While the own count is undefined it shows only
 * a loading or failure text, whatever the partners' total is. After that it shows the totals, or a
 * "none" text if both are 0. With 0 own and 5 shared results, the first line says 0 and the second
 * 5.
 */
import { DecimalPipe, LowerCasePipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import type { FoundProperties } from './found-properties';

/** The number of found properties, and where they were found. */
@Component({
  selector: 'found-count',
  imports: [DecimalPipe, LowerCasePipe, PluralizePipe, TranslatePipe],
  template: `
    @let own = found().list.count();
    @let shared = found().networkGroupCount();
    @if (own === undefined) {
      {{ (found().list.failed() ? 'search' : 'loading') | translate }}
    } @else if (own || shared) {
      <strong>{{ own | number: '' : locale() }}</strong>
      {{ 'result' | pluralize: own | translate | lowercase }} {{ where() | translate }}
      @if (shared) {
        <br />
        <strong>{{ shared | number: '' : locale() }}</strong>
        {{ 'result' | pluralize: shared | translate | lowercase }} {{ 'in_the_networks' | translate }}
      }
    } @else {
      {{ 'none_result' | translate }}
    }
  `,
})
export class FoundCountComponent {
  readonly found = input.required<FoundProperties>();
  readonly where = input<'in_my_properties' | 'in_my_buildings'>('in_my_properties');
  /**
   * A signal: reading it in the template formats the numbers again when the locale changes.
   */
  protected readonly locale = inject(TextsService).locale;
}
