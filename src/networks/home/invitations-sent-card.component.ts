/*
 * Renders the user's pending requests to join networks, opens a network on request and withdraws a
 * request. It works on a local copy of the pending list, from which a row is removed once
 * Memberships reports that the withdrawal succeeded. Two signals derived from that copy decide
 * whether the list is cut and whether the button that expands it is there. Opening a network is
 * left to the host, which receives the network through an output.
 */
import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { pictureAt } from '#core/files/picture-size';
import type { CurrentUser } from '#core/user/user-profile';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { MemberCountComponent } from '../inputs/member-count.component';
import { Memberships } from '../inputs/memberships.service';
import type { Network, NetworkLists } from '../network';

/** The number of rows that desktops show until the user expands the list. */
const FEW = 2;

/** The user's requests to join a network that haven't been answered. */
@Component({
  selector: 'invitations-send-card',
  imports: [ItemEmptyMessageComponent, MemberCountComponent, ProfileImageComponent, TranslatePipe],
  template: `
    <h2>{{ 'invitations_sent' | translate }}</h2>
    @if (userRequestedNetworks().length) {
      <ul>
        @for (network of userRequestedNetworks(); track network.database) {
          <li>
            <button type="button" class="entry" (click)="openNetworkPage(network)">
              <profile-image
                [profileImageUrl]="pictureAt(network.profile_image_url, 40)"
                [letterProfileImage]="network.name.charAt(0)"
              />
              <span class="lines">
                <b>{{ network.name }}</b>
                <small><member-count [count]="network.total_members" /></small>
              </span>
            </button>
            @let busy = withdrawing().includes(network.database);
            <button type="button" class="button" [attr.aria-busy]="busy" (click)="cancelRequest(network)">
              @if (busy) {
                <span class="spinner"></span>
              }
              {{ 'cancel_request' | translate }}
            </button>
          </li>
        }
      </ul>
      @if (folds()) {
        <button type="button" class="text-link more" (click)="showAllInvitations.set(!showAllInvitations())">
          {{ (showAllInvitations() ? 'see_less' : 'show_more') | translate }}
        </button>
      }
    } @else {
      <item-empty-message icon="" message="no_pending_invitations" />
    }
  `,
  styleUrls: ['../inputs/entry.css', './side-card.css'],
  host: { class: 'card' },
})
export class InvitationsSentCardComponent {
  readonly networks = input.required<NetworkLists>();
  readonly user = input.required<CurrentUser>();
  readonly onSelectNetwork = output<Network>();

  readonly #memberships = inject(Memberships);
  /**
   * Without pending networks in the input this is an empty list, and the template shows its
   * message instead of rows. A new input value discards the local removals.
   */
  readonly #pending = linkedSignal(() => this.networks().networks_pending?.networks ?? []);
  /**
   * Holds the databases of the rows being withdrawn, so that several can be busy at once, each
   * with its own spinner. Updates build a new array, because a signal doesn't notify when it is
   * given the same reference.
   */
  protected readonly withdrawing = signal<readonly string[]>([]);
  protected readonly pictureAt = pictureAt;

  /**
   * A plain signal, so the user's choice outlasts changes to the list.
   */
  protected readonly showAllInvitations = signal(false);
  /**
   * Also controls the button. With 3 requests on a desktop, 2 rows and the button show. After one
   * is withdrawn, 2 > 2 is false, so the button goes and both remaining rows show.
   */
  protected readonly folds = computed(() => screenType() === ScreenType.desktop && this.#pending().length > FEW);
  protected readonly userRequestedNetworks = computed(() =>
    this.folds() && !this.showAllInvitations() ? this.#pending().slice(0, FEW) : this.#pending(),
  );

  openNetworkPage(network: Network): void {
    this.onSelectNetwork.emit(network);
  }

  async cancelRequest(network: Network): Promise<void> {
    const { database } = network;
    // The busy button is marked with aria-busy but not disabled, so a second click does arrive
    // here and must not send another request.
    if (this.withdrawing().includes(database)) return;
    this.withdrawing.update((all) => [...all, database]);
    if (await this.#memberships.withdraw(network, this.user()))
      this.#pending.update((all) => all.filter((other) => other.database !== database));
    // Runs after success and after a falsy result. In the second case the row is still there, and
    // its button works again.
    this.withdrawing.update((all) => all.filter((other) => other !== database));
  }
}
