import { Component, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import type { FieldTree } from '@angular/forms/signals';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { FinancialAccountsService } from '#financial/financial-accounts.service';
import { refusalOf } from '#financial/refusals';
import type { LinkedAccount } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

/** The agency's financial account on which a bank's movements are booked. */
@Component({
  selector: 'linked-account',
  imports: [SECTION_PARTS],
  template: `
    <picked-field
      [label]="'integration_linked_account' | translate"
      [text]="account()().value()?.name ?? ''"
      [loading]="choices.isLoading()"
      [holds]="account()"
      (pick)="selectAccount($event)"
    />
  `,
})
export class LinkedAccountComponent {
  readonly account = input.required<FieldTree<LinkedAccount | null>>();
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #accounts = inject(FinancialAccountsService);
  protected readonly choices = rxResource({ stream: () => this.#accounts.getAccounts() });

  protected async selectAccount(element: Element): Promise<void> {
    if (!this.choices.hasValue()) {
      this.#notices.error(refusalOf(this.choices.error(), 'financial_accounts_not_read'));
      return void this.choices.reload();
    }
    const { accounts } = this.choices.value();
    const options = { element, style: 'financial-accounts-popover' };
    const chosen = await this.#navigation.openPopover('TransactionAccountsComponent', { accounts }, options);
    // Everybody reads integrations; numbers and balances of accounts are for those who see the finances.
    if (chosen?.db_id) this.account()().value.set({ db_id: chosen.db_id, name: chosen.name });
  }
}
