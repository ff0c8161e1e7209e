import { Component, effect, inject, input, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { CurrentUser } from '#core/user/user-profile';
import type { ShortcutItem } from './shortcut-catalog';
import { ShortcutIconComponent } from './shortcut-icon.component';
import { ShortcutOpener } from './shortcut-opener.service';
import { ShortcutUtilsService } from './shortcut-utils.service';

/** The user's own way straight to frequent pages and forms. */
@Component({
  selector: 'menu-shortcuts',
  imports: [ShortcutIconComponent, TranslatePipe],
  template: `
    @if (hasOffers) {
      <ul [attr.aria-label]="'shortcuts' | translate">
        @for (item of userShortcutItems(); track item.name) {
          <li>
            <button type="button" class="card" (click)="openShortcut(item)">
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
    }
  `,
  styles: `
    :host {
      display: block;
    }
    ul {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(168px, 1fr));
      gap: 12px;
      margin: 0;
      padding: 0;
      list-style: none;
    }
    .card {
      display: flex;
      align-items: center;
      gap: 14px;
      inline-size: 100%;
      block-size: 100%;
      min-block-size: 64px;
      padding: 8px 16px;
      font-weight: 550;
      text-align: start;
    }
    .card:hover {
      border-color: var(--brand-third);
      background: var(--field);
    }
    .edit {
      display: flex;
      align-items: center;
      gap: 8px;
      min-block-size: var(--button);
      margin-block-start: 8px;
      color: var(--ink-quiet);
    }
    .edit:hover {
      color: var(--ink);
    }
    .icon {
      font-size: 18px;
    }
    @media (max-width: 719px) {
      ul {
        grid-template-columns: repeat(3, 1fr);
        gap: 8px;
      }
      .card {
        flex-direction: column;
        align-items: start;
        gap: 8px;
        min-block-size: 88px;
        padding: 12px;
        font-size: 14px;
        line-height: 18px;
        hyphens: auto;
      }
    }
  `,
})
export class MenuShortcutsComponent {
  readonly user = input<CurrentUser>();
  readonly #utils = inject(ShortcutUtilsService);
  readonly #opener = inject(ShortcutOpener);
  readonly #navigation = inject(Navigation);
  readonly userShortcutItems = signal<readonly ShortcutItem[]>([]);
  protected readonly hasOffers = this.#utils.offered().length > 0;

  constructor() {
    effect(() => {
      const user = this.user();
      untracked(() => {
        // Read once; the cards don't move under the finger when the user's record changes.
        if (user && !this.userShortcutItems().length) this.userShortcutItems.set(this.#utils.itemsOf(user));
      });
    });
  }

  openShortcut(item: ShortcutItem): void {
    void this.#opener.open(item);
  }

  async editShortcuts(): Promise<void> {
    const user = this.user();
    if (!user) return;
    const { EditShortcutsComponent } = await import('./edit-shortcuts.component');
    const params = { userShortcuts: this.userShortcutItems(), user };
    const items = await this.#navigation.openModal(EditShortcutsComponent, params, {
      style: 'modal-tablet-full-screen',
    });
    if (items) this.userShortcutItems.set(items);
  }
}
