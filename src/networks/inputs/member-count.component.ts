/*
 * Writes a member count as a number followed by its noun. The number is formatted for the locale
 * from `TextsService`, and `pluralize` picks the key that `translate` then turns into text.
 */
import { DecimalPipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';

/** "1 membro", "1.200 membros". */
@Component({
  selector: 'member-count',
  imports: [DecimalPipe, PluralizePipe, TranslatePipe],
  template: `{{ count() | number: '' : locale() }} {{ 'member' | pluralize: count() | translate }}`,
})
export class MemberCountComponent {
  readonly count = input.required<number>();
  protected readonly locale = inject(TextsService).locale;
}
