import { computed, inject, Injectable, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { ScreenName } from '#core/navigation/names';
import { AgencySession } from '#app/root/agency-session.service';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { MenuRequests } from '#core/navigation/menu-requests.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { AgencyAccount } from '#core/user/user-profile';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { SupportChat } from '#platform/support-chat/support-chat';
import { addNotaFiscalPage, filterPagesByAccountType, findActivePage, isSubPageEnabled, setPages } from './menu-pages';
import { DASHBOARD, type MenuPage, menuTable, supportPage } from './menu-table';

/** What any agency may have. */
const ALL_PAGES = addNotaFiscalPage(menuTable);

/** What the side menu shows and what its rows do. */
@Injectable({ providedIn: 'root' })
export class MenuService {
  readonly #navigation = inject(Navigation);
  readonly #session = inject(AgencySession);
  readonly #integrations = inject(AgencyIntegrations);
  readonly #notices = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);
  readonly #platform = inject(PlatformService);
  readonly #connection = inject(ConnectionStatusService);
  readonly #counters = inject(MenuCounters);
  readonly #supportChat = inject(SupportChat);
  readonly #supportUnread = toSignal(this.#supportChat.unreadCount, { initialValue: 0 });

  /** On desktops a strip of icons until it is unfolded. */
  readonly menuCollapsed = signal(true);
  /** The account row has unfolded the menu; the next choice in it folds it again. */
  menuColapseOnClick = false;
  /** On phones and tablets it lies over the page while it is open. */
  readonly drawerOpen = signal(false);
  #drawerClosed?: () => void;
  /** The title of the open group; one at a time, so that the menu stays short. */
  readonly submenuOpened = signal<string | undefined>(undefined);

  readonly pages = computed(() => {
    const session = this.#session;
    const table = this.#integrations.isActive('eNotas') ? ALL_PAGES : menuTable;
    const ofAgency = filterPagesByAccountType(table, session.accountType());
    return setPages(ofAgency, session.userRules(), session.userIsAdmin());
  });
  /** The dashboard is reached through the head of the menu and has no row in the list. */
  readonly rows = computed(() => this.pages().filter((page) => page.title !== DASHBOARD));
  readonly active = computed(() => findActivePage(this.pages(), this.#navigation.identifiers()));

  constructor() {
    this.#navigation.pageShown.subscribe(() => this.#checkConnection());
    const requests = inject(MenuRequests);
    requests.toggle.subscribe(() => this.toggle(screenType() === ScreenType.desktop));
  }

  /** What waits behind an entry; a group that is folded up counts for everything in it. */
  getMenuCount(title: string): number {
    if (title === supportPage.title) return this.#supportUnread();
    const group = this.pages().find((page) => page.title === title)?.subPages ?? [];
    return [title, ...group.map((page) => page.title)].reduce(
      (sum, name) => sum + (Number(this.#counters.count(name)) || 0),
      0,
    );
  }

  isEnabled(page: MenuPage): boolean {
    const admin = this.#session.userIsAdmin();
    return (page.row !== 'administrator' || admin) && isSubPageEnabled(page, this.#session.userRules(), admin);
  }

  async openPage(page: MenuPage): Promise<void> {
    if (this.#foldAgain()) return;
    if (page.title === supportPage.title) {
      this.closeDrawer();
      this.#supportChat.toggle();
      return;
    }
    if (page.row === 'administrator' && !this.#session.userIsAdmin()) {
      this.#notices.error('not_permitted');
      return;
    }
    if (!this.#connection.online() && !this.#worksOffline(page)) {
      await this.showModalWithoutConnection(page.title);
      return;
    }
    this.closeDrawer();
    if (!page.name) return;
    if (page.row === 'action') {
      await this.#navigation.openModal(page.name, {}, { style: `modal-tablet-full-screen modal-${page.title}` });
      return;
    }
    // A details page of the same entry leads back to the entry's own page.
    if (this.#navigation.activePage() === page.name && !this.#navigation.canGoBack()) return;
    await this.#navigation.setRoot(page.name);
  }

  /** Another agency, unless typed text would be lost that the person wants to keep. */
  async changeAccountRealEstate(account: AgencyAccount | undefined): Promise<void> {
    if (!account || !(await this.#navigation.mayLeave())) return;
    this.#foldAgain();
    void this.#session.changeAccountRealEstate(account);
  }

  openSubPage(page: MenuPage): void {
    const wasHidden = this.menuCollapsed() && screenType() === ScreenType.desktop;
    if (wasHidden) this.menuCollapsed.set(false);
    this.submenuOpened.update((open) => (open === page.title && !wasHidden ? undefined : page.title));
  }

  /** The menu button of a page's header. */
  toggle(desktop: boolean): void {
    this.menuColapseOnClick = false;
    if (desktop) this.menuCollapsed.update((collapsed) => !collapsed);
    else if (this.drawerOpen()) this.closeDrawer();
    else this.openDrawer();
  }

  closeDrawer(): void {
    if (!this.drawerOpen()) return;
    this.drawerOpen.set(false);
    this.#drawerClosed?.();
  }

  async showModalWithoutConnection(title: string): Promise<void> {
    await this.#dialogs.alert(title, 'page_needs_connection').catch(() => this.#notices.error('page_needs_connection'));
  }

  /** The page that shows the same kind of thing in another agency: that of the menu entry, and not of a record. */
  pageToReopen(): ScreenName | undefined {
    const { activePage, activeSubPage } = findActivePage(ALL_PAGES, this.#navigation.identifiers());
    return activeSubPage?.name ?? activePage?.name ?? this.#navigation.pages()[0]?.entry.name;
  }

  /** Whether the agency in use offers the page; pages outside the menu belong to every agency. */
  mayOpen(name: string): boolean {
    const all = findActivePage(ALL_PAGES, [name]);
    const offered = findActivePage(this.pages(), [name]);
    const entry = offered.activeSubPage ?? offered.activePage;
    return !all.activePage || (!!entry && this.isEnabled(entry));
  }

  openDrawer(): void {
    if (this.drawerOpen()) return;
    this.#drawerClosed = this.#navigation.coverPage(() => this.closeDrawer());
    this.drawerOpen.set(true);
  }

  #foldAgain(): boolean {
    const folds = this.menuColapseOnClick;
    if (folds) this.menuCollapsed.set(true);
    this.menuColapseOnClick = false;
    return folds;
  }

  #worksOffline(page: MenuPage): boolean {
    return page.title === DASHBOARD || (this.#platform.isInstalledApp && page.offline === true);
  }

  /** In a browser every page but the dashboard needs the server. */
  #checkConnection(): void {
    const { activePage } = this.active();
    if (this.#connection.online() || !activePage || activePage.title === DASHBOARD || this.#platform.isInstalledApp)
      return;
    void this.#navigation.setRoot('home');
    void this.showModalWithoutConnection(activePage.title);
  }
}
