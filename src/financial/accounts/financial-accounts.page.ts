import { Component, computed, inject } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { MEDIUM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { FinancialAccountsService } from '../financial-accounts.service';
import { FinancialRights } from '../financial-rights.service';
import { refusalOf } from '../refusals';
import { AccountListComponent } from './account-list.component';

/** The agency's accounts and their balances. */
@Component({
  selector: 'financial-accounts-page',
  imports: [AccountListComponent, AddButtonComponent, PageHeaderComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    <page-header [title]="'financial_accounts' | translate">
      <add-button [options]="additions()" (chosen)="createAccount()" />
    </page-header>
    @if (accountsList.error(); as error) {
      <reading-note [failure]="refusalOf(error, 'financial_accounts_not_read')" (again)="accountsList.reload()" />
    } @else {
      <account-list
        [totalBalance]="accountsList.value()?.total_balance"
        [accounts]="accountsList.value()?.accounts"
        [attr.aria-busy]="accountsList.isLoading()"
        (updateList)="accountsList.reload()"
      />
    }
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      flex-direction: column;
      block-size: 100%;
      background: var(--ground);
    }
    reading-note {
      flex: 1;
    }
  `,
})
export class FinancialAccountsPage {
  readonly #service = inject(FinancialAccountsService);
  readonly #navigation = inject(Navigation);
  readonly #rights = inject(FinancialRights);

  protected readonly refusalOf = refusalOf;
  protected readonly accountsList = rxResource({ stream: () => this.#service.getAccounts(true) });
  protected readonly additions = computed(() =>
    this.#rights.mayWrite('accounts_and_banks') ? [{ name: 'transaction_account', icon: 'add' }] : [],
  );

  constructor() {
    inject(Screen)
      .shownAgain.pipe(takeUntilDestroyed())
      .subscribe(() => this.accountsList.reload());
  }

  protected async createAccount(): Promise<void> {
    if (await this.#navigation.openModal('AccountFormPage', {}, MEDIUM_FORM)) this.accountsList.reload();
  }
}
