/*
 * Puts the home page together from the user's profile, the clock and a `Dashboard` that lives as
 * long as the page. `dateNow` feeds the greeting and the date, the profile gives the name and the
 * agency, and the dashboard's shown cards are dealt into columns. The settings screen gets the
 * current lists, and the cards are rebuilt only if it reports a save. When the address brings a
 * `code`, the page also opens the authorization for adverts while it is being built.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { screenType } from '#core/environment/screen-type';
import { BrowserHistory } from '#core/navigation/browser-history';
import { Navigation } from '#core/navigation/navigation.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { AppConstants } from '#core/utils/app-constants';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { clockMoves } from './card-data';
import { CardPlaceComponent } from './card-place.component';
import { Dashboard } from './dashboard';
import { inColumns } from './dashboard-items';
import { greetingAt } from './greeting';

/** The first page after the sign-in: greeting, shortcuts and the agency's figures. */
@Component({
  selector: 'home-page',
  imports: [CardPlaceComponent, PageHeaderComponent, RegisteredBlockComponent, TranslatePipe],
  templateUrl: './home.page.html',
  styleUrl: './home.page.css',
  providers: [Dashboard],
})
export class HomePage {
  readonly #users = inject(CurrentUserService);
  readonly #dates = inject(Dates);
  readonly #navigation = inject(Navigation);
  /**
   * Fields are initialized from top to bottom, and the initializer of `authorization` already uses
   * this service, the two below and `currentDatabase`, so they must stay above it.
   */
  readonly #history = inject(BrowserHistory);
  readonly #api = inject(ApiUrlService);
  readonly #device = inject(Device);
  protected readonly dashboard = inject(Dashboard);
  protected readonly user = this.#users.user;
  protected readonly isOnline = inject(ConnectionStatusService).online;
  protected readonly version = AppConstants.VERSION;
  protected readonly socialLinks = settings.makerAccounts;
  protected readonly dateNow = signal(Date.now());

  protected readonly greeting = computed(() => greetingAt(this.dateNow()));
  /**
   * A blank first name counts as missing, and the first word of the full name takes its place.
   */
  protected readonly firstname = computed(() => {
    const { firstname, fullname = '' } = this.user()?.profile ?? {};
    return firstname?.trim() || fullname.split(' ')[0];
  });
  protected readonly today = computed(() => this.#dates.format(this.dateNow(), 'fullDate'));
  protected readonly currentDatabase = computed(() => (this.user() ? getCurrentDatabase(this.user()!.profile) : ''));
  protected readonly agency = computed(
    () => this.user()?.profile.databases_config.find(({ database }) => database === this.currentDatabase())?.name,
  );
  /**
   * One column more than the number of the screen type: type 2 gives three columns, and seven
   * cards numbered from 0 go 0 3 6, 1 4 and 2 5.
   */
  protected readonly columns = computed(() => inColumns(this.dashboard.shown(), screenType() + 1));

  readonly #showUpdatePopover = signal(true);
  /**
   * Any difference between the versions counts, also when the profile has none stored yet.
   */
  protected readonly hasUpdates = computed(
    () => this.#showUpdatePopover() && !!this.user() && this.user()!.profile.last_version !== this.version,
  );
  /** Browsers may block a window that opens without a tap, so the page also shows a button. */
  protected readonly authorization = signal(this.#get_mercado_livre_token());

  constructor() {
    // Without an argument `takeUntilDestroyed` needs an injection context, so this has to run
    // while the page is constructed.
    clockMoves.pipe(takeUntilDestroyed()).subscribe(() => this.dateNow.set(Date.now()));
  }

  protected async openSettings(): Promise<void> {
    // `user_items` goes in unfiltered, with cards that this agency doesn't offer, since saving
    // must keep their places; `all_items` is already limited to the offered ones.
    const params = {
      user_doc_id: this.user()!.uid,
      user_items: this.dashboard.userDashboardItems(),
      all_items: this.dashboard.allDashboardItems(),
    };
    const style = 'modal-tablet-full-screen dashboard-modal-desktop-slim-size';
    if (await this.#navigation.openModal('dashboard-settings', params, { style })) this.dashboard.rebuild();
  }

  protected openLastVersionViewed(): void {
    const style = 'modal-tablet-full-screen notification-side-menu';
    void this.#navigation.openModal('KavoriUpdatesComponent', {}, { style });
    this.closeNotification();
  }

  protected closeNotification(): void {
    // If this fails, the notice only appears once more.
    if (this.hasUpdates()) this.#users.setLastVersionViewed(this.version).catch(() => undefined);
    // Has to come after the check above: `hasUpdates` reads this signal too, so setting it first
    // would keep the version from being saved.
    this.#showUpdatePopover.set(false);
  }

  /** Mercado Livre redirects users back with a code, which the server exchanges for the agency's authorization. */
  #get_mercado_livre_token(): string {
    const code = this.#history.takeFromSearch('code');
    if (!code) return '';
    // Both values are encoded, since a slash in the database or an ampersand in the code would
    // otherwise change the path or the query.
    const database = encodeURIComponent(this.currentDatabase());
    const address = `${this.#api.apiUrl()}/adverts/${database}/auth-mercado-livre?code=${encodeURIComponent(code)}`;
    this.#device.openInSystem(address);
    return address;
  }
}
