/*
 * Shows a bank's logo in a small square, or an icon for the account type if there is no logo or it
 * fails to load. It is hidden from screen readers.
 */
import { Component, computed, input, linkedSignal } from '@angular/core';
import type { FinancialAccount } from '../financial-account';
import type { FinancialAccountTypeEnum } from '../financial-enums';

const ICONS: Record<FinancialAccountTypeEnum, string> = {
  others: 'account_balance_wallet',
  checking_account: 'account_balance',
  digital_account: 'smartphone',
  savings_and_investments: 'savings',
};

/** The logo of the account's bank, or an icon for the account type. */
@Component({
  selector: 'account-avatar',
  template: `
    @if (logo(); as address) {
      <img alt="" [src]="address" (error)="logo.set(undefined)" />
    } @else {
      <i class="icon">{{ icon() }}</i>
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: none;
      place-items: center;
      inline-size: 36px;
      block-size: 36px;
      overflow: hidden;
      border-radius: var(--corner);
      background: var(--chip);
      color: var(--brand);
    }
  `,
  host: { 'aria-hidden': 'true' },
})
export class AccountAvatarComponent {
  readonly account = input.required<Pick<FinancialAccount, 'account_type' | 'bank'>>();
  /**
   * Writable so that a failed image can clear it and bring up the icon; a new account sets it
   * again.
   */
  protected readonly logo = linkedSignal(() => this.account().bank?.logo_url);
  /**
   * An account type missing from the table gets the general icon.
   */
  protected readonly icon = computed(() => ICONS[this.account().account_type] ?? ICONS.others);
}
