import { computed, Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { readChoice, recordChoice, writeChoice } from '#core/choices/local-choices';
import type { AccessLevel, UserRules } from '#core/user/user-rules';
import { differ } from '#core/utils/differ';

export interface PermissionEntry {
  /** The area, such as "contact" or "lease_management". */
  at: string;
  access_level?: AccessLevel | null;
}

export interface PermissionQuery {
  permission_at: string;
  permissions_needed: readonly string[];
}

/** Leases, contracts and their invoices. */
export const AGREEMENTS = 'lease_management';

/** The user's rules as each agency last told them, so that the app opens at once and also without a connection. */
const rulesByAgency = recordChoice<Record<string, UserRules>>('rules_by_agency', 'user');

/**
 * What the signed-in user may do in the agency in use: their rules, and the latest level on each area. Replies keep
 * both current, and screens follow these signals. The server checks every request for itself.
 */
@Injectable({ providedIn: 'root' })
export class PermissionStoreService {
  readonly #entries = signal<readonly PermissionEntry[]>([]);
  readonly #rules = signal<UserRules | undefined>(undefined);
  /** One user's time in one agency. */
  #stay: { database: string } | undefined;
  #asked = 0;
  #told = 0;

  /** No right at all until the rules are known. */
  readonly rules = computed(() => this.#rules() ?? {});
  readonly rulesKnown = computed(() => !!this.#rules());
  readonly isAdmin = computed(() => this.#rules()?.admin === true);
  /** The rules have changed under the open screens: what they have read may hold too much or too little by now. */
  readonly rulesChanged = new Subject<void>();
  readonly permissionStoreChangeEmitter = new Subject<void>();

  /** Begins with what the device remembers of the user's rules in the agency. */
  enter(database: string): void {
    this.clear();
    this.#stay = { database };
    this.#rules.set(readChoice(rulesByAgency)?.[database]);
  }

  learnRules(rules: UserRules): void {
    const before = this.#rules();
    if (before && !differ(before, rules)) return;
    this.#rules.set(rules);
    if (this.#stay) writeChoice(rulesByAgency, { ...readChoice(rulesByAgency), [this.#stay.database]: rules });
    // One rule covers them all, and holds from now on. The level on another record is told as it is read again.
    this.#entries.update((entries) => entries.filter(({ at }) => at !== AGREEMENTS));
    if (before) this.rulesChanged.next();
  }

  /** The user's profile may tell it before a reply does. */
  learnAdmin(admin: boolean): void {
    if (admin !== this.isAdmin()) this.learnRules({ ...this.rules(), admin });
  }

  /**
   * Call it as a request leaves, and the result with the rules that its reply tells. They count if the request was for
   * the agency in use, unless that has been left, or a later request has been answered first.
   */
  awaitRules(agency: string | null): (rules: UserRules) => void {
    const [stay, turn] = [this.#stay, ++this.#asked];
    const isHere = !!stay && [stay.database, '', null].includes(agency);
    return (rules) => {
      if (!isHere || stay !== this.#stay || turn < this.#told) return;
      this.#told = turn;
      this.learnRules(rules);
    };
  }

  define(entry: PermissionEntry): void {
    const at = this.indexByName(entry.at);
    this.#entries.update((entries) => (at < 0 ? [...entries, entry] : entries.with(at, entry)));
    this.permissionStoreChangeEmitter.next();
  }

  /** Allows nothing on an area until what it gives back is called; a level that was told meanwhile stays. */
  suspend(area: string): () => void {
    const entry = (): PermissionEntry | undefined => this.#entries()[this.indexByName(area)];
    const [before, cleared] = [entry(), { at: area }];
    this.define(cleared);
    return () => {
      if (before && entry() === cleared) this.define(before);
    };
  }

  indexByName(area: string): number {
    return this.#entries().findIndex((entry) => entry.at === area);
  }

  /** Whether the level allows it; no answer for an area that nobody has defined. Signals that read it follow changes. */
  hasOneDefined({ permission_at, permissions_needed }: PermissionQuery): boolean | undefined {
    const entry = this.#entries()[this.indexByName(permission_at)];
    if (!entry) return undefined;
    return entry.access_level === 'admin' || permissions_needed.includes(entry.access_level ?? '');
  }

  /** Another agency or another user has other rights. */
  clear(): void {
    this.#stay = undefined;
    this.#rules.set(undefined);
    this.#entries.set([]);
    this.permissionStoreChangeEmitter.next();
  }
}
