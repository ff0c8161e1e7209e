/*
 * Builds the two text lines of a transaction. The first has the description, or else the
 * subcategory or type, followed by the installment such as "2/12" and the icons from `marks`. The
 * second shows the `status` text of an unpaid entry if there is one, and otherwise the details
 * from `more`.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { FinancialTransaction } from '../../financial-transaction';

/** Description, contact and property of a transaction, with icons for files, repetition and the like. */
@Component({
  selector: 'transaction-text',
  imports: [TranslatePipe],
  template: `
    @let entry = transaction();
    <span class="first">
      <span class="main" [title]="entry.description">{{
        entry.description || entry.subcategory || (entry.transaction_type | translate)
      }}</span>
      @if (entry.repeat_type === 'installment' && entry.repeat_index) {
        <small>{{ entry.repeat_index }}/{{ entry.repeat_total }}</small>
      }
      @for (mark of marks(); track mark.icon) {
        <i class="icon" role="img" [title]="mark.name | translate" [attr.aria-label]="mark.name | translate">{{
          mark.icon
        }}</i>
      }
    </span>
    @if (entry.status && !entry.paid) {
      <span class="more refused">{{ entry.status }}</span>
    } @else if (more()) {
      <span class="more">{{ more() }}</span>
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: 1;
      grid-template-columns: minmax(0, 1fr);
    }
    .first {
      display: flex;
      align-items: center;
      gap: 6px;
    }
    .main,
    .more {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .main {
      font-weight: 550;
    }
    .more,
    small,
    .icon {
      color: var(--ink-second);
      font-size: 0.9em;
      line-height: 18px;
    }
    .icon {
      font-size: 15px;
    }
    @media (max-width: 1023px) {
      .main {
        display: -webkit-box;
        white-space: normal;
        -webkit-box-orient: vertical;
        -webkit-line-clamp: 2;
      }
    }
    .refused {
      color: var(--danger);
    }
  `,
})
export class TransactionTextComponent {
  readonly transaction = input.required<FinancialTransaction>();
  /** The key of the account that isn't shown. Others are named. */
  readonly usualAccount = input<string>();

  protected readonly more = computed(() => {
    const { transaction_type, contact, property_address, account_debit, account_credit } = this.transaction();
    // A transfer without a contact is described by its two accounts, source first. A missing
    // account leaves its side of the arrow empty.
    if (transaction_type === 'transference' && !contact)
      return `${account_debit?.name ?? ''} › ${account_credit?.name ?? ''}`;
    // Income arrives in the credit account; everything else that gets here is taken from the debit
    // account.
    const account = transaction_type === 'income' ? account_credit : account_debit;
    // Without a `usualAccount` no account is named. With one, an expense paid from another account
    // reads like "contact · address · account", and empty parts are dropped together with their
    // separator.
    const elsewhere = this.usualAccount() && account?.db_id !== this.usualAccount();
    // The contact comes first, because phones cut the end of this line.
    return [contact?.name, property_address, elsewhere && account?.name].filter(Boolean).join(' · ');
  });
  /**
   * The template tracks these by icon, so each icon may occur once. Installments have no icon here
   * because the first line already shows their number.
   */
  protected readonly marks = computed(() => {
    const { repeat_type, attachments, conciliated } = this.transaction();
    return [
      ...(repeat_type === 'recurrent' ? [{ icon: 'repeat', name: 'transaction_recurrent' }] : []),
      ...(attachments.length ? [{ icon: 'attach_file', name: 'transaction_attachments' }] : []),
      ...(conciliated ? [{ icon: 'link', name: 'transaction_conciliated' }] : []),
    ];
  });
}
