/*
 * Places a member's actions inside the network's profile: editing, the switch for properties of
 * the own area, activating a portal, leaving and removing members. Two separate conditions decide
 * who sees the restricted ones: keeps guards editing and removing, ownership guards the portal.
 * The switch reads and writes SharedProperties under the network's database, and the other work is
 * handed to services or to a modal. Editing and the aftermath of leaving are left to the parent
 * through outputs.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { UserProfile } from '#core/user/user-profile';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { Memberships } from '../inputs/memberships.service';
import { NetworkActions } from '../inputs/network-actions.service';
import { SharedProperties } from '../inputs/shared-properties.service';
import type { Network } from '../network';
import { managesNetwork } from '../network-membership';
import { NetworkProfileComponent } from './network-profile.component';

/** The details of a network for its members, with their actions. */
@Component({
  selector: 'network-about',
  imports: [NetworkProfileComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    @let shown = network();
    <network-profile [network]="shown">
      @if (keeps()) {
        <button beside type="button" class="button hide-on-mobile" (click)="edit.emit()">
          <i class="icon" aria-hidden="true">edit</i>{{ 'network_edit' | translate }}
        </button>
      }
      <section class="card">
        <switch-field
          [label]="'properties_only_my_area' | translate"
          [description]="'properties_only_my_area_note' | translate"
          [checked]="shared.onlyMyArea(shown.database)"
          (checkedChange)="shared.setOnlyMyArea(shown.database, $event)"
        />
        @if (isNetworkGroupOwner()) {
          <button type="button" class="action" (click)="createPortalNetwork()">
            <i class="icon" aria-hidden="true">language</i>{{ 'activate_a_portal_for_this_network' | translate }}
          </button>
        }
        <button type="button" class="action leave" [attr.aria-busy]="leaving()" (click)="leaveNetwork()">
          <i class="icon" aria-hidden="true">logout</i>{{ 'leave_network' | translate }}
        </button>
        @if (keeps()) {
          <button type="button" class="action" (click)="searchMemberNetwork()">
            <i class="icon" aria-hidden="true">person_remove</i>{{ 'remove_member_network' | translate }}
          </button>
        }
      </section>
    </network-profile>
  `,
  styles: `
    section {
      overflow: hidden;
    }
    switch-field {
      display: block;
      padding: 10px 18px 14px;
    }
    .action {
      display: flex;
      align-items: center;
      gap: 12px;
      inline-size: 100%;
      min-block-size: 48px;
      padding: 8px 18px;
      border-block-start: 1px solid var(--line);
      outline-offset: -3px;
      font-weight: 550;
      text-align: start;
    }
    .action:hover {
      background: var(--field);
    }
    .leave {
      color: var(--danger);
    }
  `,
})
export class NetworkAboutComponent {
  readonly network = input.required<Network>();
  readonly user = input.required<UserProfile>();
  readonly edit = output();
  /**
   * Tells the parent that the membership has ended; this component doesn't navigate away by
   * itself.
   */
  readonly afterLeaveNetwork = output<true>();

  readonly #navigation = inject(Navigation);
  readonly #memberships = inject(Memberships);
  readonly #actions = inject(NetworkActions);
  readonly #isAdmin = inject(PermissionStoreService).isAdmin;
  protected readonly shared = inject(SharedProperties);

  /**
   * Marks the button as busy and also locks leaveNetwork, since aria-busy alone doesn't stop
   * further clicks.
   */
  protected readonly leaving = signal(false);
  /**
   * Compares ids only. Unlike keeps, it ignores the admin flag, so an admin who isn't the owner
   * doesn't see the portal button.
   */
  protected readonly isNetworkGroupOwner = computed(() => this.network().user_owner_id === this.user().uid);
  /**
   * Recomputed when the network, the user or the admin flag changes, so the buttons for editing
   * and removing follow without a reload.
   */
  protected readonly keeps = computed(() => managesNetwork(this.network(), this.user(), this.#isAdmin()));

  /**
   * Ends the membership at most once at a time: a second click returns at once while the first is
   * still waiting.
   */
  async leaveNetwork(): Promise<void> {
    if (this.leaving()) return;
    this.leaving.set(true);
    // The result tells whether the user really left. If it is falsy, the button is released again
    // and the parent hears nothing.
    const left = await this.#memberships.leave(this.network(), this.user().uid);
    this.leaving.set(false);
    if (left) this.afterLeaveNetwork.emit(true);
  }

  /**
   * The modal's code is imported on demand, so it isn't loaded with this component. It receives
   * just the database, which it needs for both searching and removing.
   */
  async searchMemberNetwork(): Promise<void> {
    const { NetworkMembersModalComponent } = await import('./network-members-modal.component');
    await this.#navigation.openModal(NetworkMembersModalComponent, { networkDatabase: this.network().database }, SLIM);
  }

  /**
   * The button is shown to the owner only, but this method doesn't check that itself, so another
   * caller has to.
   */
  createPortalNetwork(): Promise<void> {
    return this.#actions.createPortalNetwork(this.network());
  }
}
