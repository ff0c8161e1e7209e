import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { NetworkProposal } from '#networks/network-proposal';
import { UserActions } from '#users/user-actions.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';

/** The user who proposes a partnership, with a link to their page. */
@Component({
  selector: 'proposal-partner',
  imports: [ProfileImageComponent, TranslatePipe],
  template: `
    <button type="button" (click)="actions.openUserPage(user().email)">
      <profile-image [profileImageUrl]="user().profileImageUrl" [letterProfileImage]="user().fullname" />
      <span>
        @if (caption()) {
          <b>{{ caption() | translate }}</b>
        }
        {{ user().fullname }}
        <small class="text-link">{{ 'show_realtor_page' | translate }}</small>
      </span>
    </button>
  `,
  styles: `
    :host {
      flex: 1 1 160px;
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      text-align: start;
    }
    span {
      display: grid;
    }
    b {
      font-weight: 650;
    }
  `,
})
export class ProposalPartnerComponent {
  readonly user = input.required<NetworkProposal['user']>();
  /** A translation key. */
  readonly caption = input('');
  protected readonly actions = inject(UserActions);
}
