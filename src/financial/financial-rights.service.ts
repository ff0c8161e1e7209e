import { inject, Injectable } from '@angular/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { readableTypes, type RuleLevel, type TransactionType, transactionTypes } from '#core/user/user-rules';

type Right = 'finances' | 'accounts_and_banks';

/**
 * The user's rights on transactions and accounts. Replies give both access levels under the same name, so use them only
 * until the user's rules are known.
 */
@Injectable({ providedIn: 'root' })
export class FinancialRights {
  readonly #permissions = inject(PermissionStoreService);

  mayRead(right: Right = 'finances'): boolean {
    return this.#has(right, ['read', 'read_write', 'read_write_delete']);
  }

  /** Whether the right is known to be missing, such as after it was taken away. Then hide what was read before. */
  lacks(right: Right = 'finances'): boolean {
    return this.#permissions.rulesKnown() && !this.mayRead(right);
  }

  mayWrite(right: Right = 'finances'): boolean {
    return this.#has(right, ['read_write', 'read_write_delete']);
  }

  mayDelete(right: Right = 'finances'): boolean {
    return this.#has(right, ['read_write_delete']);
  }

  /** The transaction types that the user may create. */
  kinds(): readonly TransactionType[] {
    return this.mayWrite() ? this.readableKinds() : [];
  }

  readableKinds(): readonly TransactionType[] {
    return readableTypes(this.#permissions.rules());
  }

  /** Balances and bank statements contain all transactions, so users who may only see some types must not see them. */
  seesBalances(): boolean {
    return this.mayRead() && this.readableKinds().length === transactionTypes.length;
  }

  #has(right: Right, levels: readonly RuleLevel[]): boolean {
    if (!this.#permissions.rulesKnown())
      return !!this.#permissions.hasOneDefined({ permission_at: 'finances', permissions_needed: levels });
    const { admin, finances } = this.#permissions.rules();
    return !!admin || levels.includes(finances?.[right] ?? 'without_permission');
  }
}
