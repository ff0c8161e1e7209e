import { Component, computed, effect, inject, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MenuService } from '#app/menu/menu.service';
import { SideMenuComponent } from '#app/menu/side-menu.component';
import { SignInService } from '#app/sign-in/sign-in.service';
import { SignOutService } from '#app/sign-in/sign-out.service';
import { resetLocalChoices, writeChoice } from '#core/choices/local-choices';
import { currentPushToken, newAccount } from '#core/choices/shared-choices';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService, PlatformType } from '#core/environment/platform.service';
import { keepApp } from '#core/environment/keep-app';
import { TextsService } from '#core/language/texts.service';
import type { ScreenEntry } from '#core/navigation/area';
import { Navigation } from '#core/navigation/navigation.service';
import { PageStackComponent } from '#core/navigation/page-stack.component';
import { NoticesComponent } from '#core/notices/notices.component';
import { isSignedIn } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { SessionTokenService } from '#core/user/session-token.service';
import { Device } from '#platform/device/device';
import { Identity } from '#platform/identity/identity';
import type { Subscription } from 'rxjs';
import { AgencySession } from './agency-session.service';
import { BackgroundRunner } from './background-runner.service';

const BRAND = '#23425A';
const HOME = 'home';

/** The one screen that is always there: the menu, the pages and what floats above them. */
@Component({
  selector: 'kavori-root',
  imports: [NoticesComponent, PageStackComponent, SideMenuComponent, TranslatePipe],
  template: `
    @if (showsMenu()) {
      <a class="skip" href="#content" (click)="toContent($event, content)">{{ 'skip_to_content' | translate }}</a>
      <side-menu />
      @if (menu.drawerOpen()) {
        <button type="button" class="scrim" tabindex="-1" [attr.aria-label]="'close' | translate" (click)="menu.drawerOpen.set(false)"></button>
      }
    }
    <div class="content" id="content" tabindex="-1" #content [inert]="menu.drawerOpen()">
      @if (showsMenu() && !connection.online()) {
        <p class="strip" role="status"><i class="icon" aria-hidden="true">cloud_off</i>{{ 'without_connection' | translate }}</p>
      }
      <page-stack />
    </div>
    <app-notices />
    @if (dialogs.busy().at(-1); as text) {
      <div class="busy" role="status"><span class="spinner"></span>{{ text | translate }}…</div>
    }
  `,
  styleUrl: './root.component.css',
})
export class AppRootComponent {
  protected readonly menu = inject(MenuService);
  protected readonly connection = inject(ConnectionStatusService);
  protected readonly dialogs = inject(Dialogs);
  readonly #session = inject(AgencySession);
  readonly #identity = inject(Identity);
  readonly #navigation = inject(Navigation);
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);
  readonly #texts = inject(TextsService);
  readonly #currentUser = inject(CurrentUserService);
  readonly #signIn = inject(SignInService);
  readonly #signOut = inject(SignOutService);
  readonly #sessions = inject(SessionTokenService);
  #sessionWatch?: Subscription;
  /** What the person wanted to see before they had to sign in. */
  #wanted = '';

  protected readonly showsMenu = computed(() => this.#session.state() === 'ready' && !this.#navigation.page()?.entry.public);

  constructor() {
    inject(BackgroundRunner);
    resetLocalChoices();
    writeChoice(currentPushToken, '');
    writeChoice(newAccount, '');
    this.#navigation.gate = (entry) => this.#gate(entry);
    this.initializeApp();
    this.#followSession();
    this.#identity.authState.subscribe((user) => {
      this.#sessionWatch?.unsubscribe();
      if (!isSignedIn(user)) return;
      this.listenToUserTokenChanges();
      this.#currentUser.setUserStatus('online');
      this.#currentUser.syncUserStatus();
    });
  }

  initializeApp(): void {
    keepApp(this.#platform.type === PlatformType.Mobile);
    void this.#platform.ready().then(() => {
      this.#device.hideSplashScreen();
      if (this.#platform.is('ios')) this.#device.styleStatusBar(BRAND);
      if (this.#platform.isInstalledApp) this.#device.ignoreSystemTextZoom();
      this.#device.backButton.subscribe(
        () => void this.#navigation.handleBackButton().then((handled) => (handled ? undefined : this.#signOut.exitMobileApp())),
      );
    });
  }

  /** Another sign-in of the same device kind ends this one. */
  listenToUserTokenChanges(): void {
    const token = this.#signIn.ownToken;
    if (!token) return;
    this.#sessionWatch = this.#sessions.getByToken(token).subscribe((sessions) => {
      if (!sessions.some((session) => !session.active)) return;
      this.#sessionWatch?.unsubscribe();
      void this.#sessions.showMessageDisconnected().then(() => this.#signOut.signOut());
    });
  }

  protected toContent(event: Event, content: HTMLElement): void {
    event.preventDefault();
    content.focus();
  }

  #gate(entry: ScreenEntry): string | undefined {
    if (entry.public || this.#identity.currentUser) return undefined;
    return 'login';
  }

  /** Opens the first page once it is known who is there, and the sign-in when nobody is any more. */
  #followSession(): void {
    let started = false;
    effect(() => {
      const state = this.#session.state();
      untracked(() => {
        const restoring = state === 'signed-out' && !!this.#identity.currentUser;
        if (state === 'loading' || restoring) return;
        if (!started) {
          started = true;
          if (state === 'signed-out') this.#wanted = location.hash;
          void this.#navigation.start(HOME);
        } else if (state === 'ready' && this.#navigation.page()?.entry.name === 'login') {
          void this.#openWanted();
        } else if (state === 'signed-out' && !this.#navigation.page()?.entry.public) {
          void this.#navigation.setRoot('login');
        }
        if (state === 'no-account') void this.#signOut.signOut('no_active_account');
      });
    });
  }

  async #openWanted(): Promise<void> {
    const wanted = this.#wanted;
    this.#wanted = '';
    await this.#texts.complete();
    if (!(await this.#navigation.openAddress(wanted))) await this.#navigation.setRoot(HOME);
  }
}
