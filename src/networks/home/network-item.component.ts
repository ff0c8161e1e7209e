/*
 * Draws the picture, name, member count and badge of new posts for one network, purely from its
 * inputs. It has no outputs and handles no clicks, so the surrounding element has to do that, as
 * the button in the network list does. The layout changes from row to tile through a media query
 * below 1024px, without any code.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { pictureAt } from '#core/files/picture-size';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { MemberCountComponent } from '../inputs/member-count.component';
import type { Network } from '../network';

/** One of the user's networks: a row on desktops, a tile on smaller screens. */
@Component({
  selector: 'network-item',
  imports: [MemberCountComponent, ProfileImageComponent, TranslatePipe],
  template: `
    @let shown = network();
    <span class="picture">
      <profile-image [profileImageUrl]="picture()" [letterProfileImage]="shown.name.charAt(0)" />
      @if (shown.new_posts; as count) {
        <span class="new-posts" role="img" [attr.aria-label]="'network_new_posts' | translate: { count }">
          {{ count > 99 ? '+99' : count }}
        </span>
      }
    </span>
    <span class="lines">
      <b [title]="shown.name">{{ shown.name }}</b>
      <small>
        @if (shown.user_owner_id && shown.user_owner_id === userId()) {
          @let own = 'network_is_yours' | translate;
          <i class="icon owner" role="img" [title]="own" [attr.aria-label]="own">star</i>
        }
        @if (shown.total_members) {
          <member-count [count]="shown.total_members" />
        }
      </small>
    </span>
  `,
  styleUrl: '../inputs/entry.css',
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 12px;
      min-inline-size: 0;
    }
    .picture {
      position: relative;
      display: flex;
    }
    .new-posts {
      position: absolute;
      inset: -4px -6px auto auto;
      min-inline-size: 20px;
      padding-inline: 4px;
      border: 2px solid var(--card);
      border-radius: 10px;
      background: var(--badge);
      color: var(--on-brand);
      font-size: 11px;
      font-weight: 650;
      line-height: 16px;
      text-align: center;
    }
    .owner {
      display: inline-block;
      margin-inline-end: 3px;
      color: var(--waiting);
      font-size: 14px;
      vertical-align: -2px;
    }
    @media (max-width: 1023px) {
      :host {
        flex-direction: column;
        gap: 8px;
      }
      .lines {
        align-content: start;
      }
      .lines b {
        display: -webkit-box;
        -webkit-box-orient: vertical;
        -webkit-line-clamp: 2;
        white-space: normal;
      }
    }
  `,
})
export class NetworkItemComponent {
  /**
   * Zero or missing new posts draw no badge, and zero or missing members draw no count. The badge
   * shows 99 as "99" but 100 as "+99", while its label for screen readers gets the exact number.
   */
  readonly network = input.required<Network>();
  /**
   * May be left out. The star needs an owner id that is set as well as equal to this one, because
   * otherwise a network without an owner would match a missing user id.
   */
  readonly userId = input<string>();

  /**
   * Computed here so that pictureAt runs again when the network input changes, not on each
   * rendering.
   */
  protected readonly picture = computed(() => pictureAt(this.network().profile_image_url, 40));
}
