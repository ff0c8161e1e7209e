/*
 * Draws one statement line as a card: the account's picture, the description with the payment day,
 * the amount and, if the parent asks for it, one button. Nothing is changed here. The line's
 * status decides which of two events a click emits, and the parent has to carry it out and pass in
 * the changed line. The looks of conciliated and deleted lines hang on classes that the parent
 * sets on the host, because the status itself only picks the button's text, icon and event.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import type { ConciliationTransaction } from '../conciliation';
import type { FinancialAccount } from '../financial-account';
import { AccountAvatarComponent } from '../inputs/account-avatar.component';
import { MoneyAmountComponent } from '../inputs/money-amount.component';

/** The card of one line of a bank statement. */
@Component({
  selector: 'conciliation-item',
  imports: [AccountAvatarComponent, ListTextComponent, LocalizedDatePipe, MoneyAmountComponent, TranslatePipe],
  template: `
    @let line = conciliation();
    <account-avatar [account]="account()" />
    <list-text [title]="line.description" [main]="line.description" [more]="line.paid_at | localizedDate: 'dd/MM/y'" />
    <money-amount [value]="line.value" />
    @if (offersAction()) {
      @let deleted = line.status === 'deleted';
      @let action = (deleted ? 'conciliation_reactivate' : 'conciliation_ignore') | translate;
      <button
        type="button"
        class="icon-button"
        [title]="action"
        [attr.aria-label]="action"
        (click)="(deleted ? reactiveConciliation : deleteConciliation).emit()"
      >
        <i class="icon" aria-hidden="true">{{ deleted ? 'restore' : 'delete' }}</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 10px;
      min-block-size: 52px;
      padding: 4px 44px 4px 8px;
    }
    :host(:has(button)) {
      padding-inline-end: 4px;
    }
    :host(.conciliated) {
      border-color: transparent;
      background: var(--good-ground);
    }
    :host(.conciliated) account-avatar {
      background: var(--card);
      color: var(--good);
    }
    :host(.deleted) {
      border-style: dashed;
      background: none;
      color: var(--ink-quiet);
    }
    :host(.deleted) money-amount {
      color: inherit;
      text-decoration: line-through;
    }
    money-amount {
      font-weight: 600;
    }
    button {
      margin-inline-start: -6px;
    }
    @media (max-width: 719px) {
      :host {
        padding-inline: 12px;
      }
      account-avatar {
        inline-size: 24px;
        block-size: 24px;
      }
    }
  `,
  host: { class: 'card' },
})
export class ConciliationItemComponent {
  readonly conciliation = input.required<ConciliationTransaction>();
  readonly account = input.required<FinancialAccount>();
  /**
   * Without the button, the host on wide screens pads 44px at its end instead of 4px.
   */
  readonly offersAction = input(false);
  /**
   * Emitted while the status isn't 'deleted'. It carries no value, so the parent must know which
   * line this card shows.
   */
  readonly deleteConciliation = output();
  /**
   * Emitted by the same button once the status is 'deleted', so a click never emits both.
   */
  readonly reactiveConciliation = output();
}
