/*
 * Reads a network together with the agency's parameters and decides from both whether the user
 * belongs to it. Reading starts from the database input and is repeated whenever Memberships
 * reports a change, so joining or leaving elsewhere shows up here. The page also holds the
 * property filter for the network, which starts afresh with each database. Menu actions, editing
 * and closing go through the navigation or the network services, and closing depends on whether
 * the page stands alone or is a pane.
 */
import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { Reading } from '#core/requests/reading';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { PropertyFilterComponent } from '#properties/inputs/filter/property-filter.component';
import type { PropertySearch } from '#properties/property-search';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { Memberships } from '../inputs/memberships.service';
import { NetworkActions } from '../inputs/network-actions.service';
import type { Network } from '../network';
import { findNetworkMember, isParticipant, managesNetwork } from '../network-membership';
import { NetworkService } from '../network.service';
import { NetworkAssociationPageComponent } from './network-association-page.component';
import { NetworkPageComponent } from './network-page.component';

/** An empty filter would start with the last search among the agency's own properties, so an interest is set. */
const NO_FILTER: PropertySearch = { interest: 'buy' };

/** A network as a page, or as a pane of the networks page. Users who don't belong to it can join here. */
@Component({
  selector: 'page-network-details',
  imports: [
    ItemEmptyMessageComponent,
    NetworkAssociationPageComponent,
    NetworkPageComponent,
    ProfileImageComponent,
    PropertyFilterComponent,
    ReadingNoteComponent,
    TranslatePipe,
  ],
  templateUrl: './network-details.page.html',
  styleUrls: ['../inputs/pane-header.css', './network-details.page.css'],
})
export class NetworkDetailsPage {
  readonly database = input.required<string>();
  readonly onCloseAbout = output<true>();

  readonly #screen = inject(Screen);
  readonly #navigation = inject(Navigation);
  readonly #networks = inject(NetworkService);
  readonly #parameters = inject(ParametersService);
  readonly #actions = inject(NetworkActions);
  readonly #memberships = inject(Memberships);
  readonly #isAdmin = inject(PermissionStoreService).isAdmin;
  protected readonly user = inject(CurrentUserService).user;

  /**
   * Network and parameters are needed together to judge membership. forkJoin emits once both
   * requests have completed, and an error in either one fails the whole reading.
   */
  protected readonly read = new Reading(
    (database: string) =>
      forkJoin({ network: this.#networks.getNetwork(database), parameters: this.#parameters.getParameters() }),
    this.database,
  );
  /**
   * False as long as the reading or the user is missing, so false alone doesn't prove that the
   * user is an outsider.
   */
  protected readonly belongs = computed(() => {
    const [read, user] = [this.read.value(), this.user()];
    return !!read && !!user && isParticipant(findNetworkMember(undefined, read.network, user, read.parameters));
  });
  /**
   * Falls back to closed when another network is shown, in step with the search below, which is
   * cleared by the same change.
   */
  protected readonly showFilter = linkedSignal({ source: this.database, computation: () => false });
  protected readonly search = linkedSignal<string, PropertySearch | undefined>({
    source: this.database,
    computation: () => undefined,
  });
  /**
   * An undefined search means that nothing has been chosen for this network yet; only then does
   * the preset interest apply.
   */
  protected readonly filterParams = computed(() => this.search() ?? NO_FILTER);

  constructor() {
    // takeUntilDestroyed takes the component's lifetime from the injection context, so without an
    // argument it works here but not in a method called later.
    this.#memberships.changed.pipe(takeUntilDestroyed()).subscribe(() => void this.read.again());
  }

  /**
   * Offers the actions that fit the user and runs the chosen one. Each && leaves false in the list
   * where its condition fails, while 'properties_available' is offered to everybody. For an owner
   * who also manages the network all three are present. If nothing is chosen, none of the
   * comparisons matches and nothing happens.
   */
  async showSubmenu(event: Event, network: Network): Promise<void> {
    // The menu must not be opened before the user is loaded, because the profile and uid are read
    // right away.
    const user = this.user()!;
    const action = await this.#actions.choose(event, [
      managesNetwork(network, user.profile, this.#isAdmin()) && 'network_edit',
      'properties_available',
      network.user_owner_id === user.uid && 'activate_a_portal_for_this_network',
    ]);
    if (action === 'network_edit') this.edit(network);
    if (action === 'properties_available') this.#actions.openPropertiesPage(network.database);
    if (action === 'activate_a_portal_for_this_network') await this.#actions.createPortalNetwork(network);
  }

  /**
   * Opens the wizard with a callback for when the network has been altered. The callback first
   * informs all listeners of membership changes, then returns the promise of a new reading, so its
   * caller can wait for that.
   */
  protected edit(network: Network): void {
    const refreshNetwork = (): Promise<void> => {
      this.#memberships.changed.next();
      return this.read.again();
    };
    void this.#navigation.push('NetworkWizardComponent', { network, refreshNetwork });
  }

  /**
   * Swaps in a network that is already at hand without a request. The parameters are kept, and
   * belongs is computed again from the new pair. If nothing has been read yet, the value stays as
   * it is.
   */
  protected show(network: Network): void {
    this.read.value.update((read) => read && { ...read, network });
  }

  /**
   * A pane asks its host to close it. As a screen of its own the page goes back if it can; opened
   * directly, with nothing to go back to, it leads to the networks screen instead.
   */
  protected close(): void {
    if (this.#screen.name !== 'network-details') this.onCloseAbout.emit(true);
    else if (this.#navigation.canGoBack()) this.#screen.close();
    else void this.#navigation.setRoot('networks');
  }
}
