/*
 * Draws a card for bank accounts and a card for Pix keys, each only if its input is set. The
 * template does all the work, and the class just declares the two inputs, so either card can be
 * used without the other.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { BankAccountEntry, PixKey } from '../../contact';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { LabelledValueComponent } from '#widgets/details/labelled-value.component';
import { ValueListComponent } from '#widgets/details/value-list.component';

/** The bank accounts or the Pix keys of a contact. */
@Component({
  selector: 'contact-banks',
  imports: [DetailsCardComponent, LabelledValueComponent, TranslatePipe, ValueListComponent],
  template: `
    @if (bankData(); as accounts) {
      <details-card [heading]="'bank_accounts' | translate">
        <dl valueList>
          @for (account of accounts; track $index) {
            <div [label]="account.bank_name">
              @if (account.agency) {
                <span>{{ 'agency' | translate }}: {{ account.agency }}</span>
              }
              @if (account.account) {
                <span>{{ account.account_type || 'checking_account' | translate }}: {{ account.account }}</span>
              }
              <span>{{ account.notes }}</span>
            </div>
          }
        </dl>
      </details-card>
    }
    @if (pix(); as keys) {
      <details-card [heading]="'pix_keys' | translate">
        <dl valueList>
          @for (key of keys; track $index) {
            <div [label]="key.pix_key_type | translate">{{ key.pix_key }}</div>
          }
        </dl>
      </details-card>
    }
  `,
  styles: `
    span {
      display: block;
    }
  `,
})
export class ContactBanksComponent {
  /**
   * Leave this undefined to hide the card: an empty array counts as set and would draw a heading
   * with no rows. An account without a type is labelled as a checking account.
   */
  readonly bankData = input<readonly BankAccountEntry[]>();
  /**
   * The same rule holds here. Rows are tracked by position, so the keys need no id.
   */
  readonly pix = input<readonly PixKey[]>();
}
