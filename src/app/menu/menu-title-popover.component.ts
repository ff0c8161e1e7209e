/*
 * Draws a fixed list beside the folded menu: the titles of entries or, if agencies are given,
 * their names instead. It holds no state of its own. Position, row height and contents come in as
 * inputs, and every outcome leaves through a single output. Clicks report a choice, while pointer
 * moves and wheel turns are caught on the whole window and reported as leaving the list or as
 * scrolling. The component never removes itself, so that is left to whoever listens.
 */
import { Component, computed, type ElementRef, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { accountName } from '#app/root/choose-account';
import type { AgencyAccount } from '#core/user/user-profile';
import { isMouseInsidePopover, LIST_LEFT, linesShown } from './hover-list';

/**
 * An empty object means that the pointer left without a choice. A title comes only with "openPage"
 * and an agency only with "changeRealEstateAccount"; the scroll actions carry neither.
 */
export interface HoverChoice {
  action?: 'openPage' | 'changeRealEstateAccount' | 'scrollTop' | 'scrollBottom';
  pageSelected?: string;
  accountRealEstate?: AgencyAccount;
}

/**
 * Shows the names of entries next to the folded menu. It is for the pointer only: screen readers read the rows' own
 * names, and keyboard users unfold the menu.
 */
@Component({
  selector: 'menu-title-popover',
  imports: [TranslatePipe],
  template: `
    <i class="pointer" [style.margin-block-start.px]="iconMargin()"></i>
    <ul
      #list
      [id]="'menu-item-' + titles()[0]"
      [style.block-size.px]="heightPopver()"
      [class.single]="titles().length === 1 && !accountsRealEstate().length"
    >
      @for (account of accountsRealEstate(); track account.database) {
        <li>
          <button
            type="button"
            tabindex="-1"
            (click)="dismiss.emit({ action: 'changeRealEstateAccount', accountRealEstate: account })"
          >
            {{ accountName(account) }}
          </button>
        </li>
      } @empty {
        @for (title of titles(); track title) {
          <li>
            <button type="button" tabindex="-1" (click)="dismiss.emit({ action: 'openPage', pageSelected: title })">
              {{ title | translate }}
            </button>
          </li>
        }
      }
    </ul>
  `,
  styles: `
    :host {
      position: fixed;
      z-index: 30;
      display: flex;
      filter: drop-shadow(0 4px 14px rgb(19 42 58 / 28%));
    }
    .pointer {
      flex: none;
      inline-size: 8px;
      block-size: var(--hover-row);
      margin-inline-start: -8px;
      background: var(--menu);
      clip-path: polygon(100% 30%, 0 50%, 100% 70%);
    }
    ul {
      min-inline-size: 160px;
      max-inline-size: 280px;
      margin: 0;
      padding: 0;
      overflow: hidden auto;
      list-style: none;
      border-radius: var(--corner);
      background: var(--menu);
      color: var(--on-menu);
    }
    .single {
      min-inline-size: 0;
    }
    button {
      inline-size: 100%;
      block-size: var(--hover-row);
      padding: 0 16px;
      overflow: hidden;
      text-align: start;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    button:hover,
    .single button {
      background: var(--menu-hover);
    }
  `,
  host: {
    class: 'menu-title',
    'aria-hidden': 'true',
    '[style.inset-inline-start.px]': 'left',
    '[style.inset-block-start.px]': 'top()',
    '[style.--hover-row.px]': 'rowHeight()',
    // Keep the focus in the page when the user clicks here.
    '(mousedown)': '$event.preventDefault()',
    '(window:mousemove)': 'onMouseMove($event)',
    '(window:wheel)': 'onWheel($event)',
  },
})
export class MenuTitlePopoverComponent {
  /** Translation keys. The first one is the heading. */
  readonly titles = input.required<readonly string[]>();
  readonly top = input.required<number>();
  /**
   * In pixels. The buttons, the arrow and the height of the list all use this value, so they stay
   * aligned.
   */
  readonly rowHeight = input.required<number>();
  /** How many rows the list has moved up to stay inside the menu. */
  readonly decreaseHeight = input(0);
  /**
   * If this isn't empty, the titles aren't listed, but the first title still forms the list's id.
   */
  readonly accountsRealEstate = input<readonly AgencyAccount[]>([]);
  readonly dismiss = output<HoverChoice>();

  /**
   * Both counts are needed because agencies replace the titles. With rows of 40 pixels, 3 lines
   * give a height of 120; longer contents scroll inside it.
   */
  protected readonly heightPopver = computed(
    () => this.rowHeight() * linesShown(this.titles().length, this.accountsRealEstate().length),
  );
  /**
   * Moves the arrow down by as much as the list has moved up. With rows of 40 pixels and a shift
   * of 2, the margin is 80, so the arrow still points at the hovered row.
   */
  protected readonly iconMargin = computed(() => this.rowHeight() * this.decreaseHeight());
  protected readonly left = LIST_LEFT;
  protected readonly accountName = accountName;
  protected readonly list = viewChild.required<ElementRef<HTMLElement>>('list');

  protected onMouseMove({ clientX: x, clientY: y }: MouseEvent): void {
    // Measured on each move, because the inputs can change the list's place and size while it is
    // shown.
    const box = this.list().nativeElement.getBoundingClientRect();
    // Outside the list, this is emitted again with every further move until the list is removed,
    // so listeners must accept repeats.
    if (!isMouseInsidePopover({ x, y }, box, this.rowHeight(), this.decreaseHeight())) this.dismiss.emit({});
  }

  /**
   * Passes on only the direction, not the distance: a deltaY of -100 gives "scrollTop", 100 gives
   * "scrollBottom".
   */
  protected onWheel({ deltaY }: WheelEvent): void {
    // A list of several agencies scrolls itself.
    if (this.accountsRealEstate().length <= 1) this.dismiss.emit({ action: deltaY < 0 ? 'scrollTop' : 'scrollBottom' });
  }
}
