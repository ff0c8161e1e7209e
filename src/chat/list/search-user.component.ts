/*
 * Offers users to chat with and emits the one that is picked. The typed text filters the loaded
 * colleagues locally, and with `globalSearch` a text in the form of a complete e-mail address is
 * also looked up through the `partner` resource. `rows` joins both sources, and `save` marks the
 * row and emits its user. Closing is left to the parent, after a pick as well as on the back
 * button.
 */
import { afterNextRender, Component, computed, inject, input, output, signal, viewChild } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of, switchMap, timer } from 'rxjs';
import { CurrentUserService } from '#core/user/current-user.service';
import { UsersService } from '#core/user/users.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { isCalled, nameOf, type Person } from './people';

/**
 * Milliseconds without typing before an address is looked up.
 */
const PAUSE = 300;

/** Finds a user for a chat: colleagues by name, partners by their complete e-mail address. */
@Component({
  selector: 'search-user',
  imports: [
    ItemEmptyMessageComponent,
    ListRowDirective,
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
      <h1>{{ title() | translate }}</h1>
    </header>
    <search-box
      permanent
      withButton
      [hint]="placeholder()"
      [text]="text()"
      [loading]="partner.isLoading()"
      (typed)="text.set($event)"
      (cleared)="text.set('')"
      (searched)="search()"
    />
    <long-list
      [label]="title() | translate"
      [rows]="rows()"
      [key]="keyOf"
      [openRow]="userSelected()"
      (opened)="save($event)"
    >
      <div *listRow="let user of rows()" class="room">
        @if (user.uid === userSelected()) {
          <i class="icon check" aria-hidden="true">done</i>
        } @else {
          <profile-image [profileImageUrl]="user.profile_image_url" [letterProfileImage]="nameOf(user)" />
        }
        <b class="words">{{ nameOf(user) }}</b>
      </div>
      <item-empty-message whenEmpty icon="people" [message]="colleagues.error() ? 'chat_load_error' : 'not_found'" />
      @if (colleagues.error()) {
        <button whenEmpty type="button" class="button" (click)="colleagues.reload()">
          {{ 'try_again' | translate }}
        </button>
      }
    </long-list>
  `,
  styleUrl: './rooms.css',
})
export class SearchUserComponent {
  readonly globalSearch = input(false);
  readonly placeholder = input('search');
  readonly userLoggedEmail = input('');
  readonly title = input('');
  readonly emitUser = output<Person>();
  readonly onClose = output();

  readonly #users = inject(CurrentUserService);
  readonly #directory = inject(UsersService);
  private readonly searchBox = viewChild.required(SearchBoxComponent);
  protected readonly nameOf = nameOf;
  protected readonly keyOf = (user: Person): string => user.uid;
  protected readonly text = signal('');
  protected readonly userSelected = signal<string | undefined>(undefined);
  protected readonly colleagues = rxResource({ stream: () => this.#directory.getUsers() });
  /**
   * Undefined params keep the resource idle, so no request is made. New params drop the running
   * stream together with its timer, so typing with pauses under 300 ms asks only for the last
   * address. A failed lookup becomes undefined, so it looks the same as no partner, and `value()`
   * can be read below without an error check.
   */
  protected readonly partner = rxResource({
    params: () =>
      this.globalSearch() && /^\S+@\S+\.\S+$/.test(this.text().trim()) ? this.text().trim().toLowerCase() : undefined,
    stream: ({ params }) =>
      timer(PAUSE).pipe(
        switchMap(() => this.#users.getProfileByEmail(params)),
        catchError(() => of(undefined)),
      ),
  });
  protected readonly rows = computed((): Person[] | undefined => {
    const found = (this.colleagues.error() ? [] : this.colleagues.value())?.filter((user) =>
      isCalled(user, this.text()),
    );
    const partner = this.partner.value();
    // Colleagues win: if any match, the partner is ignored. If none match, or while the colleagues
    // still load, the partner is the only row.
    const people: Person[] | undefined = partner && !found?.length ? [partner] : found;
    // Takes the user's own address out last, so that it is missing whichever source it came from.
    return people?.filter(({ email }) => email !== this.userLoggedEmail());
  });

  constructor() {
    // The required view child throws when it is read before the view exists.
    afterNextRender(() => this.searchBox().focus());
  }

  protected search(): void {
    this.colleagues.reload();
    // Does nothing while `partner` is idle, so a text that is no address reloads just the
    // colleagues.
    this.partner.reload();
  }

  protected save(user: Person): void {
    this.userSelected.set(user.uid);
    this.emitUser.emit(user);
  }
}
