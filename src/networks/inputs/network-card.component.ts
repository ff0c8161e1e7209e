/*
 * Draws one network as two separate parts: an entry that emits the network when clicked, and
 * beside it either a state or a button. A membership that isn't pending shows as participation,
 * and a pending one as a label. In the list of the user's own requests, a pending one gets a
 * button that withdraws it instead. Without a membership the button joins or, in a private
 * network, asks to join. The membership, the busy state and both button actions come from
 * `Joinable`.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { pictureAt } from '#core/files/picture-size';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { Network } from '../network';
import { Joinable } from './joinable';
import { MemberCountComponent } from './member-count.component';

/** A network as a row, with the user's membership and its actions. */
@Component({
  selector: 'network-card',
  imports: [MemberCountComponent, ProfileImageComponent, TranslatePipe],
  template: `
    @let shown = network();
    <button type="button" class="entry" [disabled]="invitationSend()" (click)="openNetworkPage()">
      <profile-image
        classCss="contact-image"
        [profileImageUrl]="pictureAt(shown.profile_image_url, 40)"
        [letterProfileImage]="shown.name.charAt(0)"
      />
      <span class="lines">
        <b>{{ shown.name }}</b>
        <small><member-count [count]="shown.total_members" /></small>
      </span>
    </button>
    @let part = memberFound();
    @if (part && part.status !== 'pending') {
      <span class="state">{{ 'participant' | translate }}</span>
    } @else if (part && !invitationSend()) {
      <span class="state invite-pending">{{ 'pending_invitation' | translate }}</span>
    } @else {
      <button
        type="button"
        class="button"
        [attr.aria-busy]="busy()"
        (click)="part ? cancelRequest() : addMemberToNetworkGroup()"
      >
        @if (busy()) {
          <span class="spinner btn-network-invite-spinner"></span>
        }
        @if (part) {
          {{ 'cancel_request' | translate }}
        } @else if (shown.private) {
          {{ 'request_invitation' | translate }}
        } @else {
          + {{ 'participate' | translate }}
        }
      </button>
    }
  `,
  styleUrl: './entry.css',
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 12px;
      min-inline-size: 0;
    }
    /* As wide as its text, because clicks beside it, near the other button, must not open the network. */
    .entry {
      flex: 0 1 auto;
      margin-inline-end: auto;
    }
    .entry .lines b {
      white-space: normal;
    }
    .button {
      padding-inline: 10px;
      font-size: 14px;
    }
  `,
})
export class NetworkCardComponent extends Joinable {
  /** The row stands in the list of the user's own requests, which can be withdrawn. */
  readonly invitationSend = input(false, { transform: booleanAttribute });
  /**
   * Emits the network as the row holds it at the time of the click. The row itself doesn't
   * navigate, so the parent must open the page.
   */
  readonly onSelectNetwork = output<Network>();

  /**
   * Templates reach only members of their class, so the imported function needs a field here.
   */
  protected readonly pictureAt = pictureAt;

  /**
   * The entry is disabled while `invitationSend` is set, so clicks in the list of requests don't
   * get here.
   */
  openNetworkPage(): void {
    this.onSelectNetwork.emit(this.network());
  }
}
