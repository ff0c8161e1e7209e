import { computed, Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { readChoice, recordChoice, writeChoice } from '#core/choices/local-choices';
import type { AccessLevel, UserRules } from '#core/user/user-rules';
import { differ } from '#core/utils/differ';

export interface PermissionEntry {
  /** Such as "contact" or "lease_management". */
  at: string;
  access_level?: AccessLevel | null;
}

export interface PermissionQuery {
  permission_at: string;
  permissions_needed: readonly string[];
}

/** The levels that allow changes, besides "admin". */
export const WRITE: readonly string[] = ['read_write', 'read_write_delete'];

/** The area of leases, service contracts and their invoices. */
export const AGREEMENTS = 'lease_management';

/** The latest rules of the user in each agency. With them the app opens at once, and also offline. */
const rulesByAgency = recordChoice<Record<string, UserRules>>('rules_by_agency', 'user');

/**
 * What the signed-in user may do in the current agency: the rules, and the latest access level for each area. Replies
 * update both, and screens read these signals. The server checks each request itself.
 */
@Injectable({ providedIn: 'root' })
export class PermissionStoreService {
  readonly #entries = signal<readonly PermissionEntry[]>([]);
  readonly #rules = signal<UserRules | undefined>(undefined);
  /** Replaced when the user or the agency changes. */
  #stay: { database: string } | undefined;
  #asked = 0;
  #told = 0;

  /** Empty until they are known, which allows nothing. */
  readonly rules = computed(() => this.#rules() ?? {});
  readonly rulesKnown = computed(() => !!this.#rules());
  readonly isAdmin = computed(() => this.#rules()?.admin === true);
  /**
   * Emits when the rules change while screens are open. Their data may now be incomplete, or contain records that the
   * user may no longer see.
   */
  readonly rulesChanged = new Subject<void>();
  readonly permissionStoreChangeEmitter = new Subject<void>();

  /** Starts with the rules that the device has stored for this agency. */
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
    // This level depends on the rules alone, so an old one is outdated. Levels of other areas belong to a record and
    // are updated when it is read again.
    this.#entries.update((entries) => entries.filter(({ at }) => at !== AGREEMENTS));
    if (before) this.rulesChanged.next();
  }

  /** The user's profile may have this before a reply does. */
  learnAdmin(admin: boolean): void {
    if (admin !== this.isAdmin()) this.learnRules({ ...this.rules(), admin });
  }

  /**
   * Call this when a request leaves, and the returned function with the rules from its reply. They are ignored if the
   * request was for another agency, if the user has changed the agency since, or if a later request was answered first.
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

  /** Forbids everything in the area until the returned function is called. A level that arrived in between stays. */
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

  /**
   * Whether the user's level allows it; undefined if no level is known. Reads a signal, so templates and computed
   * values are updated.
   */
  hasOneDefined({ permission_at, permissions_needed }: PermissionQuery): boolean | undefined {
    const entry = this.#entries()[this.indexByName(permission_at)];
    if (!entry) return undefined;
    return entry.access_level === 'admin' || permissions_needed.includes(entry.access_level ?? '');
  }

  /** For a change of user or agency. */
  clear(): void {
    this.#stay = undefined;
    this.#rules.set(undefined);
    this.#entries.set([]);
    this.permissionStoreChangeEmitter.next();
  }
}
