/*
 * Lists the accounts as cards below their total and carries out what the cards ask for. Navigation
 * and dialogs run directly, while activation and deletion go through #write, which handles loading
 * state and errors. The component never edits its inputs: after a change it emits updateList, and
 * whoever provides the accounts has to read them again and pass them in.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE, MEDIUM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import type { FinancialAccount } from '../financial-account';
import { FinancialAccountsService } from '../financial-accounts.service';
import { MoneyAmountComponent } from '../inputs/money-amount.component';
import { refusalTexts } from '../refusals';
import { AccountItemComponent } from './account-item.component';

/** The total balance and a card for each account, active ones first. Runs the actions of the cards. */
@Component({
  selector: 'account-list',
  imports: [AccountItemComponent, ItemEmptyMessageComponent, MoneyAmountComponent, TranslatePipe],
  template: `
    <dl>
      <dt>{{ 'total_balance' | translate }}</dt>
      <dd><money-amount plain [value]="totalBalance()" /></dd>
    </dl>
    @for (account of sorted(); track account.db_id) {
      <account-item
        [account]="account"
        (openTransactions)="onOpenTransactions(account)"
        (openConciliation)="onOpenConciliation(account)"
        (updateAccount)="onUpdateAccount($event)"
        (inactiveAccount)="setActive($event, false)"
        (reactiveAccount)="setActive($event, true)"
        (deleteAccount)="onDeleteAccount($event)"
      />
    } @empty {
      <item-empty-message icon="account_balance" message="financial_accounts_empty" />
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: 1;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      grid-auto-rows: max-content;
      gap: 16px;
      min-block-size: 0;
      padding: 20px 24px 96px;
      overflow: auto;
    }
    dl,
    item-empty-message {
      grid-column: 1 / -1;
      margin: 0;
    }
    dt {
      color: var(--ink-second);
    }
    dd {
      block-size: 36px;
      margin: 0;
      font-size: 28px;
      font-weight: 650;
      line-height: 36px;
    }
    @media (max-width: 1023px) {
      :host {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }
    }
    @media (max-width: 719px) {
      :host {
        grid-template-columns: minmax(0, 1fr);
        gap: 12px;
        padding: 16px 12px 96px;
      }
    }
  `,
})
export class AccountListComponent {
  readonly totalBalance = input<number>();
  readonly accounts = input<readonly FinancialAccount[]>();
  readonly updateList = output();
  /**
   * True hides the list. After an account is inactivated, no false follows from here on success,
   * so the receiver has to end the loading state itself once the accounts are read.
   */
  readonly showLoading = output<boolean>();

  readonly #refusalOf = refusalTexts();
  readonly #service = inject(FinancialAccountsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  /**
   * Subtracting the flags as numbers puts true first. An inactive favorite compared with an active
   * account that is no favorite gives 1 - 0 = 1, so the active one leads. Favorites count just
   * between accounts of equal activity, and full ties keep the order of the input. toSorted
   * copies, which leaves the readonly input untouched.
   */
  protected readonly sorted = computed(() =>
    (this.accounts() ?? []).toSorted((a, b) => +b.active - +a.active || +b.favorite - +a.favorite),
  );

  protected onOpenTransactions(account: FinancialAccount): void {
    void this.#navigation.push('financial-transaction-page', { account });
  }

  protected async onOpenConciliation(account: FinancialAccount): Promise<void> {
    const result = await this.#navigation.openModal('ConciliationPage', { account }, LARGE);
    // The dialog may close without a result. The list is read again if the result names an
    // account.
    if (result?.accountId) this.updateList.emit();
  }

  protected async onUpdateAccount(account: FinancialAccount): Promise<void> {
    // Any truthy result counts as saved. No loading state is set here, as the form shows its own
    // while saving.
    if (await this.#navigation.openModal('AccountFormPage', { account }, MEDIUM_FORM)) this.updateList.emit();
  }

  protected setActive({ db_id }: FinancialAccount, active: boolean): Promise<void> {
    // Sends the key and the flag alone, not the possibly outdated rest of the card. The last
    // argument is true when inactivating, so the list then stays hidden until it is read again,
    // and false when activating.
    return this.#write(this.#service.updateAccount({ db_id: db_id!, active }), 'financial_account_not_saved', !active);
  }

  protected async onDeleteAccount(account: FinancialAccount): Promise<void> {
    // The name goes into the question so the user can see which account is meant. Nothing is sent
    // unless the deletion is confirmed.
    const question = { title: 'financial_account_delete', params: { name: account.name } };
    if (await this.#dialogs.confirmDeletion(question))
      await this.#write(this.#service.deleteAccount(account), 'financial_account_not_deleted');
  }

  /** With `untilRead`, the list stays hidden until it has been read again. */
  async #write(request: Observable<unknown>, failure: string, untilRead = false): Promise<void> {
    this.showLoading.emit(true);
    try {
      // Waits for the first value. A request that completes without one rejects as well, and is
      // then reported as a failure.
      await firstValueFrom(request);
      // Comes after the request has succeeded, so a refused change does not cause a new read.
      this.updateList.emit();
      if (!untilRead) this.showLoading.emit(false);
    } catch (error) {
      // Ends the loading state whatever untilRead says: no read follows a failure, so the list
      // would otherwise stay hidden.
      this.showLoading.emit(false);
      this.#notices.error(this.#refusalOf(error, failure), { duration: 5000 });
    }
  }
}
