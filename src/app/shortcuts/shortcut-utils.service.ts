import { inject, Injectable } from '@angular/core';
import { MenuService } from '#app/menu/menu.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { getAccountType, getCurrentDatabase } from '#core/user/current-agency';
import type { CurrentUser, ShortcutEntry } from '#core/user/user-profile';
import { DocumentStore } from '#platform/documents/document-store';
import { defaultShortcuts, PLACES, shortcutCatalog, type ShortcutItem } from './shortcut-catalog';

/** The user's shortcuts in the current agency, and those that can be added. */
@Injectable({ providedIn: 'root' })
export class ShortcutUtilsService {
  readonly #menu = inject(MenuService);
  readonly #documents = inject(DocumentStore);
  readonly #permissions = inject(PermissionStoreService);

  /** The shortcuts that the user may open in this agency. */
  offered(): ShortcutItem[] {
    const accountType = getAccountType();
    return shortcutCatalog.filter(
      ({ screen, hiddenFor, needs }) =>
        this.#menu.mayOpen(screen) && !hiddenFor?.includes(accountType) && (needs?.(this.#permissions.rules()) ?? true),
    );
  }

  /** The shortcut of a stored entry; undefined if the user may not open it here. */
  setShortcutItem(entry: ShortcutEntry): ShortcutItem | undefined {
    return this.offered().find((item) => item.name === entry.name);
  }

  /** The user's own list, which may be empty; otherwise the default for this type of agency. */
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
