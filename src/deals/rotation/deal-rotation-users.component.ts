/*
 * Shows the users of a rule as one line of text and lets the user change them in a popover. Each
 * request loads the list of users anew, offers the active ones together with those already in the
 * rule, and writes the result back through the two-way model, which also refreshes the text.
 */
import { Component, computed, DestroyRef, inject, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { UsersService } from '#core/user/users.service';
import { PickerFieldComponent } from '#widgets/forms/picker-field.component';
import { UsersSelectComponent } from '#widgets/users/users-select.component';
import type { DealRotation } from '../deal-rotation';
import { usersSummary } from './rotation-rules';

/** The users of a rule. */
@Component({
  selector: 'deal-rotation-users',
  imports: [PickerFieldComponent, TranslatePipe],
  template: `
    <picker-field
      [label]="'users' | translate"
      [required]="true"
      [text]="usersInputValue()"
      (asked)="selectUsers($event)"
    />
  `,
})
export class DealRotationUsersComponent {
  readonly dealRotation = model.required<DealRotation>();

  readonly #users = inject(UsersService);
  readonly #navigation = inject(Navigation);
  readonly #life = inject(DestroyRef);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  /**
   * True while the list of users is loading, so that a second click does not start another load
   * and open a second popover.
   */
  #asking = false;

  protected readonly usersInputValue = computed(() =>
    usersSummary(this.dealRotation().users, (words) => this.#texts.translateKnown(words)),
  );

  protected async selectUsers(element: Element): Promise<void> {
    if (this.#asking) return;
    this.#asking = true;
    // The catch turns a failed load into a notice. Without it the rejection would skip the next
    // line, and the field would ignore clicks from then on.
    const all = await firstValueFrom(this.#users.getAllUsers()).catch(() => this.#notices.error('list_load_error'));
    this.#asking = false;
    // The form may have been closed during the load, and then there is no element left to open the
    // popover at.
    if (!all || this.#life.destroyed) return;
    // Read after the load, so that changes made to the rule in the meantime are included.
    const usersSelected = this.dealRotation().users;
    // Only an explicit false excludes a user. One without the field counts as active.
    const offered = all.filter((user) => user.active !== false);
    // Former users are still shown, so that they can be removed.
    const others = usersSelected
      .filter(({ db_id }) => !offered.some((user) => user.db_id === db_id))
      .map(({ db_id, fullname = '' }) => ({ db_id, fullname: this.#texts.translateKnown(fullname) }));
    const params = { multipleSelectEnabled: true, users: [...offered, ...others], usersSelected };
    const users = await this.#navigation.openPopover(UsersSelectComponent, params, { element, style: 'users-popover' });
    // Closing the popover without a result keeps the users as they were.
    if (users) this.dealRotation.update((rule) => ({ ...rule, users: [...users] }));
  }
}
