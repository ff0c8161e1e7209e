/*
 * Shows the name and balance of the opened landlord account and passes the user's wishes on to the
 * parent. It changes no data itself: values come in through inputs, and each button or menu choice
 * leaves as an output event. While the balance is undefined, the filter, print and menu buttons
 * are absent, and the balance row is hidden but keeps its place.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { MoneyAmountComponent } from '../../inputs/money-amount.component';

/** The landlord, the balance and the actions of an account. */
@Component({
  selector: 'landlord-account-details-header',
  imports: [MoneyAmountComponent, TranslatePipe],
  template: `
    <header>
      <button type="button" class="icon-button" [attr.aria-label]="'back' | translate" (click)="closeDetails.emit()">
        <i class="icon" aria-hidden="true">arrow_back</i>
      </button>
      <h2>{{ contactName() }}</h2>
      @if (balance() !== undefined) {
        <button
          type="button"
          class="icon-button"
          [title]="'filter' | translate"
          [attr.aria-label]="'filter' | translate"
          (click)="openFilter.emit()"
        >
          <i class="icon" aria-hidden="true">filter_list</i>
        </button>
        <button
          type="button"
          class="icon-button"
          [title]="'landlord_onlending_receipt' | translate"
          [attr.aria-label]="'landlord_onlending_receipt' | translate"
          (click)="onlendingReport.emit()"
        >
          <i class="icon" aria-hidden="true">print</i>
        </button>
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="'actions' | translate"
          (click)="showSubmenu($event)"
        >
          <i class="icon" aria-hidden="true">more_vert</i>
        </button>
        <ng-content />
      }
    </header>
    <div class="balance" [class.waiting]="balance() === undefined">
      <p>{{ 'balance_available' | translate }}</p>
      <money-amount class="sum" [value]="balance()" />
    </div>
  `,
  styles: `
    header,
    .balance {
      display: flex;
      align-items: center;
      gap: 4px;
      min-block-size: 56px;
      padding-inline: 8px 16px;
    }
    h2 {
      flex: 1;
      margin: 0 4px;
      overflow: hidden;
      font-size: 17px;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .balance {
      gap: 16px;
      min-block-size: 68px;
      padding: 8px 16px;
      border-block: 1px solid var(--line);
      background: var(--ground);
    }
    p {
      flex: 1;
      margin: 0;
      color: var(--ink-second);
    }
    .sum {
      font-size: 22px;
      font-weight: 650;
    }
    .waiting > * {
      visibility: hidden;
    }
    @media (max-width: 1023px) {
      header {
        gap: 0;
        padding-inline: 4px;
        background: var(--brand);
        color: var(--on-brand);
      }
      .icon-button {
        color: inherit;
      }
      .icon-button:hover {
        background: none;
      }
    }
    @media (max-width: 719px) {
      .balance {
        gap: 10px;
        font-size: 13px;
        line-height: 17px;
      }
      .sum {
        font-size: 18px;
      }
    }
  `,
})
export class LandlordAccountDetailsHeaderComponent {
  /**
   * Doesn't depend on the balance, so the heading can show the name while the account is still
   * loading.
   */
  readonly contactName = input<string>();
  /** Undefined while loading. */
  readonly balance = input<number>();
  /**
   * Adds the payout item to the menu. It is false unless the parent sets it, so payouts have to be
   * allowed expressly.
   */
  readonly mayPay = input(false);
  readonly showContact = output();
  /**
   * Comes from the back button, which is there even while the balance is loading.
   */
  readonly closeDetails = output();
  /**
   * Emitted from the menu only, and only if mayPay was true when the menu was opened.
   */
  readonly onlending = output();
  /**
   * Has two sources, the print button and the menu item, so both lead to the same handler in the
   * parent.
   */
  readonly onlendingReport = output();
  readonly openFilter = output();

  readonly #navigation = inject(Navigation);

  /**
   * Each item carries in asks the output that it fires, so no mapping from names to events is
   * needed. A new item must bring its own asks.
   */
  protected async showSubmenu(event: Event): Promise<void> {
    // Built afresh at each opening, so a change of mayPay shows the next time the menu is opened,
    // not in one that is already open.
    const items = [
      ...(this.mayPay() ? [{ name: 'to_onlending', icon: 'savings', asks: this.onlending }] : []),
      { name: 'go_to_contact', icon: 'person', asks: this.showContact },
      { name: 'landlord_onlending_receipt', icon: 'print', asks: this.onlendingReport },
    ].map((item) => ({ ...item, enabled: true }));
    // The popover resolves to the picked item. If it is closed without a choice there is no item,
    // and nothing is emitted.
    (
      await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event, style: 'popover-default' })
    )?.asks.emit();
  }
}
