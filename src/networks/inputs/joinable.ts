import { computed, DestroyRef, Directive, inject, input, model, signal } from '@angular/core';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { CurrentUser } from '#core/user/user-profile';
import type { Network } from '../network';
import { findNetworkMember } from '../network-membership';
import { Memberships } from './memberships.service';

/** Shows the user's membership and lets them change it, one action at a time. The host holds the network. */
@Directive()
export abstract class Joinable {
  readonly network = model.required<Network>();
  readonly user = input.required<CurrentUser>();
  readonly parameters = input.required<Pick<AgencyParameters, 'namespace_administrator'>>();

  readonly #memberships = inject(Memberships);
  readonly #life = inject(DestroyRef);
  protected readonly busy = signal(false);
  protected readonly memberFound = computed(() =>
    findNetworkMember(undefined, this.network(), this.user(), this.parameters()),
  );

  addMemberToNetworkGroup(): Promise<void> {
    return this.#change((network) => this.#memberships.join(network, this.user(), this.parameters()));
  }

  cancelRequest(): Promise<void> {
    return this.#change((network) => this.#memberships.withdraw(network, this.user()));
  }

  async #change(step: (network: Network) => Promise<Network | undefined>): Promise<void> {
    if (this.busy()) return;
    this.busy.set(true);
    const changed = await step(this.network());
    this.busy.set(false);
    // While waiting, the host may have shown another network or removed this component.
    if (changed?.database === this.network().database && !this.#life.destroyed) this.network.set(changed);
  }
}
