/*
 * Lets the user pick one financial account from those the opener passes in. The component loads
 * nothing itself: it shows each account with its avatar, name and a second line, and closes the
 * screen with the account that was chosen. If the list is empty, a text says so.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';
import { bankLine, type FinancialAccount } from '../financial-account';
import { AccountAvatarComponent } from '../inputs/account-avatar.component';

@Component({
  selector: 'transaction-accounts',
  imports: [AccountAvatarComponent, ChoiceListComponent, ListTextComponent, TranslatePipe],
  template: `
    <h2 class="visually-hidden">{{ 'financial_accounts' | translate }}</h2>
    <choice-list
      [items]="accounts()"
      [stateOf]="stateOf"
      [attr.aria-label]="'financial_accounts' | translate"
      (chosen)="screen.close($event)"
    >
      <ng-template let-account>
        <account-avatar [account]="account" />
        <list-text
          [main]="account.name"
          [more]="account.active === false ? ('inactive' | translate) : bankLine(account)"
        />
      </ng-template>
    </choice-list>
    @if (!accounts().length) {
      <p>{{ 'financial_accounts_none' | translate }}</p>
    }
  `,
  styleUrl: './picker.css',
  styles: `
    :host {
      inline-size: min(340px, 100vw - 16px);
    }
    p {
      margin: 0 20px 16px;
      color: var(--ink-second);
    }
  `,
})
export class TransactionAccountsComponent {
  readonly accounts = input.required<readonly FinancialAccount[]>();
  /**
   * The chosen account object itself is the result of the screen, so the opener gets what it
   * passed in and not just a key.
   */
  readonly screen = inject<Screen<FinancialAccount>>(Screen);
  /**
   * Templates reach only members of the class, so the imported function is made one. It gives the
   * second line unless active is exactly false; an account without that field is shown like an
   * active one.
   */
  protected readonly bankLine = bankLine;
  protected readonly stateOf = ({ name }: FinancialAccount): ChoiceState => ({ name });
}
