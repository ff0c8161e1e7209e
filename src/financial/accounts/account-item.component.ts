/*
 * Draws one account as a card and reports what the user wants done with it, without changing the
 * account itself. The rights decide which controls appear: the menu needs the write right, the
 * footer the right to read the book. Menu entries carry the output they stand for, so a choice
 * leads straight to its event. The list component around the cards runs the actions.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { bankLine, type FinancialAccount } from '../financial-account';
import { FinancialRights } from '../financial-rights.service';
import { AccountAvatarComponent } from '../inputs/account-avatar.component';
import { MoneyAmountComponent } from '../inputs/money-amount.component';

@Component({
  selector: 'account-item',
  imports: [AccountAvatarComponent, MoneyAmountComponent, TranslatePipe],
  template: `
    @let shown = account();
    <header>
      <account-avatar [account]="shown" />
      <div>
        <h2>
          <span>{{ shown.name }}</span>
          @if (shown.favorite) {
            <i class="icon" role="img" [attr.aria-label]="'favorite' | translate">star</i>
          }
        </h2>
        <p>{{ bankLine(shown) || (shown.account_type | translate) }}</p>
      </div>
      @if (mayWrite()) {
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="('actions' | translate) + ': ' + shown.name"
          (click)="showMenu($event)"
        >
          <i class="icon" aria-hidden="true">more_vert</i>
        </button>
      }
    </header>
    <div class="balance">
      <money-amount plain [value]="shown.balance" />
      @if (!shown.active) {
        <small>{{ 'financial_account_inactive' | translate }}</small>
      } @else if (shown.has_integration) {
        <small class="linked">{{ 'financial_account_linked' | translate }}</small>
      }
    </div>
    @if (readsBook()) {
      <footer>
        <button type="button" (click)="openTransactions.emit()">
          <i class="icon" aria-hidden="true">list_alt</i>{{ 'financial_transactions' | translate }}
        </button>
        @if (seesBalances()) {
          <button type="button" (click)="openConciliation.emit()">
            <i class="icon" aria-hidden="true">rule</i>{{ 'conciliation' | translate }}
          </button>
        }
      </footer>
    }
  `,
  styleUrl: './account-item.component.css',
  host: {
    class: 'card',
    role: 'group',
    '[attr.aria-label]': 'account().name',
    '[class.inactive]': '!account().active',
  },
})
export class AccountItemComponent {
  readonly account = input.required<FinancialAccount>();
  /**
   * The four outputs with an account are reached through the menu. The two openers below carry
   * nothing, as the list already knows which card it bound them to.
   */
  readonly deleteAccount = output<FinancialAccount>();
  readonly inactiveAccount = output<FinancialAccount>();
  readonly reactiveAccount = output<FinancialAccount>();
  readonly updateAccount = output<FinancialAccount>();
  readonly openTransactions = output();
  readonly openConciliation = output();

  readonly #navigation = inject(Navigation);
  readonly #rights = inject(FinancialRights);
  /**
   * Lets the template call the imported function. If it gives an empty text, the card shows the
   * translated account type instead.
   */
  protected readonly bankLine = bankLine;
  /**
   * Without this right the menu button is absent, so showMenu can't be started from the card.
   */
  protected readonly mayWrite = computed(() => this.#rights.mayWrite('accounts_and_banks'));
  protected readonly readsBook = computed(() => this.#rights.mayRead());
  /**
   * Works within readsBook: the conciliation button sits inside the footer, so it needs both
   * rights, while the button for transactions needs the first alone.
   */
  protected readonly seesBalances = computed(() => this.#rights.seesBalances());

  protected async showMenu(event: Event): Promise<void> {
    // The middle entry depends on the state of the account: an active one can be inactivated, an
    // inactive one activated. Deleting is listed in either case, but is disabled without the right
    // to delete.
    const items = [
      { name: 'edit', icon: 'edit', enabled: true, tells: this.updateAccount },
      this.account().active
        ? { name: 'inactivate', icon: 'block', enabled: true, tells: this.inactiveAccount }
        : { name: 'activate', icon: 'restart_alt', enabled: true, tells: this.reactiveAccount },
      {
        name: 'delete',
        icon: 'delete',
        enabled: this.#rights.mayDelete('accounts_and_banks'),
        tells: this.deleteAccount,
      },
    ];
    // The popover gives back the chosen entry, whose `tells` is the output to fire. Closing it
    // without a choice gives undefined and emits nothing. The account is read after the wait, so
    // the event carries the value the card holds at that moment.
    (await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event }))?.tells.emit(this.account());
  }
}
