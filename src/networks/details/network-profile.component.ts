import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { UserActions } from '#users/user-actions.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { NetworkDetailsInfoComponent } from '../agency/network-details-info.component';
import { MemberCountComponent } from '../inputs/member-count.component';
import type { Network } from '../network';

/**
 * The name, members and contact data of a network. Elements marked `beside` are shown next to the name, those marked
 * `joins` below the members, all others below the cards.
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
  protected readonly members = computed(() => this.network().members.filter(({ name }) => name));
}
