import { DecimalPipe } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import type { Figures } from './board-column';

/** Count and sum of deals: "28 deals · $1,200.00". */
@Component({
  selector: 'board-figures',
  imports: [DecimalPipe, TranslatePipe, ValueFormatPipe],
  template: `
    @if (figures(); as shown) {
      {{ counted() ? (shown.count | number: '' : locale()) : '' }}
      <span [class.counted]="counted()">{{ label() | translate }}</span>
      @if (shown.total) {
        · {{ kind() === 'board' ? ('total_value' | translate) + ': ' : '' }}{{ shown.total | valueFormat: 'currency' }}
      }
    }
  `,
  styles: `
    :host {
      display: block;
      min-block-size: 1lh;
      overflow: hidden;
      color: var(--ink-second);
      font-variant-numeric: tabular-nums;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .counted {
      text-transform: lowercase;
    }
  `,
})
export class BoardFiguresComponent {
  readonly figures = input.required<Figures | undefined>();
  readonly cards = input(false);
  /**
   * Figures of a stage, of deals in other groups, or of the whole board: "board" in its head, "totals" below a stage.
   */
  readonly kind = input<'stage' | 'others' | 'board' | 'totals'>('stage');

  protected readonly locale = inject(TextsService).locale;
  /** Without deals, a text says so instead of the count, except in the totals. */
  protected readonly counted = computed(() => !!this.figures()?.count || this.kind() === 'totals');
  protected readonly label = computed(() => {
    const count = this.figures()?.count ?? 0;
    const [one, several] = this.cards() ? (['card', 'cards'] as const) : (['deal', 'deals'] as const);
    if (!this.counted()) return `board_no_${several}`;
    const word = count > 1 ? several : one;
    if (this.kind() === 'totals') return `${this.cards() ? 'deal_' : ''}${word}_total`;
    return this.kind() === 'others' && count > 1 ? `board_found_${several}` : word;
  });
}
