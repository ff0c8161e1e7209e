import { Component, input } from '@angular/core';
import type { Day } from '#core/dates/day';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ListTextComponent } from '#widgets/lists/list-text.component';

/** A row of a list on phones: a day, two lines of text, and content at the end. */
@Component({
  selector: 'dated-row',
  imports: [ListTextComponent, LocalizedDatePipe],
  template: `
    <time [attr.datetime]="day()">
      <strong>{{ day() | localizedDate: 'd' }}</strong>
      {{ day() | localizedDate: 'MMM' }}
    </time>
    <list-text [main]="main()" [more]="more()" />
    <span class="end"><ng-content /></span>
  `,
  styleUrl: '../../financial/inputs/dated-row.css',
})
export class DatedRowComponent {
  readonly day = input.required<Day>();
  readonly main = input.required<string>();
  readonly more = input<string | null>();
}
