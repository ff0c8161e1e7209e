import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { TermLineComponent } from './term-line.component';

/** Lists the notices that are sent automatically. */
@Component({
  selector: 'notices-card',
  imports: [DetailsCardComponent, TermLineComponent, TranslatePipe],
  template: `
    <details-card [heading]="'notifications' | translate">
      @if (notices().length) {
        <div class="columns">
          @for (notice of notices(); track notice) {
            <term-line [text]="notice | translate" />
          }
        </div>
      } @else {
        <p class="nothing">{{ emptyText() | translate }}</p>
      }
    </details-card>
  `,
  styleUrl: './cards.css',
})
export class NoticesCardComponent {
  /** Translation keys. */
  readonly notices = input.required<readonly string[]>();
  readonly emptyText = input.required<string>();
}
