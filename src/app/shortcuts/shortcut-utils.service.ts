import { inject, Injectable } from '@angular/core';
import { MenuService } from '#app/menu/menu.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { getAccountType, getCurrentDatabase } from '#core/user/current-agency';
import type { CurrentUser, ShortcutEntry } from '#core/user/user-profile';
import { DocumentStore } from '#platform/documents/document-store';
import { defaultShortcuts, PLACES, shortcutCatalog, type ShortcutItem } from './shortcut-catalog';

/** The shortcuts that a user has in the agency in use, and those that they may choose from. */
@Injectable({ providedIn: 'root' })
export class ShortcutUtilsService {
  readonly #menu = inject(MenuService);
  readonly #documents = inject(DocumentStore);
  readonly #permissions = inject(PermissionStoreService);

  /** What there is to open in this agency. */
  offered(): ShortcutItem[] {
    const accountType = getAccountType();
    return shortcutCatalog.filter(
      ({ screen, hiddenFor, needs }) =>
        this.#menu.mayOpen(screen) && !hiddenFor?.includes(accountType) && (needs?.(this.#permissions.rules()) ?? true),
    );
  }

  /** The item that a stored entry stands for, where it can be opened here. */
  setShortcutItem(entry: ShortcutEntry): ShortcutItem | undefined {
    return this.offered().find((item) => item.name === entry.name);
  }

  /** The user's own list, also an empty one; else the one that their kind of agency starts with. */
  entriesOf({ shortcuts, profile }: CurrentUser): ShortcutEntry[] {
    return shortcuts?.[getCurrentDatabase(profile)] ?? defaultShortcuts(getAccountType()).map((name) => ({ name }));
  }

  itemsOf(entries: readonly ShortcutEntry[]): ShortcutItem[] {
    return entries.slice(0, PLACES).flatMap((entry) => this.setShortcutItem(entry) ?? []);
  }

  save({ uid, profile }: CurrentUser, items: readonly ShortcutItem[]): Promise<void> {
    const entries: ShortcutEntry[] = items.map(({ name }) => ({ name }));
    return this.#documents.update('users', uid, { [`shortcuts.${getCurrentDatabase(profile)}`]: entries });
  }
}
