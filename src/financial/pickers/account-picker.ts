import { inject, type Signal } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { FinancialAccount } from '../financial-account';

/**
 * Returns a function that lets the user choose one of the accounts, in a popover at the element. If they haven't been
 * read, it reads them again instead.
 */
export function accountPicker(
  accounts: Signal<readonly FinancialAccount[] | undefined>,
  choices?: { reload(): boolean },
): (element: Element) => Promise<FinancialAccount | undefined> {
  const navigation = inject(Navigation);
  return async (element) => {
    const offered = accounts();
    if (offered) return navigation.openPopover('TransactionAccountsComponent', { accounts: offered }, { element });
    choices?.reload();
    return undefined;
  };
}
