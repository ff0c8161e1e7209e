/*
 * Ends a sentence with a translated "from … to …" range, and prints nothing unless both the
 * initial and the final date are set, so a term with one date missing leaves no half-finished
 * phrase.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import type { EntryDetails } from '../entry-details';

/** The dates of a reserve or a lease, at the end of a sentence. */
@Component({
  selector: 'entry-term',
  imports: [LocalizedDatePipe, LowerCasePipe, TranslatePipe],
  template: `
    @if (of().initial_date && of().final_date) {
      {{ 'from' | translate | lowercase }} {{ of().initial_date | localizedDate: 'dd/M/y' }}
      {{ 'date_to' | translate | lowercase }} <span>{{ of().final_date | localizedDate: 'dd/M/y' }}</span>
    }
  `,
})
export class EntryTermComponent {
  readonly of = input.required<EntryDetails>();
}
