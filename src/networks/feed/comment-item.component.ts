/*
 * Draws a single comment: the author's picture, the text with its links, the name and the age, and
 * a delete button for users who may use it. It changes no data itself. A click on delete is only
 * emitted, and the host has to remove the comment and pass in the new state. Clicks on the picture
 * go straight to the user actions, which open the author's profile.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { linkify } from '#core/pipes/linkify.pipe';
import { RelativeTimePipe } from '#core/pipes/relative-time.pipe';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { UserActions } from '#users/user-actions.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { PostComment } from '../network-post';

/** A comment or a reply. Projected content is shown at the end of its last line. */
@Component({
  selector: 'comment-item',
  imports: [ProfileImageComponent, RelativeTimePipe, SafeHtmlPipe, TranslateKnownPipe, TranslatePipe],
  template: `
    @let author = comment().user;
    @let name = author.fullname | translateKnown;
    <button type="button" class="avatar" [attr.aria-label]="name" (click)="contact.openUserProfile(author.db_id)">
      <profile-image [profileImageUrl]="author.profile_image_url" [letterProfileImage]="name" />
    </button>
    <div class="said">
      <div class="words" [innerHTML]="content() | safeHtml"></div>
      <p>
        <b>{{ name }}</b>
        <i class="icon dot" aria-hidden="true">fiber_manual_record</i>
        <span>{{ comment().created_at | relativeTime }}</span>
        @if (mayRemove()) {
          <span class="remove-post">
            - <button type="button" (click)="removeComment.emit(true)">{{ 'delete' | translate }}</button>
          </span>
        }
        <ng-content />
      </p>
    </div>
  `,
  styles: `
    :host {
      display: flex;
      align-items: start;
      gap: 8px;
    }
    .avatar {
      display: flex;
      margin-block-start: 2px;
      border-radius: 50%;
    }
    .said {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      justify-items: start;
      flex: 1;
    }
    .words {
      max-inline-size: 100%;
      padding: 8px 12px;
      border-radius: var(--corner-card);
      background: var(--field);
      /* Contains HTML from other agencies, which must not paint outside the comment. */
      contain: paint;
      overflow-wrap: anywhere;
    }
    p {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      column-gap: 4px;
      margin: 2px 0 0 12px;
      color: var(--ink-quiet);
      font-size: 13px;
    }
    b {
      color: var(--ink-second);
      font-weight: 550;
    }
    .dot {
      font-size: 5px;
    }
    .remove-post button {
      min-block-size: calc(var(--button) - 12px);
    }
    .remove-post button:hover {
      color: var(--danger);
      text-decoration: underline;
    }
  `,
})
export class CommentItemComponent {
  readonly comment = input.required<PostComment>();
  /** Undefined in the agency's own feed. */
  readonly networkOwnerId = input<string>();
  /**
   * Without it the delete button isn't shown, whoever wrote the comment.
   */
  readonly userId = input<string>();
  /**
   * The value is `true` on each click and doesn't name the comment, so the host must know from its
   * own binding which one is meant.
   */
  readonly removeComment = output<boolean>();

  protected readonly contact = inject(UserActions);
  /**
   * Links are added before the template applies `safeHtml`, so that pipe also handles the markup
   * that `linkify` adds. In the other order the added markup would bypass it.
   */
  protected readonly content = computed(() => linkify(this.comment().content));
  /**
   * The network's owner and the comment's author may delete: with owner `ana` and author `diego`,
   * both see the button and `bruno` doesn't. The test for a user id must stay, because without an
   * owner the array contains undefined, and `includes` would then match an unknown user.
   */
  protected readonly mayRemove = computed(
    () => !!this.userId() && [this.networkOwnerId(), this.comment().user_id].includes(this.userId()),
  );
}
