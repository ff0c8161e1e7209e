import { computed, inject, Injectable, signal } from '@angular/core';
import { AgencySession } from '#app/root/agency-session.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { PlatformService } from '#core/environment/platform.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { MenuRequests } from '#core/navigation/menu-requests.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Registry } from '#core/navigation/registry';
import { NoticeService } from '#core/notices/notice.service';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { findActivePage, filterPagesByAccountType, type MenuPage, setPages } from './menu-pages';

const ADMINISTRATORS_ONLY = ['administrator', 'integrations', 'digital_real_estate'];

/** What the side menu shows and what its rows do. */
@Injectable({ providedIn: 'root' })
export class MenuService {
  readonly #registry = inject(Registry);
  readonly #navigation = inject(Navigation);
  readonly #session = inject(AgencySession);
  readonly #notices = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);
  readonly #platform = inject(PlatformService);
  readonly #connection = inject(ConnectionStatusService);
  readonly #counters = inject(MenuCounters);

  /** On desktops a strip of icons until it is unfolded. */
  readonly menuCollapsed = signal(true);
  /** On phones and tablets it lies over the page while it is open. */
  readonly drawerOpen = signal(false);
  readonly submenusOpened = signal<ReadonlySet<string>>(new Set());

  readonly pages = computed(() => {
    const pages = filterPagesByAccountType(setPages(this.#registry.menu()), this.#session.accountType());
    return pages.filter((page) => this.#isOffered(page));
  });
  /** The dashboard is reached through the head of the menu and has no row of its own. */
  readonly rows = computed(() => this.pages().filter((page) => page.title !== 'dashboard'));
  readonly active = computed(() => findActivePage(this.pages(), this.#navigation.activePage() ?? ''));

  constructor() {
    this.#navigation.pageShown.subscribe((name) => this.#checkConnection(name));
    inject(MenuRequests).toggle.subscribe(() => this.toggle(screenType() === ScreenType.desktop));
  }

  getMenuCount(title: string): number {
    return Number(this.#counters.count(title)) || 0;
  }

  async openPage(page: MenuPage): Promise<void> {
    if (ADMINISTRATORS_ONLY.includes(page.title) && !this.#session.userIsAdmin()) {
      this.#notices.error('not_permitted');
      return;
    }
    if (!this.#connection.online() && !this.#worksOffline(page)) {
      await this.showModalWithoutConnection(page.title);
      return;
    }
    this.drawerOpen.set(false);
    const shown = this.active().activeSubPage ?? this.active().activePage;
    // A details page of the same entry leads back to the entry's own page.
    if (shown?.title === page.title && !this.#navigation.canGoBack()) return;
    await this.#navigation.setRoot(page.name);
  }

  openSubPage(page: MenuPage): void {
    if (this.menuCollapsed()) this.menuCollapsed.set(false);
    this.submenusOpened.update((open) => (open.has(page.title) ? new Set([...open].filter((title) => title !== page.title)) : new Set([...open, page.title])));
  }

  /** The menu button of a page's header. */
  toggle(desktop: boolean): void {
    if (desktop) this.menuCollapsed.update((collapsed) => !collapsed);
    else this.drawerOpen.update((open) => !open);
  }

  showModalWithoutConnection(title: string): Promise<void> {
    return this.#dialogs.alert(title, 'page_needs_connection');
  }

  #isOffered(page: MenuPage): boolean {
    if (page.title === 'contracts_management_title') return this.#session.erpEnabled() && !!page.subPages?.length;
    if (page.title === 'site_management') return this.#session.siteEnabled();
    return true;
  }

  #worksOffline(page: MenuPage): boolean {
    return this.#platform.isInstalledApp && page.offline === true;
  }

  /** In a browser every page but the dashboard needs the server. */
  #checkConnection(name: string): void {
    const { activePage } = findActivePage(this.pages(), name);
    if (this.#connection.online() || !activePage || activePage.title === 'dashboard' || this.#platform.isInstalledApp) return;
    void this.#navigation.setRoot('home');
    void this.showModalWithoutConnection(activePage.title);
  }
}
