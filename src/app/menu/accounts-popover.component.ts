/*
 * Shows the agencies it is given as buttons and closes its screen with the chosen one. It doesn't
 * change the account itself: that is left to whoever opened it and receives the result.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { accountName } from '#app/root/choose-account';
import { Screen } from '#core/navigation/screen';
import type { AgencyAccount } from '#core/user/user-profile';

/** Lets the user choose one of their agencies. */
@Component({
  selector: 'accounts-popover',
  imports: [TranslatePipe],
  template: `
    <ul>
      @for (account of accounts(); track account.database) {
        <li>
          <button type="button" (click)="selectAccount(account)">
            <i class="icon" aria-hidden="true">group</i>
            <span>{{ accountName(account) }}</span>
          </button>
        </li>
      } @empty {
        <li class="none">{{ 'agencies_after_sign_in' | translate }}</li>
      }
    </ul>
  `,
  styles: `
    ul {
      inline-size: 285px;
      max-inline-size: 100%;
      max-block-size: 300px;
      margin: 0;
      padding: 8px;
      overflow: hidden auto;
      list-style: none;
    }
    .none {
      padding: 8px 12px;
      color: var(--ink-second);
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      inline-size: 100%;
      min-block-size: 44px;
      padding: 0 12px;
      border-radius: var(--corner);
      text-align: start;
    }
    button:hover {
      background: var(--field);
    }
    .icon {
      color: var(--ink-quiet);
    }
  `,
})
export class AccountsPopoverComponent {
  /**
   * May be empty, in which case the list shows a hint instead. Rows are tracked by `database`, so
   * each account needs a different one.
   */
  readonly accounts = input.required<readonly AgencyAccount[]>();
  /**
   * The type argument is the type of the result that `close` hands back.
   */
  readonly screen = inject<Screen<AgencyAccount>>(Screen);
  /**
   * Templates reach only members of the class, so the imported function needs a field.
   */
  protected readonly accountName = accountName;

  protected selectAccount(account: AgencyAccount): void {
    this.screen.close(account);
  }
}
