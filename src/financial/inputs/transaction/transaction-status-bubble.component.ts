/*
 * Shows the status as a small pill, with the same text as its tooltip for when it is cut off. Text
 * and color come from separate sources: `statusOf` gives the translation key, while `paid` and
 * `isOverdue` set the classes on the host.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { FinancialTransaction } from '../../financial-transaction';
import { isOverdue, statusOf } from '../../transaction-status';

/** The status of a transaction: gray if open, green if paid, red if overdue. */
@Component({
  selector: 'transaction-status-bubble',
  imports: [TranslatePipe],
  template: `<span [title]="status() | translate">{{ status() | translate }}</span>`,
  styleUrl: '../../../widgets/display/status-pill.css',
  host: { '[class.paid]': 'transaction().paid', '[class.overdue]': 'overdue()' },
})
export class TransactionStatusBubbleComponent {
  readonly transaction = input.required<FinancialTransaction>();
  protected readonly overdue = computed(() => isOverdue(this.transaction()));
  protected readonly status = computed(() => statusOf(this.transaction()));
}
