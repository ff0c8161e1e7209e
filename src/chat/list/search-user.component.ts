import { Component, computed, inject, input, output, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, map, of, switchMap, timer } from 'rxjs';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { UserProfile } from '#core/user/user-profile';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { isCalled, nameOf } from './people';

const PAUSE = 300;

/** Picks somebody to talk to: a colleague by name, a partner by the whole e-mail address. */
@Component({
  selector: 'search-user',
  imports: [
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    LongListComponent,
    ProfileImageComponent,
    SearchBoxComponent,
    TranslatePipe,
  ],
  template: `
    <header>
      <button type="button" class="icon-button" [attr.aria-label]="'chat_back' | translate" (click)="onClose.emit()">
        <i class="icon" aria-hidden="true">arrow_back</i>
      </button>
      <h2>{{ title() | translate }}</h2>
    </header>
    <search-box
      permanent
      [hint]="placeholder()"
      [text]="text()"
      [loading]="partner.isLoading()"
      (typed)="text.set($event)"
      (cleared)="text.set('')"
    />
    <long-list [label]="title() | translate" [rows]="rows()" [key]="keyOf" (opened)="emitUser.emit($event)">
      <div *listRow="let user of rows()" class="room">
        <profile-image [profileImageUrl]="user.profile_image_url" [letterProfileImage]="nameOf(user).charAt(0)" />
        <list-text [main]="nameOf(user)" [more]="user.email" />
      </div>
      <item-empty-message whenEmpty icon="people" [message]="colleagues.error() ? 'chat_load_error' : 'not_found'" />
    </long-list>
  `,
  styleUrl: './rooms.css',
})
export class SearchUserComponent {
  readonly globalSearch = input(false);
  readonly placeholder = input('search');
  readonly userLoggedEmail = input('');
  readonly title = input('');
  readonly emitUser = output<UserProfile>();
  readonly onClose = output();

  readonly #users = inject(CurrentUserService);
  protected readonly nameOf = nameOf;
  protected readonly keyOf = (user: UserProfile): string => user.uid;
  protected readonly text = signal('');
  protected readonly colleagues = rxResource({
    stream: () =>
      this.#users.signedInUser.pipe(
        switchMap(({ profile }) => this.#users.getByDatabase(getCurrentDatabase(profile))),
        map((users) => users.map(({ uid, profile }): UserProfile => ({ ...profile, uid }))),
      ),
  });
  protected readonly partner = rxResource({
    params: () =>
      this.globalSearch() && /^\S+@\S+\.\S+$/.test(this.text().trim()) ? this.text().trim().toLowerCase() : undefined,
    stream: ({ params }) =>
      timer(PAUSE).pipe(
        switchMap(() => this.#users.getProfileByEmail(params)),
        catchError(() => of(undefined)),
      ),
  });
  protected readonly rows = computed(() => {
    const found = (this.colleagues.error() ? [] : this.colleagues.value())?.filter((user) =>
      isCalled(user, this.text()),
    );
    const partner = this.partner.hasValue() ? this.partner.value() : undefined;
    return (partner && !found?.length ? [partner] : found)
      ?.filter(({ email }) => email !== this.userLoggedEmail())
      .sort((a, b) => nameOf(a).localeCompare(nameOf(b)));
  });
}
