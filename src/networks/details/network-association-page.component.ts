import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Joinable } from '../inputs/joinable';
import { NetworkProfileComponent } from './network-profile.component';

/** A network for users who don't belong to it, with a way to join. */
@Component({
  selector: 'network-association-page',
  imports: [NetworkProfileComponent, TranslatePipe],
  template: `
    <network-profile [network]="network()">
      <div beside [attr.aria-busy]="busy()">
        @if (memberFound(); as part) {
          @let pending = part.status === 'pending';
          <span class="state" role="status" [class.invite-pending]="pending">
            {{ (pending ? 'pending_invitation' : 'participant') | translate }}
          </span>
        } @else {
          <button type="button" class="button main" (click)="addMemberToNetworkGroup()">
            @if (busy()) {
              <span class="spinner"></span>
            }
            {{ (network().private ? 'request_invitation' : 'networkgroup_participate') | translate }}
          </button>
        }
      </div>
    </network-profile>
  `,
  styleUrl: '../inputs/entry.css',
  styles: `
    [beside] {
      display: flex;
      gap: 8px;
    }
    .state {
      padding: 8px 14px;
      border-radius: var(--corner);
      font-size: 1em;
      text-align: center;
    }
    @media (max-width: 719px) {
      [beside],
      [beside] > * {
        flex: 1 1 100%;
      }
    }
  `,
})
export class NetworkAssociationPageComponent extends Joinable {}
