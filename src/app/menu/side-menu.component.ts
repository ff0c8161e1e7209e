import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { AgencySession } from '#app/root/agency-session.service';
import { accountName } from '#app/root/choose-account';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { MenuRequests } from '#core/navigation/menu-requests.service';
import { Navigation } from '#core/navigation/navigation.service';
import { SupportChat } from '#platform/support-chat/support-chat';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { initial, ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { AccountsPopoverComponent } from './accounts-popover.component';
import { MenuHover } from './menu-hover.service';
import { type Badge, badgeOf } from './menu-pages';
import { accountPage, DASHBOARD, logoutPage, type MenuPage, supportPage } from './menu-table';
import { MenuTitlePopoverComponent } from './menu-title-popover.component';
import { MenuService } from './menu.service';
import { UserMenuComponent } from './user-menu.component';

/** Shortest swipe, and greatest distance of its start from the screen's edge, in pixels. */
const SWIPE = 60;
const EDGE = 24;

/** The main menu: a column on desktops, a drawer on phones and tablets. */
@Component({
  selector: 'side-menu',
  imports: [MenuTitlePopoverComponent, NgTemplateOutlet, ProfileImageComponent, SeparateLineComponent, TranslatePipe],
  templateUrl: './side-menu.component.html',
  styleUrl: './side-menu.component.css',
  host: {
    '[class.drawer]': '!sideMenu()',
    '[class.open]': 'menu.drawerOpen()',
    '[class.collapsed]': 'collapsed()',
    '[inert]': '!sideMenu() && !menu.drawerOpen()',
    '(keydown)': 'onKey($event)',
    '(focusout)': 'hover.close()',
    '(window:touchstart)': 'touched = $event.changedTouches[0]',
    '(window:touchend)': 'onSwipe($event)',
  },
})
export class SideMenuComponent {
  protected readonly hasProperties = hasProperties;
  protected readonly menu = inject(MenuService);
  protected readonly hover = inject(MenuHover);
  protected readonly session = inject(AgencySession);
  readonly #navigation = inject(Navigation);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly content = viewChild.required<ElementRef<HTMLElement>>('content');

  protected readonly sideMenu = computed(() => screenType() === ScreenType.desktop);
  protected readonly collapsed = computed(() => this.sideMenu() && this.menu.menuCollapsed());
  protected readonly profile = computed(() => this.session.user()?.profile);
  /** The user's name for screen readers, with the letter that is shown instead of a picture. */
  protected readonly shownUser = computed(() => {
    const { fullname = '', email = '', profile_image_url } = this.profile() ?? {};
    return [profile_image_url ? '' : initial(fullname), fullname, email].filter(Boolean).join(' ');
  });
  protected readonly dashboard = computed(() => this.menu.pages().find((page) => page.title === DASHBOARD));
  protected readonly showsAccounts = computed(() => this.session.accountsRealEstate().length > 1);
  protected readonly accountName = computed(() => accountName(this.session.accountSelected()));
  protected readonly supportReady = toSignal(inject(SupportChat).ready, { initialValue: false });
  readonly #injector = inject(Injector);
  readonly #requests = inject(MenuRequests);
  protected touched: Touch | undefined;
  protected readonly accountPage = accountPage;
  protected readonly logoutPage = logoutPage;
  protected readonly supportPage = supportPage;

  constructor() {
    effect(() => {
      // On desktops there is no drawer.
      if (this.sideMenu()) untracked(() => this.menu.closeDrawer());
    });
    let opener: Element | null = null;
    effect(() => {
      const open = this.menu.drawerOpen();
      untracked(() => {
        if (open) {
          opener = document.activeElement;
          // Wait until the drawer is visible.
          setTimeout(() => this.#rows()[0]?.focus());
        } else if (opener instanceof HTMLElement) {
          opener.focus();
          opener = null;
        }
      });
    });
  }

  protected isActive(page: MenuPage): boolean {
    return this.menu.active().activePage?.title === page.title && !(page.subPages && this.isOpen(page));
  }

  protected isActiveSub(page: MenuPage): boolean {
    return this.menu.active().activeSubPage?.title === page.title;
  }

  protected isOpen(page: MenuPage): boolean {
    return !this.collapsed() && this.menu.submenuOpened() === page.title;
  }

  /** An open group has no count, because its sub-entries show theirs. */
  protected badge(page: MenuPage): Badge | undefined {
    return page.subPages && this.isOpen(page) ? undefined : badgeOf(page.title, this.menu.getMenuCount(page.title));
  }

  /** Shows the entry's names for the pointer and for keyboard focus. */
  protected showHover(page: MenuPage, event: Event): void {
    const row = event.currentTarget as Element;
    if (event.type !== 'focus' || row.matches(':focus-visible'))
      this.hover.showHover(page, row, this.content().nativeElement);
  }

  protected choose(page: MenuPage, event: MouseEvent): void {
    const hovered = this.hover.list();
    this.hover.close();
    // If the names of a group are shown next to it, a click on the icon opens the first of them. Keyboard users can't
    // reach these names, so for them the group unfolds.
    const byPointer = event.detail > 0 && hovered?.page === page;
    const first = byPointer && page.subPages?.find((sub) => sub.title === hovered.titles[0]);
    if (first) void this.menu.openPage(first);
    else if (page.subPages) this.#toggleGroup(page, event.currentTarget as Element);
    else void this.menu.openPage(page);
  }

  /** The folded menu has no room for the agencies' names, so the first click only unfolds it. */
  protected async showAccounts(): Promise<void> {
    this.hover.close();
    if (this.collapsed()) {
      this.menu.menuCollapsed.set(false);
      this.menu.menuColapseOnClick = true;
      return;
    }
    const { top, height } = this.#host.querySelector('#arrow-account-real-estate')!.getBoundingClientRect();
    const account = await this.#navigation.openPopover(
      AccountsPopoverComponent,
      { accounts: this.session.accountsRealEstate() },
      { style: 'popover-account-real-estate', box: { top: top + 20, left: 25, width: 24, height } },
    );
    await this.menu.changeAccountRealEstate(account);
  }

  protected async openUserMenu(event: Event): Promise<void> {
    const choice = await this.#navigation.openPopover(UserMenuComponent, {}, { event, style: 'popover-default' });
    if (choice !== 'profile') return;
    this.menu.closeDrawer();
    await this.#navigation.setRoot('user-profile');
  }

  protected onKey(event: KeyboardEvent): void {
    if (event.key === 'Escape') this.menu.closeDrawer();
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step) return;
    const rows = this.#rows();
    rows[(rows.indexOf(document.activeElement as HTMLElement) + step + rows.length) % rows.length]?.focus();
    event.preventDefault();
  }

  /** A swipe from the screen's edge opens the drawer. A swipe back closes it, wherever it starts. */
  protected onSwipe({ changedTouches: [end] }: TouchEvent): void {
    const start = this.touched;
    if (this.sideMenu() || !start || !end) return;
    const across = end.clientX - start.clientX;
    if (Math.abs(across) < SWIPE || Math.abs(across) < 2 * Math.abs(end.clientY - start.clientY)) return;
    if (across < 0) this.menu.closeDrawer();
    else if (start.clientX < EDGE && this.#requests.swipe()) this.menu.openDrawer();
  }

  /** Scrolls to the sub-entries, which may be below the visible part. */
  #toggleGroup(page: MenuPage, row: Element): void {
    this.menu.openSubPage(page);
    afterNextRender(() => row.parentElement?.scrollIntoView({ block: 'nearest' }), { injector: this.#injector });
  }

  #rows(): HTMLElement[] {
    return [...this.#host.querySelectorAll<HTMLElement>('.user, .row:not(:disabled)')];
  }
}
