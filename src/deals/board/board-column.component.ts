import { Component, computed, ElementRef, inject, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import type { Deal } from '../deal';
import type { DealBoardFilter, DealBoardSearch } from '../deal-board';
import { DealItemCardComponent } from '../inputs/deal-item-card.component';
import type { BoardColumn } from './board-column';
import { BoardFiguresComponent } from './board-figures.component';
import type { CardDrop } from './card-drag.directive';
import { followerOf } from './card-places';

/** Inputs that all cards of a board share. */
export interface CardSetting {
  pipelineType: string;
  loggedUserId: string;
  dealFilterParams: DealBoardFilter;
  dealSearchParams: DealBoardSearch;
  mayChange: (deal: Deal) => boolean;
}

/** An arrow key on a card: with Shift it moves the card, without it the focus. */
export interface CardStep {
  deal: Deal;
  columns: number;
  rows: number;
  carries: boolean;
}

const ARROWS: Record<string, [columns: number, rows: number]> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
};

/** A stage with its title, its figures and the visible cards. */
@Component({
  selector: 'board-column',
  imports: [BoardFiguresComponent, DealItemCardComponent, ListRowDirective, LongListComponent, TranslatePipe],
  templateUrl: './board-column.component.html',
  styleUrl: './board-column.component.css',
  host: { '[id]': 'column().key', '[class.other-deals]': 'column().isOtherDeals' },
})
export class BoardColumnComponent {
  readonly column = input.required<BoardColumn>();
  readonly setting = input.required<CardSetting>();
  /** A translated text. */
  readonly name = input.required<string>();
  /** The position of the dragged card, in any column. */
  readonly over = input<CardDrop>();
  /** The deal of the dragged card. */
  readonly carried = input<Deal>();
  readonly opened = output<Deal>();
  readonly stepped = output<CardStep>();
  /** Emits when the user wants to choose another stage for a deal. */
  readonly moveAsked = output<{ deal: Deal; event: Event }>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly list = viewChild.required<LongListComponent<Deal>>(LongListComponent);

  protected readonly cards = computed(() => this.setting().pipelineType === 'cards');
  /** The gap for the dragged card; none at its own position. */
  protected readonly gap = computed(() => {
    const [over, deal, column] = [this.over(), this.carried(), this.column()];
    if (!deal || over?.stage !== column.key) return undefined;
    const before = followerOf(column.list.rows(), deal, over.before)?.db_key;
    const stays = column.find(deal.db_key) && column.after(deal.db_key)?.db_key === before;
    return stays ? undefined : { before, height: over.height };
  });

  constructor() {
    // Listen before the list does, which uses the arrow keys for its focus.
    this.#host.addEventListener('keydown', (key) => this.#step(key), true);
  }

  takeFocus(key: string): void {
    this.#host.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    this.list().focusRow(key);
  }

  protected mayMove(deal: Deal): boolean {
    return !this.column().isOtherDeals && deal.status === 'in progress' && this.setting().mayChange(deal);
  }

  #step(event: KeyboardEvent): void {
    const [columns, rows] = ARROWS[event.key] ?? [0, 0];
    const deal = this.list().view.itemOf(event.target)?.row;
    const carries = event.shiftKey;
    if (!deal || event.altKey || event.ctrlKey || event.metaKey || !(columns || (rows && carries))) return;
    event.preventDefault();
    event.stopPropagation();
    if (!carries || this.mayMove(deal)) this.stepped.emit({ deal, columns, rows, carries });
  }
}
