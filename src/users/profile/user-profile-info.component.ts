/*
 * Shows the head of a profile: picture, name, function, agency names, place and a chat button. The
 * profile is compared with the signed-in user to narrow its accounts, and that narrowed list
 * decides both which agency names are loaded and whether a chat is offered.
 */
import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, forkJoin, map, of } from 'rxjs';
import { RealEstateService } from '#core/agency/real-estate.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { UserProfile } from '#core/user/user-profile';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { UserActions } from '../user-actions.service';

/** Name, agencies and place of a user, with a chat button. */
@Component({
  selector: 'user-profile-info',
  imports: [ProfileImageComponent, TranslatePipe],
  template: `
    @let user = userProfile();
    <div class="head">
      <profile-image
        classCss="profile-image"
        [profileImageUrl]="user.profile_image_url"
        [letterProfileImage]="user.fullname"
      />
      <div>
        <h2>{{ user.fullname }}</h2>
        <p>
          {{ user.function }}
          @if (realEstateNames.value(); as names) {
            {{ 'in' | translate }} {{ names }}
          }
        </p>
        <p>{{ place() }}</p>
      </div>
      @if (mayChat()) {
        <button type="button" class="button" (click)="actions.openNewChat(user.uid)">
          <i class="icon" aria-hidden="true">forum</i>{{ 'talk_by_chat' | translate }}
        </button>
      }
    </div>
  `,
  styleUrl: '../details-head.css',
})
export class UserProfileInfoComponent {
  readonly userProfile = input.required<UserProfile>();

  readonly #me = inject(CurrentUserService).user;
  readonly #agencies = inject(RealEstateService);
  protected readonly actions = inject(UserActions);

  /** For a colleague only the current agency, for partners all of their agencies. */
  readonly #accounts = computed(() => {
    const [me, accounts] = [this.#me(), this.userProfile().databases_config ?? []];
    // With accounts in a and b, a viewer signed in to a gets just a, while a viewer from c gets
    // both. Without a signed-in user nothing is shared, so the full list stays.
    const shared = accounts.filter(({ database }) => me && database === getCurrentDatabase(me.profile));
    return shared.length ? shared : accounts;
  });
  /**
   * Compared by content, since map builds a new array on each run. Otherwise a new profile object
   * with the same databases would load the agencies again.
   */
  readonly #databases = computed(() => this.#accounts().map(({ database }) => database), {
    equal: (a, b) => a.join() === b.join(),
  });
  protected readonly realEstateNames = rxResource({
    params: this.#databases,
    // An empty forkJoin completes without a value, so the leading undefined makes a user without
    // databases end with an empty string. A failed agency also becomes undefined and doesn't cost
    // the other names. Results of undefined, A, A and B give "A, B".
    stream: ({ params }) =>
      forkJoin([
        of(undefined),
        ...params.map((one) => this.#agencies.get(one).pipe(catchError(() => of(undefined)))),
      ]).pipe(map((agencies) => [...new Set(agencies.map((agency) => agency?.trade_mark))].filter(Boolean).join(', '))),
  });
  /** Services may leave out the accounts. */
  readonly #active = computed(
    () => !this.userProfile().databases_config || this.#accounts().some(({ active }) => active),
  );
  /**
   * Joins just the parts that exist, so a missing state or country leaves no stray separator.
   */
  protected readonly place = computed(() => {
    const { state, country } = this.userProfile().address ?? {};
    return [state, country].filter(Boolean).join(' · ');
  });
  /**
   * Leaves out the button on one's own profile. For a colleague, an active account in another
   * agency doesn't count, because the accounts are already narrowed.
   */
  protected readonly mayChat = computed(() => this.#active() && this.userProfile().uid !== this.#me()?.uid);
}
