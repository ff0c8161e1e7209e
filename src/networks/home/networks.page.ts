import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, merge, pairwise, tap } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import type { RealEstate } from '#core/agency/real-estate';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { TakesFocusDirective } from '#core/navigation/takes-focus.directive';
import { Reading } from '#core/requests/reading';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { RealEstatePage } from '../agency/real-estate.page';
import { NetworkDetailsPage } from '../details/network-details.page';
import { Memberships } from '../inputs/memberships.service';
import { NetworkCardComponent } from '../inputs/network-card.component';
import { NetworkFeedComponent } from '../inputs/network-feed.component';
import type { Network } from '../network';
import { isParticipant } from '../network-membership';
import { NetworkService } from '../network.service';
import { AvailablePropertiesComponent } from './available-properties.component';
import { InvitationsReceivedCardComponent } from './invitations-received-card.component';
import { InvitationsSentCardComponent } from './invitations-sent-card.component';
import { NetworkAboutCardComponent } from './network-about-card.component';
import { NetworkListComponent } from './network-list.component';

/**
 * Shows the agency's networks, the feed and properties of the selected one, and unanswered invitations. On small
 * screens the selected entry covers the page.
 */
@Component({
  selector: 'networks-page',
  imports: [
    AvailablePropertiesComponent,
    InvitationsReceivedCardComponent,
    InvitationsSentCardComponent,
    NetworkAboutCardComponent,
    NetworkCardComponent,
    NetworkDetailsPage,
    NetworkFeedComponent,
    NetworkListComponent,
    PageHeaderComponent,
    ReadingNoteComponent,
    SeparateLineComponent,
    RealEstatePage,
    TakesFocusDirective,
    TranslatePipe,
  ],
  templateUrl: './networks.page.html',
  styleUrl: './networks.page.css',
})
export class NetworksPage {
  readonly database = input<string>();
  readonly network = input<Network>();

  readonly #screen = inject(Screen);
  readonly #navigation = inject(Navigation);
  readonly #networks = inject(NetworkService);
  readonly #parameters = inject(ParametersService);
  protected readonly user = inject(CurrentUserService).user;
  protected readonly unseen = toSignal(this.#networks.unseenPosts());
  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);

  protected readonly parameters = new Reading(() => this.#parameters.getParameters());
  protected readonly networkInvitations = new Reading(() => this.#networks.getInvitations());
  protected readonly networks = new Reading(() =>
    this.#networks.getNetworks().pipe(
      // A request to join may have been accepted since the sign-in, so watch the current networks.
      tap(({ networks_active }) =>
        this.#networks.initNetworkListeners(networks_active.networks.map(({ db_id }) => String(db_id))),
      ),
    ),
  );
  protected readonly pending = computed(() => this.networks.value()?.networks_pending?.networks ?? []);

  protected readonly ownDatabase = computed(() => (this.user() ? getCurrentDatabase(this.user()!.profile) : ''));
  protected readonly realEstate = computed((): RealEstate | undefined => {
    const parameters = this.parameters.value();
    return parameters && { ...parameters.real_estate_data, database: this.ownDatabase() };
  });

  readonly #named = computed(() => this.database() ?? this.network()?.database);
  /** The key of the entry whose feed shows: a network, or the agency itself. Empty until the user selects one. */
  protected readonly selected = computed(() => this.#named() ?? '');
  protected readonly networkSelected = computed(() =>
    this.networks.value()?.networks_active.networks.find(({ database }) => database === this.selected()),
  );
  protected readonly hasFeed = computed(
    () => !!this.selected() && (!!this.networkSelected() || this.selected() === this.ownDatabase()),
  );

  /** The entry whose about panel the user has opened. It closes when another entry is selected. */
  protected readonly networkGroup = linkedSignal<string | undefined, string | undefined>({
    source: this.#named,
    computation: () => undefined,
  });
  protected readonly about = computed(() => {
    if (this.networkGroup()) return this.networkGroup();
    // Users who don't belong to the network see its details, where they can join, instead of its feed.
    if (this.onDesktop()) return this.networks.value() && !this.hasFeed() ? this.selected() : undefined;
    return this.#named();
  });

  constructor() {
    const { changed, left } = inject(Memberships);
    const leaving = left.pipe(tap((database) => this.#forget(database)));
    const counters = inject(MenuCounters);
    // Every new invitation or request creates a notification.
    const notified = toObservable(computed(() => counters.count('notifications'))).pipe(
      pairwise(),
      filter(([before, now]) => now > before),
    );
    merge(changed, leaving, notified, this.#screen.shownAgain)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.refresh());
  }

  protected refresh(): void {
    void this.networks.again();
    void this.networkInvitations.again();
    if (!this.parameters.value()) void this.parameters.again();
  }

  protected selectNetwork(network: Network): void {
    // Shows the feed of a network that was just joined or created before the lists are read again.
    if (isParticipant(network.member_found))
      this.#changeActive((all) =>
        all.some(({ database }) => database === network.database) ? all : [...all, network],
      );
    if (this.onDesktop()) this.#select(network.database);
    else this.showAbout(network.database);
  }

  protected selectRealEstate(): void {
    if (this.onDesktop()) this.#select(this.ownDatabase());
    else this.showAbout(this.ownDatabase());
  }

  /** On small screens it opens as a page of its own, so that going back closes it. */
  protected showAbout(database: string): void {
    if (this.onDesktop()) this.networkGroup.set(database);
    else void this.#navigation.push(database === this.ownDatabase() ? 'networks' : 'network-details', { database });
  }

  protected closeAbout(): void {
    // The user may have edited the agency's data there.
    if (this.about() === this.ownDatabase()) void this.parameters.again();
    if (this.networkGroup()) this.networkGroup.set(undefined);
    else if (!this.onDesktop() && this.#navigation.canGoBack()) this.#screen.close();
    else this.#select(undefined);
  }

  #select(database: string | undefined): void {
    this.networkGroup.set(undefined);
    this.#screen.setParams({ database, network: undefined });
  }

  #forget(database: string): void {
    if (this.onDesktop() && this.selected() === database) this.#select(undefined);
    this.#changeActive((all) => all.filter((network) => network.database !== database));
  }

  #changeActive(change: (networks: Network[]) => Network[]): void {
    this.networks.value.update(
      (lists) => lists && { ...lists, networks_active: { networks: change(lists.networks_active.networks) } },
    );
  }
}
