/*
 * Shows the financial accounts with their total, and lets users with the right to write add one. A
 * single resource reads the list, and what the template shows is derived from it and from the
 * user's rights. The list reads anew when it asks for it, on a retry from the note, after the
 * account form and when the screen is shown again. While there is nothing to show, the list is
 * hidden by a style and not removed, so its outputs keep working.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { MEDIUM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { RequestError } from '#core/requests/request-error';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { noticeComplaints } from '#widgets/forms/notice-complaints';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { FinancialAccountList } from '../financial-account';
import { FinancialAccountsService } from '../financial-accounts.service';
import { FinancialRights } from '../financial-rights.service';
import { refusalTexts } from '../refusals';
import { AccountListComponent } from './account-list.component';

/** The agency's accounts and their balances. */
@Component({
  selector: 'financial-accounts-page',
  imports: [AccountListComponent, AddButtonComponent, PageHeaderComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    <page-header [title]="'financial_accounts' | translate">
      <add-button [options]="additions()" (chosen)="createAccount()" />
    </page-header>
    @let list = accountsList();
    @if (loader() || !list) {
      <reading-note [failure]="loader() ? '' : failure()" (again)="reading.reload()" />
    }
    <account-list
      [class.hidden-list]="loader() || !list"
      [totalBalance]="list?.total_balance"
      [accounts]="list?.accounts"
      (updateList)="reading.reload()"
      (showLoading)="loader.set($event)"
    />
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
    .hidden-list {
      display: none;
    }
  `,
})
export class FinancialAccountsPage {
  readonly #refusalOf = refusalTexts();
  readonly #service = inject(FinancialAccountsService);
  readonly #navigation = inject(Navigation);
  readonly #rights = inject(FinancialRights);

  protected readonly reading = rxResource({ stream: () => this.#service.getAccounts(true) });
  /** Also true while an action runs. */
  protected readonly loader = linkedSignal(() => this.reading.isLoading());
  /** Keeps the last list if it can't be read again. */
  readonly #lastList = linkedSignal<FinancialAccountList | undefined, FinancialAccountList | undefined>({
    // Reading value() of a resource in its error state throws, so hasValue() has to be asked
    // first.
    source: () => (this.reading.hasValue() ? this.reading.value() : undefined),
    // If list A was read and the next reading fails, the source becomes undefined and A stays.
    // Before the first success there is nothing to keep, so the result is undefined.
    computation: (list, before) => list ?? before?.value,
  });
  readonly #refused = computed(() => this.#rights.lacks('accounts_and_banks'));
  /**
   * A missing right hides the list at once, even though #lastList still holds it.
   */
  protected readonly accountsList = computed(() => (this.#refused() ? undefined : this.#lastList()));
  /**
   * An empty text means no failure. A missing right and a 403 from the server give the same key,
   * which the constructor compares, so change it in both places.
   */
  protected readonly failure = computed(() => {
    const error = this.reading.error();
    if (this.#refused() || (error && RequestError.from(error).status === 403)) return 'not_permitted';
    return error ? this.#refusalOf(error, 'financial_accounts_not_read') : '';
  });
  protected readonly additions = computed(() =>
    this.#rights.mayWrite('accounts_and_banks') ? [{ name: 'transaction_account', icon: 'add' }] : [],
  );

  constructor() {
    inject(Screen)
      .shownAgain.pipe(takeUntilDestroyed())
      .subscribe(() => this.reading.reload());
    // Only a refusal is passed on here. Other failures appear in the reading note, and only while
    // there is no earlier list to show.
    noticeComplaints(
      () => ({ text: this.failure() === 'not_permitted' ? this.failure() : '', count: 0 }),
      this.reading.isLoading,
    );
  }

  protected async createAccount(): Promise<void> {
    // A form closed without a result leaves the list as it is.
    if (await this.#navigation.openModal('AccountFormPage', {}, MEDIUM_FORM)) this.reading.reload();
  }
}
