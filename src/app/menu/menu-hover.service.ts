import { inject, Injectable, signal } from '@angular/core';
import { AgencySession } from '#app/root/agency-session.service';
import { PlatformService, PlatformType } from '#core/environment/platform.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import type { AgencyAccount } from '#core/user/user-profile';
import { hoverTitles, rowsToMoveUp } from './hover-list';
import { accountPage, type MenuPage } from './menu-table';
import type { HoverChoice } from './menu-title-popover.component';
import { MenuService } from './menu.service';

export interface HoverList {
  page: MenuPage;
  titles: string[];
  top: number;
  rowHeight: number;
  decreaseHeight: number;
  accountsRealEstate: AgencyAccount[];
}

/**
 * Milliseconds without new lists after the menu has scrolled. Otherwise each row that moves under the pointer would
 * open its list.
 */
const AFTER_SCROLL = 300;

/** The list of names next to the folded menu. It opens for the row under the pointer. */
@Injectable({ providedIn: 'root' })
export class MenuHover {
  readonly #menu = inject(MenuService);
  readonly #session = inject(AgencySession);
  readonly #platform = inject(PlatformService);
  readonly #list = signal<HoverList | undefined>(undefined);
  readonly list = this.#list.asReadonly();
  #blocked = false;

  /** `content` is the scrollable part of the menu. */
  showHover(page: MenuPage, row: Element, content: Element): void {
    const works =
      this.#menu.menuCollapsed() && screenType() === ScreenType.desktop && this.#platform.type === PlatformType.Browser;
    if (!works || this.#blocked || this.#list()?.page === page) return;
    const box = row.getBoundingClientRect();
    const accountsRealEstate = page === accountPage ? this.#session.accountsRealEstate() : [];
    const titles = hoverTitles(page, this.#session.userRules(), this.#session.userIsAdmin());
    const decreaseHeight = rowsToMoveUp(box, content.getBoundingClientRect().bottom, titles.length);
    const top = box.top - box.height * decreaseHeight;
    this.#list.set({ page, titles, top, rowHeight: box.height, decreaseHeight, accountsRealEstate });
  }

  close(): void {
    this.#list.set(undefined);
  }

  /** Handles the user's choice in a list. Ignores lists that are closed already. */
  choose(list: HoverList, { action, pageSelected, accountRealEstate }: HoverChoice, content: Element): void {
    if (list !== this.#list()) return;
    const { page } = list;
    this.close();
    if (action === 'openPage')
      void this.#menu.openPage(page.subPages?.find((sub) => sub.title === pageSelected) ?? page);
    if (action === 'changeRealEstateAccount') void this.#menu.changeAccountRealEstate(accountRealEstate);
    if (action === 'scrollTop' || action === 'scrollBottom') {
      this.#blocked = true;
      setTimeout(() => (this.#blocked = false), AFTER_SCROLL);
      content.scrollTo({ top: action === 'scrollTop' ? 0 : content.scrollHeight, behavior: 'smooth' });
    }
  }
}
