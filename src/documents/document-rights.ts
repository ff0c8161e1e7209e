import { inject, Injectable } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';
import { isUserAdmin } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { RuleLevel, UserRules } from '#core/user/user-rules';
import type { Document } from './document';

export interface MayDo {
  write: boolean;
  delete: boolean;
}

/** What the user is offered; the server checks every request for itself. */
@Injectable({ providedIn: 'root' })
export class DocumentRights {
  readonly #user = inject(CurrentUserService).user;

  /** Without a document: on a new one, which is the user's own. */
  on(document?: Pick<Document, 'user'>): MayDo {
    const own = !document || document.user?.uid === this.#user()?.uid;
    const level = this.#level((rules) => rules.document?.[own ? 'own' : 'other']);
    return { write: level.startsWith('read_write'), delete: level === 'read_write_delete' };
  }

  readsAgreements(): boolean {
    return this.#level((rules) => rules.lease?.lease_management) !== 'without_permission';
  }

  #level(pick: (rules: UserRules) => RuleLevel | undefined): RuleLevel {
    const profile = this.#user()?.profile;
    if (profile && isUserAdmin(profile)) return 'read_write_delete';
    return pick(readChoice(userRules) ?? {}) ?? 'without_permission';
  }
}
