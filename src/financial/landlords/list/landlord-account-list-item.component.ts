/*
 * Renders one landlord account as the content of a list row: image, name, balance if there is one,
 * and an arrow.
 */
import { Component, input } from '@angular/core';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { MoneyAmountComponent } from '../../inputs/money-amount.component';
import type { LandlordAccount } from '../landlord-account';

/**
 * The host has display: contents and so makes no box of its own; its children take part directly
 * in the layout of the surrounding row. The balance is tested by type and not by truth, so a
 * balance of 0 is shown and a missing one is left out. An empty name gives '?' as the letter of
 * the image.
 */
@Component({
  selector: 'landlord-account-list-item',
  imports: [ListTextComponent, MoneyAmountComponent, ProfileImageComponent],
  template: `
    @let account = landlordAccount();
    <profile-image
      classCss="image-contact"
      [profileImageUrl]="account.contact_profile_image"
      [letterProfileImage]="account.contact_name || '?'"
    />
    <list-text [main]="account.contact_name" />
    @if (typeof account.balance === 'number') {
      <money-amount [value]="account.balance" />
    }
    <i class="icon" aria-hidden="true">keyboard_arrow_right</i>
  `,
  styles: `
    :host {
      display: contents;
    }
    money-amount {
      color: var(--ink-quiet);
    }
    money-amount:is(.positive, .negative) {
      font-weight: 550;
    }
    .icon {
      margin-inline: -8px;
      color: var(--ink-quiet);
    }
  `,
})
export class LandlordAccountListItemComponent {
  readonly landlordAccount = input.required<LandlordAccount>();
}
