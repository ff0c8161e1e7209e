/*
 * Turns what the user does to a card (dropping it, choosing a stage in a popover, pressing arrow
 * keys) into calls of `moveDeal` on the injected `BoardDeals`, which holds the columns and reverts
 * refused moves. On desktop all columns are shown, elsewhere just the active one. `moveDeal`
 * changes the rows before it returns its promise, so the code after a call can read the new order
 * and focus the card without waiting for the save.
 */
import { LiveAnnouncer } from '@angular/cdk/a11y';
import {
  afterNextRender,
  Component,
  computed,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import type { Deal } from '../deal';
import type { BoardColumn } from './board-column';
import { BoardColumnComponent, type CardSetting, type CardStep } from './board-column.component';
import { BoardDeals } from './board-deals';
import { BoardFiguresComponent } from './board-figures.component';
import { CardDragDirective, type CardDrop } from './card-drag.directive';

/** The stages, side by side or in tabs, with all ways to move cards between them. */
@Component({
  selector: 'board-columns',
  imports: [BoardColumnComponent, BoardFiguresComponent, CardDragDirective, TabBarComponent],
  templateUrl: './board-columns.component.html',
  styleUrl: './board-columns.component.css',
})
export class BoardColumnsComponent {
  readonly setting = input.required<CardSetting>();
  readonly opened = output<{ deal: Deal; isOtherDeals: boolean }>();

  protected readonly board = inject(BoardDeals);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #notices = inject(NoticeService);
  readonly #announcer = inject(LiveAnnouncer);
  readonly #injector = inject(Injector);

  private readonly drawn = viewChildren(BoardColumnComponent);
  private readonly drag = viewChild(CardDragDirective);

  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  protected readonly cards = computed(() => this.setting().pipelineType === 'cards');
  protected readonly totalsOpen = signal(false);
  protected readonly tabs = computed(() =>
    this.board.columns().map((column) => ({ value: column.key, name: this.nameOf(column) })),
  );
  /** The stage shown on phones. After each read, an empty stage is replaced by one with deals. */
  protected readonly pipelineActive = linkedSignal<number, string>({
    source: this.board.answers,
    // Untracked, so that a new read triggers the choice but a changed figure doesn't. Otherwise
    // moving the last card out of the open stage would switch the tab at once.
    computation: (_, previous) => untracked(() => this.board.stageToShow(previous?.value)),
  });
  protected readonly active = computed(
    () => this.board.columns().find(({ key }) => key === this.pipelineActive()) ?? this.board.columns()[0],
  );
  protected readonly shown = computed(() => (this.onDesktop() ? this.board.columns() : [this.active() ?? []].flat()));
  protected readonly carried = computed(() => {
    // `columnOf` searches the stages alone, so a card from the deals of other groups gives
    // undefined.
    const key = this.drag()?.over()?.key;
    return key ? this.board.columnOf(key)?.find(key) : undefined;
  });

  protected nameOf(column: BoardColumn): string {
    return column.isOtherDeals ? this.#texts.getTranslation('other_deals') : column.name();
  }

  protected drop({ key, stage, before }: CardDrop): void {
    const target = this.board.stages().find((column) => column.key === stage);
    if (target) void this.board.moveDeal(key, target, before);
  }

  protected async chooseStage(from: BoardColumn, { deal, event }: { deal: Deal; event: Event }): Promise<void> {
    const items = this.board.stages().map((column) => ({ name: column.name(), disabled: column === from, column }));
    const target = (await this.#navigation.openPopover(PopoverItemsComponent, { items }, { event }))?.column;
    if (!target) return;
    const moved = this.#toTop(deal, target);
    // On desktop the card gets the focus without waiting for the server. Elsewhere the open stage
    // stays, and the notice appears once the move is saved.
    if (this.onDesktop()) this.#focus(target, deal);
    else if (await moved) this.#notices.show('board_moved_to', { params: { stage: target.name() } });
  }

  protected step(from: BoardColumn, { deal, columns, rows, carries }: CardStep): void {
    const index = from.list.rows().indexOf(deal);
    if (!carries) return this.#focusBeside(from, columns, index);
    const target = this.board.stages()[this.board.stages().indexOf(from) + columns];
    // The row check stops a card that is already first: `rows()[-1]` would be undefined, which
    // `moveDeal` takes as the end of the stage.
    if (!target || this.board.loading() || index + rows < 0) return;
    // Within a stage, the key names the card that will follow. From index 3, up passes row 2; down
    // passes row 5, because row 4 has to end up above the card. Beyond the last row the key is
    // undefined, for the end.
    if (columns) void this.#toTop(deal, target);
    else void this.board.moveDeal(deal.db_key, from, from.list.rows()[rows < 0 ? index - 1 : index + 2]?.db_key);
    this.#focus(target, deal);
    // Compares keys, because a move to another stage puts a copy of the deal into the list.
    const place = target.list.rows().findIndex(({ db_key }) => db_key === deal.db_key) + 1;
    const params = { name: target.name(), place, total: target.figures()?.count };
    void this.#announcer.announce(this.#texts.getTranslation('order_placed', params));
  }

  /** Lets the user scroll the tabs by dragging with the mouse. */
  protected pull({ pointerType, buttons, movementX, currentTarget }: PointerEvent): void {
    if (pointerType === 'mouse' && buttons === 1) (currentTarget as Element).scrollLeft -= movementX;
  }

  /** Moves a deal to the top, below the favorites, as the server does. */
  #toTop(deal: Deal, target: BoardColumn): Promise<boolean> {
    // If no loaded card is an ordinary one, the key is undefined and the deal goes to the end.
    return this.board.moveDeal(deal.db_key, target, target.list.rows().find((other) => !other.favorite)?.db_key);
  }

  #focusBeside(from: BoardColumn, way: number, index: number): void {
    const columns = way > 0 ? this.board.columns() : this.board.columns().toReversed();
    const next = columns.slice(columns.indexOf(from) + 1).find((column) => column.list.rows().length);
    if (!next) return;
    // Focus the card at the same height as before.
    const level = index - (from.place()?.index ?? 0) + (next.place()?.index ?? 0);
    // With index 7, a place of 5 here and 10 there, the level is 12. A shorter column gives its
    // last card, which exists because empty columns were skipped.
    this.#focus(next, next.list.rows()[Math.max(0, level)] ?? next.list.rows().at(-1)!);
  }

  #focus(column: BoardColumn, { db_key }: Deal): void {
    // Otherwise the column would move the focus to its next card.
    (document.activeElement as HTMLElement | null)?.blur();
    // Has to be set before the focus: on phones the target column isn't drawn until it is active,
    // and `takeFocus` needs the drawn component.
    this.pipelineActive.set(column.key);
    const focus = (): void => {
      this.drawn()
        .find((drawn) => drawn.column() === column)
        ?.takeFocus(db_key);
    };
    afterNextRender(focus, { injector: this.#injector });
  }
}
