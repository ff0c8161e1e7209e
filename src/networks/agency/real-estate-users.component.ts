/*
 * Lists users in a long list, with picture, name and function in each row. The row whose uid
 * equals that of the current user gets a "you" mark and no chat button. Opening a row and pressing
 * its button both end in UserActions, and both need the user's e-mail address.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { RealEstate } from '#core/agency/real-estate';
import type { UserProfile } from '#core/user/user-profile';
import { UserActions } from '#users/user-actions.service';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';

/**
 * The users of an agency are optional, so the undefined case is stripped before the element type
 * is taken.
 */
type AgencyUser = NonNullable<RealEstate['users']>[number];

/** The users of an agency. A row opens the user's page, its button a chat. */
@Component({
  selector: 'real-estate-users',
  imports: [ListRowDirective, LongListComponent, ProfileImageComponent, TranslatePipe],
  template: `
    <long-list
      inPage
      [label]="'users' | translate"
      [rows]="users()"
      [key]="uidOf"
      (opened)="openUserPage($event.email)"
    >
      <ng-container *listRow="let user of users()">
        @let isMe = user.uid === userCurrent()?.uid;
        <profile-image [profileImageUrl]="user.profile_image_url" [letterProfileImage]="user.fullname" />
        <span class="lines">
          <span>
            {{ user.fullname }}
            @if (isMe) {
              <b>{{ 'you' | translate }}</b>
            }
          </span>
          <small>{{ user.function }}</small>
        </span>
        @if (!isMe && user.email) {
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="'agency_chat_with' | translate: { name: user.fullname }"
            (click)="contact.openChat(user.email)"
          >
            <i class="icon" aria-hidden="true">forum</i>
          </button>
        }
      </ng-container>
    </long-list>
  `,
  styles: `
    :host {
      display: block;
    }
    .lines {
      display: grid;
      flex: 1;
      min-inline-size: 0;
      overflow-wrap: anywhere;
    }
    b {
      font-weight: 650;
    }
    small {
      color: var(--ink-second);
      font-size: 13px;
      line-height: 18px;
    }
  `,
})
export class RealEstateUsersComponent {
  readonly users = input.required<readonly AgencyUser[]>();
  /**
   * While this is undefined, no uid matches, so the chat button appears on every row that has an
   * e-mail address.
   */
  readonly userCurrent = input<UserProfile>();

  protected readonly contact = inject(UserActions);
  /**
   * Identifies a row for the long list, so uids must be unique within users. It uses no state of
   * the component and can be handed over as a plain function.
   */
  protected readonly uidOf = (user: AgencyUser): string => user.uid;

  /**
   * A row can be opened even if its user has no e-mail address; the check then makes it do
   * nothing. The chat button applies the same condition in the template.
   */
  protected openUserPage(email: string): void {
    if (email) void this.contact.openUserPage(email);
  }
}
