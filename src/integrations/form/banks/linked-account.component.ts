import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { FieldTree } from '@angular/forms/signals';
import { catchError, map, of } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { FinancialAccountsService } from '#financial/financial-accounts.service';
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
      [loading]="!accounts()"
      [holds]="account()"
      (pick)="selectAccount($event)"
    />
  `,
})
export class LinkedAccountComponent {
  readonly account = input.required<FieldTree<LinkedAccount | null>>();
  readonly #navigation = inject(Navigation);
  protected readonly accounts = toSignal(
    inject(FinancialAccountsService)
      .getAccounts()
      .pipe(
        map(({ accounts }) => accounts),
        catchError(() => of([])),
      ),
  );

  protected async selectAccount(element: Element): Promise<void> {
    const options = { element, style: 'financial-accounts-popover' };
    const chosen = await this.#navigation.openPopover(
      'TransactionAccountsComponent',
      { accounts: this.accounts()! },
      options,
    );
    // Everybody reads integrations; numbers and balances of accounts are for those who see the finances.
    if (chosen?.db_id) this.account()().value.set({ db_id: chosen.db_id, name: chosen.name });
  }
}
