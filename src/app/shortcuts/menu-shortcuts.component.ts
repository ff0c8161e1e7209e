/*
 * Shows the user's shortcuts as buttons and opens the editor for them. The entries come from the
 * user's record and are turned into catalogue items for the template. When the editor closes with
 * a new list, that list replaces the entries here directly, without waiting for a changed user
 * record.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { CurrentUser, ShortcutEntry } from '#core/user/user-profile';
import type { ShortcutItem } from './shortcut-catalog';
import { ShortcutIconComponent } from './shortcut-icon.component';
import { ShortcutOpener } from './shortcut-opener.service';
import { ShortcutUtilsService } from './shortcut-utils.service';

/** The user's shortcuts to pages and forms, on the home page. */
@Component({
  selector: 'menu-shortcuts',
  imports: [ShortcutIconComponent, TranslatePipe],
  template: `
    <ul class="card" [attr.aria-label]="'shortcuts' | translate">
      @for (item of userShortcutItems(); track item.name) {
        <li>
          <button type="button" (click)="openShortcut(item)">
            <shortcut-icon [item]="item" />
            <span>{{ 'shortcut_' + item.name | translate }}</span>
          </button>
        </li>
      }
    </ul>
    <button type="button" class="edit" (click)="editShortcuts()">
      <i class="icon" aria-hidden="true">edit</i>
      {{ 'edit_shortcut' | translate }}
    </button>
  `,
  styles: `
    :host {
      display: grid;
    }
    ul {
      display: grid;
      grid-template-columns: repeat(6, minmax(0, 1fr));
      margin: 0;
      padding: 6px;
      list-style: none;
    }
    ul:empty {
      display: none;
    }
    li button {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: 6px;
      inline-size: 100%;
      block-size: 100%;
      padding: 10px 2px 8px;
      border-radius: var(--corner);
      font-size: 12.5px;
      font-weight: 550;
      line-height: 16px;
      outline-offset: -2px;
    }
    li button:hover {
      background: var(--field);
    }
    shortcut-icon {
      margin: 4px;
    }
    .edit {
      display: flex;
      align-items: center;
      justify-self: end;
      gap: 6px;
      min-block-size: var(--button);
      color: var(--ink-quiet);
      font-size: 13px;
    }
    .edit:hover {
      color: var(--ink);
    }
    .icon {
      font-size: 16px;
    }
    @media (min-width: 1280px) {
      ul {
        grid-template-columns: repeat(12, minmax(0, 1fr));
      }
    }
    @media (max-width: 719px) {
      ul {
        grid-template-columns: repeat(4, minmax(0, 1fr));
      }
      li button {
        font-size: 12px;
      }
    }
  `,
})
export class MenuShortcutsComponent {
  readonly user = input<CurrentUser>();
  readonly #utils = inject(ShortcutUtilsService);
  readonly #opener = inject(ShortcutOpener);
  readonly #navigation = inject(Navigation);
  /** Set once, so that the cards don't move while the user points at them. An empty list follows the user's record. */
  readonly #entries = linkedSignal<CurrentUser | undefined, readonly ShortcutEntry[] | undefined>({
    source: this.user,
    // While there is no user, the value is undefined. If the first record brings 8 entries, later
    // records leave those 8 in place. The previous value includes one that was set by
    // editShortcuts, so an edited list also survives the next change of the user, unless it is
    // empty: then the entries are read from the record again.
    computation: (user, before) => (before?.value?.length ? before.value : user && this.#utils.entriesOf(user)),
  });
  /**
   * Without entries, the template gets an empty list instead of undefined.
   */
  readonly userShortcutItems = computed(() => this.#utils.itemsOf(this.#entries() ?? []));

  openShortcut(item: ShortcutItem): void {
    void this.#opener.open(item);
  }

  async editShortcuts(): Promise<void> {
    const user = this.user();
    // The editor can't save without a user, so it isn't opened either.
    if (!user) return;
    // Loaded on demand, so the shortcuts can be drawn without waiting for the editor and its
    // drag-and-drop code.
    const { EditShortcutsComponent } = await import('./edit-shortcuts.component');
    const params = { userShortcuts: this.userShortcutItems(), user };
    const items = await this.#navigation.openModal(EditShortcutsComponent, params, {
      style: 'modal-tablet-full-screen',
    });
    // The editor has already saved the list before it closes with it, so only the display is
    // updated here. A falsy result changes nothing, but an empty array is truthy and does clear
    // the shortcuts.
    if (items) this.#entries.set(items);
  }
}
