/*
 * Shows two buttons that emit the answer as a `ProposalAnswer` and leaves saving it to the parent.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ProposalAnswer } from './chat-items.service';

/** Buttons to accept or refuse a request. */
@Component({
  selector: 'answer-buttons',
  imports: [TranslatePipe],
  template: `
    <button type="button" class="button main" [disabled]="busy()" (click)="answered.emit('accepted')">
      {{ 'accept' | translate }}
    </button>
    <button type="button" class="button refuse" [disabled]="busy()" (click)="answered.emit('refused')">
      {{ 'refuse' | translate }}
    </button>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 8px;
    }
    .refuse {
      color: var(--danger);
    }
  `,
})
export class AnswerButtonsComponent {
  /**
   * Disables both buttons. The parent sets it while it saves one answer, to keep a second from
   * being given.
   */
  readonly busy = input(false);
  readonly answered = output<ProposalAnswer>();
}
