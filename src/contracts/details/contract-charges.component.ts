/*
 * Shows what a contract charges, read-only, in cards: the description, the additional items and
 * the terms of payment. The contract comes in through one input, and the template derives
 * everything else from it. A sale has no description card and gets another heading on the last
 * one. The items are tracked by position, since new ones have no `db_id`. The host has `display:
 * contents`, so the cards take part directly in the layout of the surrounding element.
 */
import { DecimalPipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { ItemRowComponent } from '#leases/inputs/cards/item-row.component';
import { TermLineComponent } from '#leases/inputs/cards/term-line.component';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import type { Contract } from '../contract';

/** The description, the additional items and the payment method. */
@Component({
  selector: 'contract-charges',
  imports: [DecimalPipe, DetailsCardComponent, ItemRowComponent, SafeHtmlPipe, TermLineComponent, TranslatePipe],
  template: `
    @let shown = contract();
    @let sale = shown.contract_type === 'sale';
    @if (!sale) {
      <details-card [heading]="'contrat_invoice_item_description' | translate">
        <div class="nothing description" [innerHTML]="shown.description | safeHtml"></div>
      </details-card>
    }
    <details-card [heading]="'invoice_items' | translate">
      <div [class.rows]="shown.items.length">
        @for (item of shown.items; track $index) {
          <item-row [description]="item.description" [value]="item.value">
            <div class="columns">
              <term-line [on]="item.recurrent" [text]="'contract_item_recurrent' | translate">
                @if (item.recurrent) {
                  {{ item.repeat_index }}/{{ item.repeat_total }}
                }
              </term-line>
              <term-line [on]="item.until_due_date" [text]="'contract_item_until_due_date' | translate" />
            </div>
          </item-row>
        } @empty {
          <p class="nothing">
            <i class="icon" aria-hidden="true">sentiment_very_dissatisfied</i
            >{{ 'message_empty_contract_invoice_items' | translate }}
          </p>
        }
      </div>
    </details-card>
    <details-card [heading]="(sale ? 'taxes_and_charges' : 'charges') | translate">
      <div class="columns">
        <div>
          <term-line [on]="!!shown.receipt_method" [text]="'contract_receipt_method' | translate">
            @if (shown.receipt_method) {
              {{ 'contract_item_receipt_method_' + shown.receipt_method | translate }}
            }
          </term-line>
          <term-line [on]="shown.include_in_dimob" [text]="'contract_dimob' | translate" />
          <term-line [on]="shown.nota_fiscal" [text]="'contract_nota_fiscal' | translate" />
        </div>
        <div>
          <term-line [on]="shown.fine_charge" [text]="'contract_fine_charge' | translate">
            {{ shown.fine_percent_late_payment | number: '1.0-4' : locale() }}%
          </term-line>
          <term-line [on]="shown.interest_charge" [text]="'contract_interest_charge' | translate">
            {{ shown.interest_percent_late_payment | number: '1.0-4' : locale() }}%
          </term-line>
          @if (shown.send_nota_fiscal_in_invoice_create) {
            <term-line [text]="'send_with_invoice' | translate" />
          }
        </div>
      </div>
    </details-card>
  `,
  styleUrl: '../../leases/inputs/cards/cards.css',
  styles: `
    :host {
      display: contents;
    }
    .description {
      color: inherit;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
})
export class ContractChargesComponent {
  /**
   * Must be bound by the parent, as reading a required input without a value throws. The template
   * reads `items.length` unchecked, so the contract needs its list of items, even if empty, as in
   * the defaults of `fillContract`.
   */
  readonly contract = input.required<Contract>();

  /**
   * Passed to the `number` pipe for the fine and the interest, whose format "1.0-4" shows up to
   * four decimals and no padding: 2 stays "2", and 0.03333 is rounded to four decimals. Angular
   * needs the locale's data to be registered, or the pipe throws.
   */
  protected readonly locale = inject(TextsService).locale;
}
