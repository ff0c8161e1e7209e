import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { Day } from '#core/dates/day';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { sumMoney } from '#core/money/money';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { TransactionFormTypeEnum } from './financial-enums';
import { FinancialRights } from './financial-rights.service';
import type { FinancialTransaction } from './financial-transaction';
import { FinancialTransactionsService } from './financial-transactions.service';
import { refusalTexts } from './refusals';

const KIND_ICONS = { income: 'south_west', expense: 'north_east', transference: 'swap_horiz' } as const;

/** Actions on transactions that the cash book, the form and the conciliation share. */
@Injectable({ providedIn: 'root' })
export class TransactionActions {
  readonly #refusalOf = refusalTexts();
  readonly #service = inject(FinancialTransactionsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #values = new ValueFormatPipe();
  readonly #rights = inject(FinancialRights);

  /** Menu items for the transaction types that the user may create. */
  kinds(): { name: FinancialTransaction['transaction_type']; icon: string }[] {
    return this.#rights.kinds().map((name) => ({ name, icon: KIND_ICONS[name] }));
  }

  /** The description, or what the cash book shows instead: transfers may have none. */
  titleOf({ description, subcategory, transaction_type }: FinancialTransaction): string {
    return description || subcategory || this.#texts.getTranslation(transaction_type);
  }

  /** Resolves with the key of the saved or deleted transaction, and the day of a saved one. */
  openForm(
    transaction: Partial<FinancialTransaction>,
    formType: TransactionFormTypeEnum = TransactionFormTypeEnum.New,
  ): Promise<{ transaction_id: string; day?: Day } | undefined> {
    return this.#navigation.openModal('TransactionFormComponent', { transaction, formType }, LARGE_FORM);
  }

  /** Asks before a bank sends money, which can't be called back. */
  confirmPayment(transactions: readonly Pick<FinancialTransaction, 'value' | 'contact'>[]): Promise<boolean> {
    const amount = this.#values.transform(sumMoney(transactions.map(({ value }) => value)), 'currency');
    const names = [...new Set(transactions.map(({ contact }) => contact?.name))].join(', ');
    const question = { title: 'transaction_order_payment', message: 'transaction_order_payment_text' };
    return this.#dialogs.confirm({ ...question, params: { amount, names }, yes: 'send', no: 'cancel' });
  }

  /**
   * Asks for confirmation, and for a repeated transaction also whether to delete the following ones. Returns whether it
   * was deleted.
   */
  async delete(transaction: FinancialTransaction): Promise<boolean> {
    const { transaction_id, repeat_type } = transaction;
    const question = { title: 'transaction_delete', yes: 'delete', no: 'cancel', danger: true };
    const params = { description: this.titleOf(transaction) };
    const text = { ...question, message: 'transaction_delete_text', params };
    const choices = [
      { name: 'transaction_update_this_only', value: false },
      { name: 'transaction_update_this_and_next', value: true },
    ];
    const single = repeat_type === 'unique';
    const answer = await (single ? this.#dialogs.confirm(text) : this.#dialogs.choose(text, choices, false));
    if (single ? !answer : answer === undefined) return false;
    try {
      const deleting = this.#service.delete(transaction_id!, !single && answer ? { delete_all: 'true' } : {});
      return await this.#dialogs.during(firstValueFrom(deleting));
    } catch (error) {
      this.#notices.error(this.#refusalOf(error, 'transaction_error_delete'), { duration: 5000 });
      return false;
    }
  }
}
