/*
 * Shows a user as a button with picture and name, and marks the signed-in user. The button's
 * absolutely positioned ::after stretches the tap area to the nearest positioned ancestor. The
 * surrounding row therefore has to be positioned, and this host must not be, or the area would
 * shrink to the name. In narrow containers the styles drop the mark or the picture and let long
 * names wrap.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CurrentUserService } from '#core/user/current-user.service';
import { UserActions } from '#users/user-actions.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';

/** A colleague with a link to their profile. The tap area is the whole row around it. */
@Component({
  selector: 'home-user-card',
  imports: [ProfileImageComponent, TranslatePipe],
  template: `
    <button type="button" [title]="name()" (click)="actions.openUserProfile(userId())">
      @if (picture() !== undefined) {
        <profile-image classCss="image-contact" [profileImageUrl]="picture()" [letterProfileImage]="name()" />
      }
      <b>{{ name() }}</b>
      @if (isSelf()) {
        <span class="current-user-span">{{ 'you' | translate }}</span>
      }
    </button>
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
    }
    button {
      display: flex;
      align-items: center;
      gap: 8px;
      max-inline-size: 100%;
      text-align: start;
    }
    button::after {
      content: '';
      position: absolute;
      inset: 0;
    }
    b {
      overflow: hidden;
      font-size: 14px;
      font-weight: 550;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    span {
      padding: 0 6px;
      border-radius: 9px;
      background: var(--chip);
      color: var(--brand);
      font-size: 11px;
      font-weight: 550;
      line-height: 18px;
    }
    /* In a narrow team table the figures need this space. */
    @container team (width < 520px) {
      span {
        display: none;
      }
    }
    @container card (width < 340px) {
      button profile-image {
        display: none;
      }
    }
    @container team (width < 400px) {
      b {
        font-size: 13px;
        line-height: 16px;
        white-space: normal;
      }
    }
  `,
})
export class HomeUserCardComponent {
  /**
   * Serves two purposes: it is the profile opened by a click, and it is compared with the
   * signed-in user's uid.
   */
  readonly userId = input.required<string>();
  readonly name = input.required<string>();
  /** Null shows the name's first letter, undefined no picture. */
  readonly picture = input<string | null>();

  readonly #users = inject(CurrentUserService);
  protected readonly actions = inject(UserActions);
  /**
   * Follows both the signed-in user and the input. While no user is known, the left side is
   * undefined, which equals no id, so the mark stays hidden.
   */
  protected readonly isSelf = computed(() => this.#users.user()?.uid === this.userId());
}
