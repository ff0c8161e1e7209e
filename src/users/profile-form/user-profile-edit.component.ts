/*
 * Loads one profile and shows either its form or a reading note that offers another try. When the
 * form reports a save, the screen closes with the saved profile as its result.
 */
import { Component, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { take } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { CurrentUserService } from '#core/user/current-user.service';
import type { UserProfile } from '#core/user/user-profile';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { UserProfileFormComponent } from './user-profile-form.component';

/** Reads the profile and opens its form. Closes with the saved profile. */
@Component({
  selector: 'user-profile-edit',
  imports: [PageHeaderComponent, ReadingNoteComponent, TranslatePipe, UserProfileFormComponent],
  template: `
    @if (profile.hasValue()) {
      <user-profile-form [userProfile]="profile.value()" (saved)="screen.close($event)" />
    } @else {
      <page-header [title]="'profile_edit' | translate" />
      <reading-note [failure]="profile.error() ? 'profile_get_error' : ''" (again)="profile.reload()" />
    }
  `,
  styles: 'user-profile-form { block-size: 100% }',
})
export class UserProfileEditComponent {
  readonly nickname = input.required<string>();
  /**
   * Takes precedence over the nickname if both are given.
   */
  readonly uid = input<string>();
  readonly screen = inject<Screen<UserProfile>>(Screen);

  readonly #directory = inject(CurrentUserService);
  /**
   * The resource starts its stream after construction, when the required inputs are set. The
   * template asks `hasValue()` before `value()`, because reading the value of a failed resource
   * throws.
   */
  protected readonly profile = rxResource({
    stream: () => {
      const uid = this.uid();
      // `take(1)` ends the request with its first answer. A later one would replace the form's
      // input, and the form would then reset its draft and lose what was typed.
      return (uid ? this.#directory.getProfileById(uid) : this.#directory.getByNickname(this.nickname())).pipe(take(1));
    },
  });
}
