/*
 * Turns the access level that `levelOnCalendar` or `levelOnItem` finds for the signed-in user into
 * separate read, write and delete flags. Nothing is stored here: a call gathers the current user
 * and rules, asks for the level and translates it.
 */
import { inject, Injectable } from '@angular/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { AccessLevel } from '#core/user/user-rules';
import type { CalendarItem } from './calendar-item';
import { levelOnCalendar, levelOnItem, type Viewer } from './calendar-levels';

export interface Rights {
  read: boolean;
  write: boolean;
  delete: boolean;
}

/** What the signed-in user may do in the calendar, so that screens offer nothing else. The server checks again. */
@Injectable({ providedIn: 'root' })
export class CalendarRights {
  readonly #user = inject(CurrentUserService).user;
  readonly #rules = inject(PermissionStoreService).rules;

  onCalendar(uid: string): Rights {
    return rightsOf(levelOnCalendar(this.#viewer(), uid));
  }

  onItem({ user, created_by }: Pick<CalendarItem, 'user' | 'created_by'>): Rights {
    return rightsOf(levelOnItem(this.#viewer(), { user: user?.uid ?? '', created_by }));
  }

  /**
   * Read anew at each call, so a change of user or rules counts from the next question on.
   */
  #viewer(): Viewer {
    return { user: { uid: this.#user()?.uid ?? '' }, rules: this.#rules() };
  }
}

/**
 * For example, "read_write" gives read and write but no delete, and a level not named here gives
 * read alone.
 */
function rightsOf(level: AccessLevel): Rights {
  const all = level === 'admin' || level === 'read_write_delete';
  return { read: level !== 'without_permission', write: all || level === 'read_write', delete: all };
}
