/*
 * Draws the frame around the pages: side menu, page stack, notices, a cover for running work, and
 * strips that warn of a lost connection or temporary access. The constructor runs the start-up: it
 * resets local choices, creates background services, schedules the loading of the menu and calls
 * initializeApp, where the device steps wait for the platform. Showing the menu and loading it are
 * separate matters: showsMenu follows the entrance, the session and the page, while sideMenu stays
 * undefined until its import succeeds, and a placeholder stands in until then.
 */
import { NgComponentOutlet } from '@angular/common';
import { Component, computed, effect, inject, Injector, signal, type Type } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Title } from '@angular/platform-browser';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { map, switchMap, timer } from 'rxjs';
import { MenuService } from '#app/menu/menu.service';
import { SessionWatch } from '#app/sign-in/session-watch.service';
import { SignOutService } from '#app/sign-in/sign-out.service';
import { resetLocalChoices, writeChoice } from '#core/choices/local-choices';
import { currentPushToken, newAccount } from '#core/choices/shared-choices';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { registerServiceWorker } from '#core/environment/register-service-worker';
import { PlatformService, PlatformType } from '#core/environment/platform.service';
import { keepFocus } from '#core/navigation/keep-focus';
import { Navigation } from '#core/navigation/navigation.service';
import { guardDoubleClicks } from '#core/navigation/double-clicks';
import { PageStackComponent } from '#core/navigation/page-stack.component';
import { NoticeService } from '#core/notices/notice.service';
import { NoticesComponent } from '#core/notices/notices.component';
import { isSignedIn } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { Device } from '#platform/device/device';
import { Identity } from '#platform/identity/identity';
import { LiveValues } from '#platform/live-values/live-values';
import { settings } from '#platform/settings';
import { catchUpBeforeInput } from '#widgets/forms/catch-up';
import { AgencySession } from './agency-session.service';
import { BackgroundRunner } from './background-runner.service';
import { Entrance } from './entrance.service';

/**
 * Colour of the status bar, applied on iOS only.
 */
const BRAND = '#23425A';
/** Don't report a lost connection that returns within these milliseconds. */
const SHORT_BREAK = 4000;
/**
 * Milliseconds after which the menu is fetched even if nobody has signed in yet.
 */
const AFTER_SIGN_IN_PAGE = 1000;
/** Pause before the second attempt to load the menu, in milliseconds. */
const FIRST_PAUSE = 1000;
/**
 * Upper limit, in milliseconds, for the doubling pauses between attempts.
 */
const LONGEST_PAUSE = 15_000;

/** The root component: menu, pages and notices. */
@Component({
  selector: 'kavori-root',
  imports: [NgComponentOutlet, NoticesComponent, PageStackComponent, TranslatePipe],
  template: `
    @if (showsMenu()) {
      <a class="skip" href="#content" (click)="toContent($event, content)">{{ 'skip_to_content' | translate }}</a>
      @if (sideMenu(); as menu) {
        <ng-container *ngComponentOutlet="menu" />
      } @else {
        <div class="menu-place"></div>
      }
      @if (menu.drawerOpen()) {
        <button
          type="button"
          class="scrim"
          tabindex="-1"
          [attr.aria-label]="'close' | translate"
          (click)="menu.closeDrawer()"
        ></button>
      }
    }
    <main class="content" id="content" tabindex="-1" #content [inert]="menu.drawerOpen()">
      @if (showsMenu() && session.accountSelected()?.temp_access) {
        <p class="strip" role="status">
          <i class="icon" aria-hidden="true">error</i>{{ 'temp-access-warning' | translate }}
        </p>
      }
      @if (showsMenu() && !connected()) {
        <p class="strip" role="status">
          <i class="icon" aria-hidden="true">cloud_off</i>{{ 'without_connection' | translate }}
        </p>
      }
      <page-stack />
    </main>
    <app-notices />
    @if (dialogs.busy().at(-1); as cover) {
      <div
        class="busy"
        role="status"
        (click)="cover.closes && dialogs.uncover(cover)"
        (document:keydown.escape)="cover.closes && dialogs.uncover(cover)"
      >
        <span class="spinner"></span>{{ cover.text | translate }}…
      </div>
    }
  `,
  styleUrl: './root.component.css',
})
export class AppRootComponent {
  protected readonly menu = inject(MenuService);
  protected readonly dialogs = inject(Dialogs);
  protected readonly session = inject(AgencySession);
  readonly #connection = inject(ConnectionStatusService);
  readonly #identity = inject(Identity);
  readonly #navigation = inject(Navigation);
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);
  readonly #currentUser = inject(CurrentUserService);
  readonly #signOut = inject(SignOutService);
  readonly #notices = inject(NoticeService);

  readonly #entrance = inject(Entrance);
  /**
   * Needs a started entrance, a place in the session and a page that isn't public. Before the
   * first page opens, page is undefined and counts as not public, so the menu needn't wait for it.
   */
  protected readonly showsMenu = computed(() => {
    const page = this.#navigation.page()?.entry;
    // A shared report needs no user, but one who is signed in keeps the menu.
    const offers = !page?.public || page.name === 'report-shared';
    return this.#entrance.started() && !!this.session.place() && offers;
  });
  /** Whether the services answer. The browser only knows whether there is a network. */
  readonly #served = toSignal(
    inject(LiveValues).connected.pipe(switchMap((now) => timer(now ? 0 : SHORT_BREAK).pipe(map(() => now)))),
    {
      initialValue: true,
    },
  );
  /**
   * The browser's own offline state counts at once, a silent service only after SHORT_BREAK. If
   * the connection drops for 3 seconds, its return makes switchMap cancel the 4-second timer
   * before that emits false, so no strip appears. Until the first value arrives, #served is true
   * and no warning shows.
   */
  protected readonly connected = computed(() => this.#connection.online() && this.#served());

  protected readonly sideMenu = signal<Type<unknown> | undefined>(undefined);
  /**
   * True while an import runs and after it has succeeded, so the timer and the effect can't load
   * the menu twice. A failure clears it.
   */
  #menuAskedFor = false;

  constructor() {
    resetLocalChoices();
    writeChoice(currentPushToken, '');
    writeChoice(newAccount, '');
    // Injecting is enough to have the service created; the instance isn't used here.
    inject(BackgroundRunner);
    inject(SessionWatch);
    guardDoubleClicks();
    catchUpBeforeInput();
    keepFocus();
    // Load the menu while the user types their password.
    setTimeout(() => this.#loadMenu(), AFTER_SIGN_IN_PAGE);
    // Once the session has a place, the menu is wanted at once, without waiting for the timer
    // above. Repeated runs do no harm, because #loadMenu returns early.
    effect(() => {
      if (this.session.place()) this.#loadMenu();
    });
    this.initializeApp();
    // The import resolves outside the injection context, where inject() would throw, so the
    // injector is kept for the callback.
    const injector = inject(Injector);
    if (settings.supportChatScript)
      void import('#app/support/support-visitor.service').then((m) => injector.get(m.SupportVisitor));
    this.#identity.authState.subscribe((user) => {
      // The state also emits when nobody is signed in, and then no status may be set.
      if (!isSignedIn(user)) return;
      this.#currentUser.setUserStatus('online');
      this.#currentUser.syncUserStatus();
    });
    // A signal, so the window title below follows the menu. The title of an active sub-page wins
    // over that of its page.
    const page = inject(TranslateService).translate(() => {
      const { activePage, activeSubPage } = this.menu.active();
      return (activePage && (activeSubPage ?? activePage).title) ?? '';
    });
    const title = inject(Title);
    // The filter drops a hidden menu's false and an empty title, which leaves the app's name
    // without a separator.
    effect(() => title.setTitle([this.showsMenu() && page(), 'Kavori'].filter(Boolean).join(' · ')));
  }

  initializeApp(): void {
    registerServiceWorker(this.#platform.type === PlatformType.Mobile);
    // Registering the service worker doesn't wait for the platform, but the device calls and the
    // back button do.
    void this.#platform.ready().then(() => {
      this.#device.hideSplashScreen();
      if (this.#platform.is('ios')) this.#device.styleStatusBar(BRAND);
      if (this.#platform.isInstalledApp) {
        this.#device.ignoreSystemTextZoom();
        this.#device.keepStores();
      }
      this.#device.backButton.subscribe(() => void this.#goBack());
    });
  }

  /** Closes what is open: the indicator of running work, a modal, a notice or another overlay. Else goes back a page. */
  async #goBack(): Promise<void> {
    // The last entry is also the one that the template shows, so the button closes the cover that
    // the user sees.
    const cover = this.dialogs.busy().at(-1);
    const notice = this.#notices.notices().at(-1);
    // With a modal open, the notice stays and the press goes on to handleBackButton. The app exits
    // only if that resolves to a falsy value.
    if (cover) this.dialogs.uncover(cover);
    else if (notice && !document.querySelector('.cdk-overlay-pane.modal')) this.#notices.dismiss(notice.id);
    else if (!(await this.#navigation.handleBackButton())) await this.#signOut.exitMobileApp();
  }

  /**
   * Tries until an import succeeds. Each failure waits for its pause and hands the doubled one to
   * the next attempt: 1, 2, 4 and 8 seconds, then 15, because 16,000 is cut to LONGEST_PAUSE.
   */
  #loadMenu(pause = FIRST_PAUSE): void {
    if (this.#menuAskedFor) return;
    this.#menuAskedFor = true;
    import('#app/menu/side-menu.component').then(
      ({ SideMenuComponent }) => this.sideMenu.set(SideMenuComponent),
      () => {
        // Must be cleared before the retry, which would otherwise return at its first line. During
        // the pause, the effect can also start an attempt.
        this.#menuAskedFor = false;
        setTimeout(() => this.#loadMenu(Math.min(pause * 2, LONGEST_PAUSE)), pause);
      },
    );
  }

  /**
   * Following the link would change the address, so the focus is moved by hand. The main element
   * can take it because it has a tabindex.
   */
  protected toContent(event: Event, content: HTMLElement): void {
    event.preventDefault();
    content.focus();
  }
}
