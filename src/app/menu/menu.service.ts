import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { ScreenName } from '#core/navigation/names';
import { AgencySession } from '#app/root/agency-session.service';
import { SignOutService } from '#app/sign-in/sign-out.service';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { MenuRequests } from '#core/navigation/menu-requests.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { showNotifications } from '#core/push/show-notifications';
import type { AgencyAccount } from '#core/user/user-profile';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { SupportChat } from '#platform/support-chat/support-chat';
import {
  type ActivePage,
  addNotaFiscalPage,
  filterPagesByAccountType,
  findActivePage,
  isSubPageEnabled,
  setPages,
} from './menu-pages';
import { DASHBOARD, logoutPage, type MenuPage, menuTable, supportPage } from './menu-table';

/** The entries that agencies can have. */
const ALL_PAGES = addNotaFiscalPage(menuTable);

/** The state of the side menu and the actions of its entries. */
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
  readonly #signOut = inject(SignOutService);
  readonly #supportChat = inject(SupportChat);
  readonly #supportUnread = toSignal(this.#supportChat.unreadCount, { initialValue: 0 });

  /** On desktops, the folded menu shows only icons. */
  readonly menuCollapsed = signal(true);
  /** Set when a click on the account row has unfolded the menu. The next choice folds it again. */
  menuColapseOnClick = false;
  /** On phones and tablets, the open menu covers the page. */
  readonly drawerOpen = signal(false);
  #drawerClosed?: () => void;
  /** The title of the open group. Only one is open at a time, to keep the menu short. */
  readonly submenuOpened = signal<string | undefined>(undefined);

  readonly pages = computed(() => {
    const session = this.#session;
    const ofAgency = filterPagesByAccountType(menuTable, session.accountType());
    const table = this.#integrations.isActive('eNotas') ? addNotaFiscalPage(ofAgency) : ofAgency;
    return setPages(table, session.userRules(), session.userIsAdmin());
  });
  /** Without the dashboard, which opens from the menu's header. */
  readonly rows = computed(() => this.pages().filter((page) => page.title !== DASHBOARD));
  /** A page without an entry leaves the last sub-entry selected. */
  readonly active = linkedSignal<ActivePage, ActivePage>({
    source: () => findActivePage(this.pages(), this.#navigation.identifiers()),
    computation: (found, before) => {
      const activeSubPage = before?.value.activeSubPage;
      return found.activePage || !activeSubPage ? found : { activeSubPage };
    },
  });

  constructor() {
    this.#navigation.pageShown.subscribe(() => this.#checkConnection());
    const requests = inject(MenuRequests);
    requests.toggle.subscribe(() => this.toggle(screenType() === ScreenType.desktop));
  }

  /** The count of an entry. Groups add up the counts of their sub-entries. */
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
    if (page.row === 'action') return this.#act(page);
    if (this.menuColapseOnClick) {
      this.menuColapseOnClick = false;
      this.menuCollapsed.set(true);
      return;
    }
    this.closeDrawer();
    if (page.title === supportPage.title) {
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
    if (!page.name) return;
    // From a details page above it, return to the entry's own page.
    if (this.#navigation.activePage() === page.name && !this.#navigation.canGoBack()) return;
    await this.#navigation.setRoot(page.name);
  }

  /** Changes the agency. First asks the user if the open page has unsaved text. */
  async changeAccountRealEstate(account: AgencyAccount | undefined): Promise<void> {
    if (!account || !(await this.#navigation.mayLeave())) return;
    void this.#session.changeAccountRealEstate(account);
  }

  openSubPage(page: MenuPage): void {
    const wasHidden = this.menuCollapsed() && screenType() === ScreenType.desktop;
    if (wasHidden) this.menuCollapsed.set(false);
    this.submenuOpened.update((open) => (open === page.title && !wasHidden ? undefined : page.title));
  }

  /** For the menu button in page headers. */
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

  /**
   * The page to open again after a change of agency: that of the menu entry, because the open record belongs to the old
   * agency.
   */
  pageToReopen(): ScreenName | undefined {
    const { activePage, activeSubPage } = findActivePage(ALL_PAGES, this.#navigation.identifiers());
    return activeSubPage?.name ?? activePage?.name ?? this.#navigation.pages()[0]?.entry.name;
  }

  /**
   * Whether the user may open the page in the current agency. Pages that don't belong to a menu entry are always
   * allowed.
   */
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

  async #act(page: MenuPage): Promise<void> {
    this.closeDrawer();
    if (page === logoutPage) await this.#signOut.logout();
    else await showNotifications(this.#navigation);
  }

  #worksOffline(page: MenuPage): boolean {
    return page.title === DASHBOARD || (this.#platform.isInstalledApp && page.offline === true);
  }

  /** Offline, a browser can only show the dashboard. */
  #checkConnection(): void {
    const { activePage } = this.active();
    if (this.#connection.online() || !activePage || activePage.title === DASHBOARD || this.#platform.isInstalledApp)
      return;
    void this.#navigation.setRoot('home');
    void this.showModalWithoutConnection(activePage.title);
  }
}
