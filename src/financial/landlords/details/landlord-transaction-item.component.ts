/*
 * Shows one account entry as a row with a round symbol, a title with its parts, an amount and a
 * menu button. The entry arrives as a signal input, and the symbol and texts are computed from it,
 * so they follow when the parent passes another entry. The component changes no data: a click on
 * the button hands the button element to the parent, which decides what opens there. The host has
 * no box of its own, so its children take part directly in the parent's layout.
 */
import { DecimalPipe } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { MoneyAmountComponent } from '../../inputs/money-amount.component';
import type { LandlordTransaction } from '../landlord-account';
import { entryTexts } from './entry-texts';

/**
 * Names of icon-font symbols. The two payout types have an empty name, which is falsy, so the
 * template falls through to the savings picture. A type that is missing here at run time gives
 * undefined and ends at the same picture. An entry with a status never gets this far, because the
 * template tests the status first and shows error_outline.
 */
const ICONS: Record<LandlordTransaction['transaction_type'], string> = {
  income: 'south_west',
  expense: 'north_east',
  invoice: 'receipt_long',
  onlending: '',
  onlending_beneficiary: '',
  management_fee: 'percent',
  first_management_fee: 'percent',
};

/** An entry in a landlord's account, with a menu of actions. */
@Component({
  selector: 'landlord-transaction-item',
  imports: [DecimalPipe, ListTextComponent, MoneyAmountComponent, TranslatePipe],
  template: `
    @let entry = transactionItem();
    <i class="icon kind" aria-hidden="true" [class.refused]="entry.status">
      @if (entry.status) {
        error_outline
      } @else if (icon()) {
        {{ icon() }}
      } @else {
        <img alt="" src="assets/icon/icon_savings.svg" />
      }
    </i>
    <div>
      <list-text [main]="texts().title" [more]="texts().more">
        @if (entry.nota_fiscal_key) {
          <small> · {{ 'nota_fiscal_title' | translate }}</small>
        }
      </list-text>
      @for (part of entry.parts; track $index) {
        <p [class.last-item]="$last">
          • {{ part.description }} <span>{{ part.value | number: '1.2-2' : locale() }}</span>
        </p>
      }
    </div>
    <money-amount [value]="entry.value" />
    <button
      #more
      type="button"
      class="icon-button"
      [attr.aria-label]="('actions' | translate) + ': ' + texts().title"
      (click)="menuOpened.emit(more)"
    >
      <i class="icon" aria-hidden="true">more_vert</i>
    </button>
  `,
  styles: `
    :host {
      display: contents;
    }
    .kind {
      flex: none;
      box-sizing: content-box;
      padding: 7px;
      border-radius: 50%;
      background: var(--chip);
      color: var(--brand);
      font-size: 18px;
    }
    .refused {
      background: var(--danger-ground);
      color: var(--danger);
    }
    div {
      flex: 1;
      min-inline-size: 0;
    }
    small,
    p {
      margin: 0;
      color: var(--ink-second);
      font-size: 0.86em;
      font-weight: 400;
      line-height: 18px;
    }
    p span {
      white-space: nowrap;
    }
    money-amount {
      font-weight: 550;
    }
    :host(.transactions-future) money-amount {
      font-style: italic;
    }
    :host(.transactions-future) .kind:not(.refused) {
      background: none;
      box-shadow: inset 0 0 0 1px var(--brand-third);
      color: var(--ink-quiet);
    }
    button {
      margin-inline: -8px -10px;
    }
    @media (max-width: 719px) {
      .kind:not(.refused) {
        display: none;
      }
      :host {
        font-size: 15px;
      }
      /* The month stands at the end. */
      list-text {
        --more-wrap: normal;
      }
    }
  `,
})
export class LandlordTransactionItemComponent {
  readonly transactionItem = input.required<LandlordTransaction>();
  /**
   * Carries the clicked button, which gives the parent an element to anchor a menu to.
   */
  readonly menuOpened = output<Element>();

  readonly #texts = inject(TranslateUtils);
  /**
   * The number pipe formats the parts' values with it: 1234.5 becomes 1,234.50 in English and
   * 1.234,50 in Brazilian Portuguese.
   */
  protected readonly locale = inject(TextsService).locale;
  protected readonly icon = computed(() => ICONS[this.transactionItem().transaction_type]);
  /**
   * The translation lookup is passed as a callback, so entryTexts can stay a plain function
   * without injection.
   */
  protected readonly texts = computed(() =>
    entryTexts(this.transactionItem(), (key) => this.#texts.getTranslation(key)),
  );
}
