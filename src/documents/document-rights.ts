/*
 * Turns the user's permission rules into the yes-or-no answers that screens need. The public
 * methods pick one rule each and leave the lookup to `#level`, which reads the rules anew at each
 * call.
 */
import { inject, Injectable } from '@angular/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { RuleLevel, UserRules } from '#core/user/user-rules';
import type { Document } from './document';

export interface MayDo {
  write: boolean;
  delete: boolean;
}

/** What screens offer to the user. The server checks every request itself. */
@Injectable({ providedIn: 'root' })
export class DocumentRights {
  readonly #user = inject(CurrentUserService).user;
  readonly #rules = inject(PermissionStoreService).rules;

  /** Without a document: the user's rights on a new one. */
  on(document?: Pick<Document, 'user'>): MayDo {
    const own = !document || document.user?.uid === this.#user()?.uid;
    const level = this.#level((rules) => rules.document?.[own ? 'own' : 'other']);
    // 'read_write' allows writing only, 'read_write_delete' allows both.
    return { write: level.startsWith('read_write'), delete: level === 'read_write_delete' };
  }

  readsAgreements(): boolean {
    return this.#level((rules) => rules.lease?.lease_management) !== 'without_permission';
  }

  /**
   * An administrator gets the highest level whatever the single rules say. A rule that is absent
   * counts as 'without_permission', so gaps in the rules deny.
   */
  #level(pick: (rules: UserRules) => RuleLevel | undefined): RuleLevel {
    const rules = this.#rules();
    return rules.admin ? 'read_write_delete' : (pick(rules) ?? 'without_permission');
  }
}
