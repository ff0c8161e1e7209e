import { Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';
import type { AccessLevel } from '#core/user/user-rules';

export interface PermissionEntry {
  /** The area, such as "contact" or "lease_management". */
  at: string;
  access_level?: AccessLevel | null;
}

export interface PermissionQuery {
  permission_at: string;
  permissions_needed: readonly string[];
}

/**
 * The user's latest level on each area, as replies tell it. It decides what screens offer; the
 * server checks every request for itself.
 */
@Injectable({ providedIn: 'root' })
export class PermissionStoreService {
  readonly #entries = signal<readonly PermissionEntry[]>([]);
  readonly permissionStoreChangeEmitter = new Subject<void>();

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
    this.#entries.set([]);
    this.permissionStoreChangeEmitter.next();
  }
}
