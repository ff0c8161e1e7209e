import { effect, inject, Injectable, Injector, signal, untracked } from '@angular/core';
import type { ParamsOf, ScreenName } from '#core/navigation/names';
import { MenuService } from '#app/menu/menu.service';
import { isFirstStart } from '#app/sign-in/known-accounts';
import { SignOutService } from '#app/sign-in/sign-out.service';
import { PlatformService } from '#core/environment/platform.service';
import type { KnownScreen } from '#core/navigation/area';
import { Navigation } from '#core/navigation/navigation.service';
import { Registry } from '#core/navigation/registry';
import { NoticeService } from '#core/notices/notice.service';
import { Identity } from '#platform/identity/identity';
import { AgencySession } from './agency-session.service';

const HOME = 'home';
const CALENDAR = 'calendar';
const LOGIN = 'login';
const WELCOME = 'introduction-page';
const AFTER_FIRST_PAGE = 3000;
const FIRST_PAUSE = 1000;
const LONGEST_PAUSE = 15_000;
/** After a change of agency, the calendar opens again after this time. */
const BEFORE_CALENDAR = 500;

/** Opens the right page after the start, a sign-in, a sign-out and a change of agency. */
@Injectable({ providedIn: 'root' })
export class Entrance {
  readonly #session = inject(AgencySession);
  readonly #identity = inject(Identity);
  readonly #navigation = inject(Navigation);
  readonly #registry = inject(Registry);
  readonly #menu = inject(MenuService);
  readonly #signOut = inject(SignOutService);
  readonly #injector = inject(Injector);
  readonly #platform = inject(PlatformService);
  readonly #notices = inject(NoticeService);
  readonly #cameSignedIn = !!this.#identity.currentUser;
  readonly #started = signal(false);
  readonly started = this.#started.asReadonly();
  /** The address that the user had opened before signing in. */
  #wanted = '';
  /** The last user's address. It fills the sign-in form if the session ends by itself. */
  #email = '';
  /** The address of a user who signs in to open another agency. */
  #founder = '';
  /** The page that was open before the change of agency. */
  #reopen: ScreenName | undefined;

  constructor() {
    this.#navigation.gate = (entry) => this.#gate(entry);
    this.#session.left.subscribe(() => {
      this.#reopen ??= this.#menu.pageToReopen();
      this.#navigation.forget();
    });
    // Leave a page for administrators when the user is no longer one.
    effect(() => {
      if (this.#session.userIsAdmin() || this.#session.state() !== 'ready') return;
      untracked(() => this.#navigation.page()?.entry.administrators && void this.#navigation.setRoot(HOME));
    });
    effect(() => {
      const state = this.#session.state();
      const place = this.#session.place();
      untracked(() => {
        if (state === 'signed-out') this.#signedOut();
        else if (state === 'no-account') this.#withoutAccount();
        else if (state === 'ready' && place) this.#arrived();
      });
    });
  }

  /** Lets a user who has an account sign in, and then continues with their new agency. */
  async signInToOpenAgency(email: string): Promise<void> {
    this.#founder = email.trim().toLowerCase();
    await this.#navigation.setRoot(LOGIN, { email });
  }

  #gate({ name, public: isPublic, administrators }: KnownScreen): ScreenName | undefined {
    if (!this.#identity.currentUser) return isPublic ? undefined : this.#entrance();
    if (administrators && this.#session.state() === 'ready' && !this.#session.userIsAdmin()) {
      this.#notices.error('not_permitted', { duration: 1000 });
      return HOME;
    }
    return name === LOGIN && this.#session.state() === 'ready' ? HOME : undefined;
  }

  /** New users of the installed app may not have an account yet. */
  #entrance(): typeof WELCOME | typeof LOGIN {
    return this.#platform.isInstalledApp && isFirstStart() ? WELCOME : LOGIN;
  }

  #arrived(): void {
    this.#email = this.#session.user()?.profile.email ?? '';
    if (!this.#started()) {
      void this.#start();
    } else if (this.#navigation.page()?.entry.name === LOGIN) {
      void this.#openWanted();
    } else if (!this.#navigation.headedFor) {
      void this.#openAgain();
    }
    this.#reopen = undefined;
  }

  #signedOut(): void {
    // The user is signed in, but their record hasn't loaded yet.
    if (this.#identity.currentUser) return;
    this.#reopen = undefined;
    const message = this.#signOut.takeMessage(this.#cameSignedIn || this.#started() ? 'session_ended' : '');
    if (!this.#started()) {
      this.#wanted = location.hash;
      void this.#start().then(() => (message ? this.#navigation.setRoot(LOGIN, { message }) : undefined));
      return;
    }
    const email = this.#email;
    this.#email = '';
    const page = this.#navigation.page()?.entry;
    // After a failed sign-in there are no pages to leave, and shared pages need no user.
    if (!email || (page?.public && page.name !== LOGIN)) return;
    // After a sign-out by the user, the next session starts on the home page. If the session ended by itself, it starts
    // on the same page again.
    this.#wanted = message && location.hash;
    const params = message ? { message, email } : {};
    void this.#navigation.setRoot(LOGIN, params).then(() => this.#insist(LOGIN, params));
  }

  /** The sign-in page shows this message itself and keeps the typed text. */
  #withoutAccount(): void {
    if (this.#navigation.page()?.entry.name !== LOGIN) void this.#signOut.signOut('no_active_account');
  }

  async #start(): Promise<void> {
    this.#started.set(true);
    // The start page for signed-in users belongs to an area, which takes longer to load. The sign-in page doesn't wait
    // for the areas.
    await this.#navigation.start(this.#identity.currentUser ? HOME : this.#entrance());
    void this.#registry.complete().catch(() => undefined);
    await this.#insist(HOME);
    setTimeout(() => prepare(this.#injector), AFTER_FIRST_PAGE);
  }

  async #openWanted(): Promise<void> {
    const wanted = this.#wanted;
    const founder = this.#founder;
    this.#wanted = this.#founder = '';
    this.#navigation.forget();
    const userProfile = this.#session.user()?.profile;
    if (userProfile && userProfile.email === founder) {
      await this.#navigation.setRoot(HOME);
      return void (await this.#navigation.push('signup', { userProfile }));
    }
    if (!(await this.#navigation.openAddress(wanted))) await this.#navigation.setRoot(HOME);
  }

  /** Opens the same page in the new agency, with the home page below it. */
  async #openAgain(): Promise<void> {
    const name = this.#reopen;
    await this.#insist(HOME);
    if (!name || name === HOME || this.#navigation.activePage() !== HOME || !this.#menu.mayOpen(name)) return;
    if (name === CALENDAR) await new Promise((done) => setTimeout(done, BEFORE_CALENDAR));
    await this.#navigation.setRoot(name);
  }

  /** Tries again until the page has loaded, because no other page is open. */
  async #insist(name: typeof HOME | typeof LOGIN, params: ParamsOf<typeof LOGIN> = {}): Promise<void> {
    for (let pause = FIRST_PAUSE; !this.#navigation.headedFor; pause = Math.min(pause * 2, LONGEST_PAUSE)) {
      await this.#navigation.setRoot(name, params);
      if (!this.#navigation.headedFor) await new Promise((done) => setTimeout(done, pause));
    }
  }
}

/**
 * Loads code that must be there before it is needed: the dialog that reports a lost connection, printing with the
 * browser's own command, and deleting the records of signed-out users.
 */
function prepare(injector: Injector): void {
  Promise.all([
    import('#core/navigation/overlays.service'),
    import('#core/dialogs/question.component'),
    import('#core/printing/print.service').then(({ PrintService }) => injector.get(PrintService)),
    import('#core/offline/record-cleanup.service').then(({ RecordCleanup }) => injector.get(RecordCleanup)),
  ]).catch(() => undefined);
}
