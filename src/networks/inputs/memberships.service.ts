import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Subject } from 'rxjs';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { readChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { CurrentUser } from '#core/user/user-profile';
import type { Network, NetworkInvitation } from '../network';
import { isParticipant, withMembership, withoutMembership } from '../network-membership';
import { NetworkService } from '../network.service';

const BRIEF = { duration: 2000 };

/** Joins and leaves networks, the same way on all screens. Each method shows its own errors. */
@Injectable({ providedIn: 'root' })
export class Memberships {
  readonly #networks = inject(NetworkService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  /** Emits when members joined or left or a network was edited. Screens then read their networks again. */
  readonly changed = new Subject<void>();
  /** Emits the network that the user has left. */
  readonly left = new Subject<string>();

  /** Joins a network or asks to join. Administrators accept the terms first. Returns the changed network. */
  async join(
    network: Network,
    user: CurrentUser,
    { namespace_administrator }: Pick<AgencyParameters, 'namespace_administrator'>,
  ): Promise<Network | undefined> {
    const terms = user.uid === namespace_administrator ? await this.#showUserAdmMessage() : { all: undefined };
    if (!terms) return undefined;
    try {
      const change = await firstValueFrom(this.#networks.addNetworkGroupMember(network.database, user.uid, terms.all));
      return this.#entered(withMembership(network, change, user.uid));
    } catch (key) {
      this.#notices.error(String(key), BRIEF);
      return undefined;
    }
  }

  /** Withdraws the user's request to join. Returns the changed network. */
  async withdraw(network: Network, user: CurrentUser): Promise<Network | undefined> {
    const database = agencyOf(user);
    try {
      const { member, real_estate } = await firstValueFrom(
        this.#networks.networkInvitationRequest('cancel', user.uid, network.database, database),
      );
      if (!member && !real_estate) return undefined;
    } catch {
      this.#notices.error('invitation_request_canceled_error', BRIEF);
      return undefined;
    }
    this.#notices.show('invitation_request_canceled', BRIEF);
    this.changed.next();
    return withoutMembership(network, user.uid, database);
  }

  /** Answers an invitation or another user's request to join. Returns whether that was possible. */
  async answer(
    kind: 'accept' | 'cancel',
    { user_id, network_database, database }: NetworkInvitation,
  ): Promise<boolean> {
    try {
      await firstValueFrom(this.#networks.networkInvitationRequest(kind, user_id, network_database, database));
    } catch {
      this.#notices.error('network_error_get');
      return false;
    }
    this.changed.next();
    return true;
  }

  async leave(network: Network, uid: string): Promise<boolean> {
    try {
      await firstValueFrom(this.#networks.removeNetworkGroupMember(network.database, uid, ''));
    } catch (key) {
      this.#notices.error(String(key));
      return false;
    }
    this.#networks.removeNetworkListener(String(network.db_id));
    this.left.next(network.database);
    return true;
  }

  #entered(network: Network): Network {
    if (isParticipant(network.member_found)) this.#networks.addNetworkListener(String(network.db_id));
    this.changed.next();
    return network;
  }

  async #showUserAdmMessage(): Promise<{ all: boolean } | undefined> {
    const { NetworkTermsComponent } = await import('./network-terms.component');
    return this.#navigation.openModal(
      NetworkTermsComponent,
      {},
      { style: 'modal-desktop-slim-size networkgroup-warning', role: 'alertdialog', closeOnOutside: false },
    );
  }
}

const agencyOf = ({ profile }: CurrentUser): string => readChoice(currentDatabase) || profile.database;
