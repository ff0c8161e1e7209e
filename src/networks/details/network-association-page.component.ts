import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { Joinable } from '../inputs/joinable';
import { NetworkProfileComponent } from './network-profile.component';

/** A network for users who don't belong to it, with a way to join. */
@Component({
  selector: 'network-association-page',
  imports: [NetworkProfileComponent, SeparateLineComponent, TranslatePipe],
  template: `
    <network-profile [network]="network()">
      @let part = memberFound();
      <button
        joins
        type="button"
        class="button main"
        [attr.aria-busy]="busy()"
        [disabled]="part"
        (click)="addMemberToNetworkGroup()"
      >
        @if (busy()) {
          <span class="spinner"></span>
        }
        @if (part) {
          {{ (part.status === 'pending' ? 'pending_invitation' : 'participant') | translate }}
        } @else {
          {{ (network().private ? 'request_invitation' : 'networkgroup_participate') | translate }}
        }
      </button>
      <separate-line joins />
    </network-profile>
  `,
  styleUrl: '../inputs/entry.css',
})
export class NetworkAssociationPageComponent extends Joinable {}
