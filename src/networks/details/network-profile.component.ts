import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { UserActions } from '#users/user-actions.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { NetworkDetailsInfoComponent } from '../agency/network-details-info.component';
import { MemberCountComponent } from '../inputs/member-count.component';
import type { Network } from '../network';

/** The number of members shown at first, and added with each tap. */
const FIRST = 12;
const MORE = 48;

/**
 * The name, members and contact data of a network. Elements marked `beside` are shown next to the name, all others
 * below the cards.
 */
@Component({
  selector: 'network-profile',
  imports: [MemberCountComponent, NetworkDetailsInfoComponent, ProfileImageComponent, TranslatePipe],
  templateUrl: './network-profile.component.html',
  styleUrls: ['../inputs/entry.css', './network-profile.component.css'],
})
export class NetworkProfileComponent {
  readonly network = input.required<Network>();

  protected readonly contact = inject(UserActions);
  readonly #database = computed(() => this.network().database);
  readonly #limit = linkedSignal({ source: this.#database, computation: () => FIRST });
  readonly #named = computed(() => this.network().members.filter(({ name }) => name));
  protected readonly members = computed(() => this.#named().slice(0, this.#limit()));
  protected readonly hasMore = computed(() => this.#named().length > this.#limit());

  protected showMore(): void {
    this.#limit.update((limit) => limit + MORE);
  }
}
