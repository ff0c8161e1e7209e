/*
 * Lists users by name and keeps a working selection that starts from the given one. A click on a
 * row goes through togglePick. With multiple selection the result replaces the working selection,
 * which "ok" hands to the screen; otherwise the first click closes the screen with a list of one
 * entry. "Cancel" closes with null, which the opener can tell from an empty selection.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { UserSelection } from '#core/user/user-team';
import { byName } from '#core/user/users.service';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';
import { isPicked, togglePick, type UserChoice } from './user-selection';

/** Selects users of the agency. Closes with the new selection after "ok"; the given one isn't changed. */
@Component({
  selector: 'users-select',
  imports: [ChoiceListComponent, TranslatePipe],
  template: `
    <h2>{{ 'users' | translate }}</h2>
    @if (sorted(); as users) {
      <choice-list
        [items]="users"
        [stateOf]="stateOf"
        [lines]="true"
        [attr.aria-label]="'users' | translate"
        [attr.aria-multiselectable]="multipleSelectEnabled() || null"
        (chosen)="selectUser($event)"
      >
        <ng-template let-user let-selected="selected">
          @if (multipleSelectEnabled()) {
            <i class="icon" [class.selected]="selected" aria-hidden="true">{{
              selected ? 'check_box' : 'check_box_outline_blank'
            }}</i>
          }
          <span class="name">
            {{ user.fullname }}
            @if (user.active === false) {
              <small>{{ 'inactive' | translate }}</small>
            }
          </span>
        </ng-template>
      </choice-list>
    }
    <footer>
      <button type="button" class="button" (click)="screen.close(null)">{{ 'cancel' | translate }}</button>
      @if (multipleSelectEnabled()) {
        <button
          type="button"
          class="button main"
          [disabled]="oneUseRequired() && !selection().length"
          (click)="screen.close(selection())"
        >
          {{ 'ok' | translate }}
        </button>
      }
    </footer>
  `,
  styleUrl: './users-select.component.css',
})
export class UsersSelectComponent {
  readonly users = input<readonly UserChoice[]>();
  readonly usersSelected = input<readonly UserSelection[] | null>();
  readonly multipleSelectEnabled = input(false);
  readonly oneUseRequired = input(false);
  /** Set, to any value, when the users become members of a team. */
  readonly userTeam = input<unknown>();
  readonly screen = inject<Screen<readonly UserSelection[] | null>>(Screen);

  /**
   * Undefined until `users` is set, so the template leaves out the list and shows only the heading
   * and footer.
   */
  protected readonly sorted = computed(() => this.users() && byName(this.users()!));
  /**
   * Starts again from `usersSelected` whenever that input changes, which discards the clicks made
   * before. Null and undefined both give an empty selection.
   */
  protected readonly selection = linkedSignal<readonly UserSelection[]>(() => this.usersSelected() ?? []);
  /**
   * Entries marked DELETE stay in the selection but not in this set, so their rows appear
   * unselected.
   */
  readonly #picked = computed(
    () =>
      new Set(
        this.selection()
          .filter(isPicked)
          .map(({ db_id }) => db_id),
      ),
  );
  /**
   * An arrow function, because the template passes it on as a value and it still needs `this`.
   */
  protected readonly stateOf = (user: UserChoice): ChoiceState => ({
    name: user.fullname,
    css: 'user-item',
    selected: this.#picked().has(user.db_id),
  });

  /** If only one user can be selected, closes with them at once. */
  selectUser(user: UserChoice): void {
    // Only null and undefined mean "no team"; a value such as 0 or '' still counts as one.
    const forTeam = (this.userTeam() ?? null) !== null;
    // The single choice starts from an empty list, so choosing a user who is already in
    // `usersSelected` returns that user instead of removing them.
    if (this.multipleSelectEnabled()) this.selection.update((selection) => togglePick(selection, user, forTeam));
    else this.screen.close(togglePick([], user, forTeam));
  }
}
