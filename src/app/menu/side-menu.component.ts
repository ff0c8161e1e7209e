import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AgencySession } from '#app/root/agency-session.service';
import { SignOutService } from '#app/sign-in/sign-out.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { Navigation } from '#core/navigation/navigation.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { badgeText, isSubPageEnabled, type MenuPage } from './menu-pages';
import { MenuService } from './menu.service';
import { UserMenuComponent } from './user-menu.component';

/** The permanent way through the product: a column on desktops, a drawer elsewhere. */
@Component({
  selector: 'side-menu',
  imports: [NgTemplateOutlet, ProfileImageComponent, TranslatePipe],
  templateUrl: './side-menu.component.html',
  styleUrl: './side-menu.component.css',
  host: {
    '[class.drawer]': '!sideMenu()',
    '[class.open]': 'menu.drawerOpen()',
    '[class.collapsed]': 'collapsed()',
    '[inert]': '!sideMenu() && !menu.drawerOpen()',
    '(keydown.escape)': 'menu.drawerOpen.set(false)',
  },
})
export class SideMenuComponent {
  protected readonly menu = inject(MenuService);
  protected readonly session = inject(AgencySession);
  readonly #navigation = inject(Navigation);
  readonly #signOut = inject(SignOutService);

  protected readonly sideMenu = computed(() => screenType() === ScreenType.desktop);
  protected readonly collapsed = computed(() => this.sideMenu() && this.menu.menuCollapsed());
  protected readonly profile = computed(() => this.session.user()?.profile);
  protected readonly dashboard = computed(() => this.menu.pages().find((page) => page.title === 'dashboard'));
  protected readonly badgeText = badgeText;

  protected isActive(page: MenuPage): boolean {
    if (!page.subPages) return this.menu.active().activePage?.title === page.title;
    return this.menu.active().activePage?.title === page.title && (this.collapsed() || !this.isOpen(page));
  }

  protected isActiveSub(page: MenuPage): boolean {
    return this.menu.active().activeSubPage?.title === page.title;
  }

  protected isOpen(page: MenuPage): boolean {
    return this.menu.submenusOpened().has(page.title);
  }

  protected isEnabled(page: MenuPage): boolean {
    return page.row !== 'administrator' || this.session.userIsAdmin();
  }

  protected isSubEnabled(page: MenuPage): boolean {
    return isSubPageEnabled(page, this.session.userRules(), this.session.userIsAdmin());
  }

  protected choose(page: MenuPage): void {
    if (page.subPages) this.menu.openSubPage(page);
    else void this.menu.openPage(page);
  }

  protected async openUserMenu(event: Event): Promise<void> {
    const choice = await this.#navigation.openPopover<string>(UserMenuComponent, {}, { event, style: 'popover-default' });
    if (choice === 'logout') await this.#signOut.logout();
  }
}
