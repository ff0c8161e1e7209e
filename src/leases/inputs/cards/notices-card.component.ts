/*
 * Each inner list becomes one column of translated lines. Emptiness is judged over all columns
 * together, so `[[], []]` counts as empty and shows the replacement text. Lines are tracked by
 * their key, which should therefore occur once per column.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { TermLineComponent } from './term-line.component';

/** Lists the notices that are sent automatically, in columns. */
@Component({
  selector: 'notices-card',
  imports: [DetailsCardComponent, TermLineComponent, TranslatePipe],
  template: `
    <details-card [heading]="'notifications' | translate">
      @if (notices().flat().length) {
        <div class="columns">
          @for (column of notices(); track $index) {
            <div>
              @for (notice of column; track notice) {
                <term-line [text]="notice | translate" />
              }
            </div>
          }
        </div>
      } @else if (emptyText()) {
        <p class="nothing">
          <i class="icon" aria-hidden="true">sentiment_very_dissatisfied</i>{{ emptyText() | translate }}
        </p>
      }
    </details-card>
  `,
  styleUrl: './cards.css',
})
export class NoticesCardComponent {
  /** Translation keys. */
  readonly notices = input.required<readonly (readonly string[])[]>();
  /**
   * A translation key as well. If it is empty, a card without notices shows its heading alone.
   */
  readonly emptyText = input.required<string>();
}
