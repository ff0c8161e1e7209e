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
      <profile-image
        [profileImageUrl]="user().profileImageUrl || (caption() ? '' : 'assets/images/default_avatar.svg')"
        [letterProfileImage]="user().fullname"
      />
      <span>
        @if (caption()) {
          <b>{{ caption() | translate }}</b>
        }
        <span class="name">{{ user().fullname }}<i class="icon" aria-hidden="true">chevron_right</i></span>
        <small [class.underlined]="caption()">{{ 'show_realtor_page' | translate }}</small>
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
    .name {
      display: flex;
      align-items: center;
    }
    small {
      color: var(--ink-quiet);
    }
    .underlined {
      color: inherit;
      text-decoration: underline;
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
