/*
 * Displays one user with photo, name and state, and offers the actions that fit that state. A
 * click opens a popover built from the user and the signed-in user's uid, and the picked action is
 * emitted for the parent to carry out. Nothing is changed here. Only one mark is shown: inactive
 * comes before invited, and invited before administrator.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { UserEntry } from '#core/user/users.service';
import { MarkComponent } from '#widgets/display/mark.component';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { isPending, menuItems, type UserOption } from './user-rows';

/** A row of the users list, with a menu of actions. */
@Component({
  selector: 'user-item',
  imports: [ListTextComponent, MarkComponent, ProfileImageComponent, TranslatePipe],
  template: `
    @let one = user();
    <profile-image
      [class.inactivated]="!one.active || pending()"
      [profileImageUrl]="one.profile_image_url"
      [letterProfileImage]="one.fullname"
    />
    <list-text [main]="one.fullname" [more]="pending() ? one.email : one.function || one.email" />
    @if (!one.active) {
      <entry-mark>{{ 'inactive' | translate }}</entry-mark>
    } @else if (pending()) {
      <entry-mark class="waiting">{{ 'user_invited' | translate }}</entry-mark>
    } @else if (one.admin) {
      <entry-mark>{{ 'user_admin_mark' | translate }}</entry-mark>
    }
    <button
      type="button"
      class="icon-button"
      aria-haspopup="menu"
      [attr.aria-label]="('actions' | translate) + ': ' + one.fullname"
      (click)="showOptions($event)"
    >
      <i class="icon" aria-hidden="true">more_vert</i>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 12px;
      min-inline-size: 0;
    }
    .inactivated {
      opacity: 0.5;
    }
    button {
      margin-inline: -8px;
    }
  `,
})
export class UserItemComponent {
  readonly user = input.required<UserEntry>();
  /**
   * Needed for the menu, which treats the signed-in user's own row differently.
   */
  readonly currentUserUid = input.required<string>();
  readonly chosen = output<UserOption>();

  readonly #navigation = inject(Navigation);
  /**
   * Shared by the photo, the second line and the mark; a pending user is dimmed and shown with the
   * e-mail instead of a function.
   */
  protected readonly pending = computed(() => isPending(this.user()));

  protected async showOptions(event: Event): Promise<void> {
    // Built at the click, so the menu matches the user's state at that moment.
    const items = menuItems(this.user(), this.currentUserUid());
    // The event is passed along with the popover's options, and the call waits until the popover
    // has closed.
    const item = await this.#navigation.openPopover(
      PopoverMenuComponent,
      { items },
      { event, style: 'popover-default' },
    );
    // Closing the menu without a choice gives no item, and then nothing is emitted.
    if (item) this.chosen.emit(item.name);
  }
}
