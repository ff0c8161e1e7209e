/*
 * Lists the active networks, below a button that opens the dialog for adding one. The template
 * reads a computed list that merges the networks from the input with the live numbers of unseen
 * posts. Selecting a network, adding one and asking for its details end in outputs, so the host
 * decides what to show. The menu and the highlighted row exist only on desktops.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import type { CurrentUser } from '#core/user/user-profile';
import { NetworkActions } from '../inputs/network-actions.service';
import type { Network, NetworkLists } from '../network';
import { NetworkService } from '../network.service';
import { NetworkItemComponent } from './network-item.component';

/** The user's networks, with a button to join another one. */
@Component({
  selector: 'network-list',
  imports: [NetworkItemComponent, TranslatePipe],
  template: `
    <ul [attr.aria-label]="'social_networking' | translate">
      <li class="row">
        <button type="button" class="add" (click)="addNetworkGroup()">
          <i class="icon" aria-hidden="true">add</i>{{ 'network_add' | translate }}
        </button>
      </li>
      @for (network of active(); track network.database) {
        @let selected = onDesktop() && network.database === networkSelected()?.database;
        <li class="row" [class.selected]="selected">
          <button type="button" [attr.aria-current]="selected || null" (click)="getNetworkFeed(network)">
            <network-item [network]="network" [userId]="user().uid" />
          </button>
          @if (onDesktop()) {
            <button
              type="button"
              class="icon-button"
              aria-haspopup="menu"
              [attr.aria-label]="('actions' | translate) + ': ' + network.name"
              (click)="showSubmenu($event, network)"
            >
              <i class="icon" aria-hidden="true">more_vert</i>
            </button>
          }
        </li>
      }
    </ul>
    @if (!active().length) {
      <p>{{ 'network_none_yet' | translate }}</p>
    }
  `,
  styleUrl: './list-row.css',
  styles: `
    ul {
      margin: 0;
      padding: 8px 0;
      list-style: none;
    }
    .add {
      color: var(--link);
      font-weight: 550;
    }
    .add .icon {
      display: grid;
      place-items: center;
      inline-size: var(--size, 40px);
      block-size: var(--size, 40px);
      border: 1px dashed var(--brand-second);
      border-radius: 50%;
    }
    p {
      margin: 8px 16px;
      color: var(--ink-second);
    }
    @media (max-width: 1023px) {
      ul {
        --size: 52px;
        display: grid;
        grid-template-columns: repeat(auto-fill, minmax(112px, 1fr));
        gap: 8px;
        padding: 0;
        font-size: 14px;
        line-height: 18px;
      }
      ul .row {
        align-items: stretch;
        padding: 0;
      }
      ul .row > button {
        flex-direction: column;
        gap: 8px;
        padding: 14px 6px 12px;
        border: 1px solid var(--line);
        border-radius: var(--corner-card);
        background: var(--card);
        text-align: center;
      }
    }
  `,
})
export class NetworkListComponent {
  readonly networks = input.required<NetworkLists>();
  readonly user = input.required<CurrentUser>();
  /**
   * Compared by database and not by object, because the rows can be copies made in the computed
   * list below.
   */
  readonly networkSelected = input<Network>();
  /** The current number of unseen posts, by network. */
  readonly unseen = input<Record<string, number>>();
  readonly onSelectNetwork = output<Network>();
  readonly onShowNetworkAbout = output<Network>();
  /**
   * Follows onSelectNetwork after a network was added, so the host hears of the selection first.
   */
  readonly onAfterAddNetwork = output<true>();

  readonly #navigation = inject(Navigation);
  readonly #networks = inject(NetworkService);
  readonly #actions = inject(NetworkActions);

  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  /**
   * Until the unseen numbers arrive, the networks keep the new_posts they were read with. After
   * that the numbers decide alone: with { '7': 3 }, the network with db_id 7 shows 3, and one with
   * db_id 8 shows 0 whatever it had before. The rows are copied so that the input's objects stay
   * unchanged.
   */
  protected readonly active = computed(() => {
    const [{ networks }, unseen] = [this.networks().networks_active, this.unseen()];
    return unseen ? networks.map((one) => ({ ...one, new_posts: unseen[String(one.db_id)] ?? 0 })) : networks;
  });

  getNetworkFeed(network: Network): void {
    this.onSelectNetwork.emit(network);
  }

  async addNetworkGroup(): Promise<void> {
    // Imported on demand, so the dialog's code isn't needed to show the list.
    const { AddNetworkComponent } = await import('../add/add-network.component');
    const network = await this.#navigation.openModal(AddNetworkComponent, {}, LARGE_FORM);
    // Closing the dialog without a network leaves the list and the selection as they are.
    if (!network) return;
    // Unseen posts are looked up by db_id as text, and the listener is registered under the same
    // form of the id.
    this.#networks.addNetworkListener(String(network.db_id));
    this.onSelectNetwork.emit(network);
    this.onAfterAddNetwork.emit(true);
  }

  /**
   * Waits for the user's choice in the menu and then runs the matching action. A result that
   * matches none of them does nothing.
   */
  async showSubmenu(event: Event, network: Network): Promise<void> {
    const action = await this.#actions.choose(event, [
      'about',
      'properties_available',
      network.user_owner_id === this.user().uid && 'activate_a_portal_for_this_network',
    ]);
    if (action === 'about')
      this.#networks.getNetwork(network.database).subscribe({
        // Passes on the network as just read, not the row, whose new_posts may have been replaced
        // for display.
        next: (current) => this.onShowNetworkAbout.emit(current),
        // A failed reading opens nothing. Without this handler, RxJS would report it as an
        // uncaught error.
        error: () => undefined,
      });
    if (action === 'properties_available') this.#actions.openPropertiesPage(network.database);
    if (action === 'activate_a_portal_for_this_network') await this.#actions.createPortalNetwork(network);
  }
}
