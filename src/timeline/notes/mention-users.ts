import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, of } from 'rxjs';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { type UserEntry, UsersService } from '#core/user/users.service';

/** The agency's users. Empty if they can't be read; notes are then written without mentions. */
export function mentionUsers(): Signal<readonly UserEntry[]> {
  const profile = inject(CurrentUserService).user()?.profile;
  const users = profile ? inject(UsersService).getProfilesToTimelineNote(getCurrentDatabase(profile)) : of([]);
  return toSignal(users.pipe(catchError(() => of([]))), { initialValue: [] });
}
