import { inject, Injectable } from '@angular/core';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { emailsCount } from '#core/counters/unread-choices';
import type { BackgroundWork } from '#core/navigation/area';
import { CurrentUserService } from '#core/user/current-user.service';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';

/** Shows the number of unread e-mails in the menu. Only the server writes this number. */
@Injectable({ providedIn: 'root' })
export class UnseenMails implements BackgroundWork {
  readonly #counters = inject(MenuCounters);
  readonly #users = inject(CurrentUserService);

  start({ uid }: CurrentUser, { database }: AgencyAccount): () => void {
    return this.#counters.follow('emails', this.#users.getEmailsNotSeenRef(uid, database), emailsCount);
  }
}
