/*
 * Edits a copy of the user's card list and saves it in one step. `allItems` derives the editable
 * list from the inputs, the sortable list and the switches change it, and `setUserItems` merges it
 * into the full list and stores it. Closing with true makes the home page rebuild its cards, while
 * a failed save leaves the screen open with the edits.
 */
import { Component, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { DashboardItem } from '#core/user/user-profile';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { SortableItemComponent } from '#widgets/ordering/sortable-item.component';
import { SortableListComponent } from '#widgets/ordering/sortable-list.component';
import { offeredItems, showDashboardItems, withArranged } from './dashboard-items';

/** Chooses which cards the home page shows, and in which order. Edits copies until they are saved. */
@Component({
  selector: 'dashboard-settings',
  imports: [PageHeaderComponent, SortableItemComponent, SortableListComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    <page-header back [title]="'organize_cards' | translate">
      @if (showLoading()) {
        <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
      } @else {
        <button type="button" class="icon-button" [attr.aria-label]="'save' | translate" (click)="setUserItems()">
          <i class="icon" aria-hidden="true">done</i>
        </button>
      }
    </page-header>
    <sortable-list [inert]="showLoading()" [(items)]="allItems">
      @for (item of allItems(); track item.name) {
        @let title = item.name | translate;
        <sortable-item [name]="title">
          <switch-field [label]="title" [checked]="!!item.show" (checkedChange)="show(item, $event)" />
        </sortable-item>
      }
    </sortable-list>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
      background: var(--ground);
    }
    sortable-list {
      flex: 1;
      grid-auto-rows: max-content;
      gap: 4px;
      padding: 8px;
      overflow: auto;
    }
    sortable-item {
      min-block-size: 0;
      padding-block: 2px;
    }
    switch-field {
      flex: 1;
    }
  `,
})
export class DashboardSettingsComponent {
  readonly user_doc_id = input.required<string>();
  readonly user_items = input.required<readonly DashboardItem[]>();
  readonly all_items = input.required<readonly DashboardItem[]>();
  readonly screen = inject<Screen<boolean>>(Screen);

  readonly #users = inject(CurrentUserService);
  readonly #notices = inject(NoticeService);
  readonly #rules = inject(PermissionStoreService).rules;
  /**
   * A linked signal can be written by the user's edits, yet starts afresh when one of the two list
   * inputs changes. The user and the rules are read untracked, so that an update of the profile or
   * the rights doesn't throw away unsaved edits.
   */
  protected readonly allItems = linkedSignal(() => {
    const accountType = getAccountType(untracked(this.#users.user)?.profile);
    // Only the user's own list is filtered here, since the home page passes a catalogue that is
    // already filtered.
    return showDashboardItems(offeredItems(this.user_items(), accountType, untracked(this.#rules)), this.all_items());
  });
  protected readonly showLoading = signal(false);

  protected show({ name }: DashboardItem, show: boolean): void {
    this.allItems.update((items) => items.map((item) => (item.name === name ? { ...item, show } : item)));
  }

  protected async setUserItems(): Promise<void> {
    // Swaps the save button for a spinner and makes the list inert, so nothing is edited or saved
    // twice while the request runs.
    this.showLoading.set(true);
    try {
      // Cards that this agency doesn't offer are missing from `allItems`, so the unfiltered input
      // is merged back in. With a, radar, b stored, radar not offered and b moved to the front,
      // the result is b, radar, a.
      await this.#users.setDashboardItems(this.user_doc_id(), withArranged(this.user_items(), this.allItems()));
      this.screen.close(true);
    } catch {
      this.#notices.error('error_save_dashboard_order', { duration: 2000 });
    } finally {
      this.showLoading.set(false);
    }
  }
}
