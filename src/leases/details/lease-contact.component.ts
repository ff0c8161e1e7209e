/*
 * Shows one group of people from a lease in a card with a translated heading. The three lists are
 * separate inputs because their rows differ: beneficiaries carry their share and payment details,
 * tenants nothing more, and owners a link to their account. A parent binds the list it needs, and
 * the others stay empty and add no rows. Rows are tracked by position, so the same person may
 * appear twice.
 */
import { DecimalPipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { PartyRowComponent } from '../inputs/cards/party-row.component';
import type { LeaseBeneficiary, LeaseOwner, LeaseTenant } from '../lease';

/** The tenants, the owners or the beneficiaries of a lease. */
@Component({
  selector: 'lease-contact',
  imports: [DecimalPipe, DetailsCardComponent, PartyRowComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    <details-card [heading]="leaseContactType() | translate">
      <div class="rows">
        @for (payee of leaseBeneficiaries(); track $index) {
          <party-row whole [party]="payee" [hasOnlend]="!!(payee.bank_data?.bank_name || payee.split_pix?.pix_key)">
            <small>
              {{ payee.percent | number: '' : locale() }}% {{ 'of_participation' | translate }}
              @if (payee.bank_data?.bank_name) {
                <br />{{ 'bank_account' | translate }}: {{ payee.bank_data?.bank_name }} ({{
                  payee.bank_data?.account
                }})
              }
              @if (payee.split_pix?.pix_key; as key) {
                <br />{{ 'pix_key' | translate }}: {{ payee.split_pix?.pix_key_type | translateKnown }} {{ key }}
              }
            </small>
          </party-row>
        }
        @for (tenant of leaseTenants(); track $index) {
          <party-row whole [party]="tenant" />
        }
        @for (owner of leasePropertyOwners(); track $index) {
          <party-row [party]="owner">
            @if (owner.landlord_account_id; as account) {
              <button type="button" class="text-link capitals" (click)="showLandlordAccount(account)">
                {{ 'see_landlord_account' | translate }}
              </button>
            }
          </party-row>
        }
      </div>
    </details-card>
  `,
  styleUrl: '../inputs/cards/cards.css',
  styles: `
    .rows {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(300px, 100%), 1fr));
    }
    .text-link {
      min-block-size: var(--button);
      margin-inline-start: 48px;
      font-weight: 650;
    }
  `,
})
export class LeaseContactComponent {
  /** The translation key of the heading. */
  readonly leaseContactType = input.required<string>();
  /**
   * A bank name or a Pix key is enough to mark a payee for onlending, and each adds its own line
   * under the share. The share is formatted in the user's locale with at most three decimals, so
   * 33.3333 shows as 33.333 in English.
   */
  readonly leaseBeneficiaries = input<readonly LeaseBeneficiary[]>([]);
  readonly leaseTenants = input<readonly LeaseTenant[]>([]);
  /**
   * Only owners with a `landlord_account_id` get the button that opens their account.
   */
  readonly leasePropertyOwners = input<readonly LeaseOwner[]>([]);

  readonly #navigation = inject(Navigation);
  protected readonly locale = inject(TextsService).locale;

  protected async showLandlordAccount(landlordAccountId: string): Promise<void> {
    // The page is pushed only after `makeRoom` has resolved to a truthy value; otherwise the user
    // stays here. The order matters, because the push must not start before that answer.
    if (await this.#navigation.makeRoom())
      await this.#navigation.push('financial-landlord-page', { landlordAccountId });
  }
}
