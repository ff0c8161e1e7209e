import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { DashboardItem } from '#core/user/user-profile';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { SortableItemComponent } from '#widgets/ordering/sortable-item.component';
import { SortableListComponent } from '#widgets/ordering/sortable-list.component';
import { kindOf, showDashboardItems, titleOf, withArranged } from './dashboard-items';

/** Chooses which cards the home page shows, and in which order. Edits copies until they are saved. */
@Component({
  selector: 'dashboard-settings',
  imports: [FormFrameComponent, SortableItemComponent, SortableListComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    <form-frame [title]="'organize_cards' | translate" [saving]="showLoading()" (save)="setUserItems()">
      <sortable-list [(items)]="allItems">
        @for (item of allItems(); track item.name) {
          @let title = titleOf(item.name) | translate;
          <sortable-item [name]="title">
            <i class="icon" aria-hidden="true">{{ kindOf(item.name).icon }}</i>
            <switch-field [label]="title" [checked]="!!item.show" (checkedChange)="show(item, $event)" />
          </sortable-item>
        }
      </sortable-list>
    </form-frame>
  `,
  styles: `
    sortable-list {
      block-size: calc(100% + 16px);
      grid-auto-rows: max-content;
      gap: 4px;
      margin: -8px;
      padding: 8px;
      overflow: auto;
    }
    sortable-item {
      min-block-size: 0;
      padding-block: 2px;
    }
    .icon {
      color: var(--brand-second);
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
  protected readonly kindOf = kindOf;
  protected readonly titleOf = titleOf;
  protected readonly allItems = linkedSignal(() => showDashboardItems(this.user_items(), this.all_items()));
  protected readonly showLoading = signal(false);

  protected show({ name }: DashboardItem, show: boolean): void {
    this.allItems.update((items) => items.map((item) => (item.name === name ? { ...item, show } : item)));
  }

  protected async setUserItems(): Promise<void> {
    this.showLoading.set(true);
    try {
      await this.#users.setDashboardItems(this.user_doc_id(), withArranged(this.user_items(), this.allItems()));
      this.screen.close(true);
    } catch {
      this.#notices.error('error_save_dashboard_order', { duration: 2000 });
    } finally {
      this.showLoading.set(false);
    }
  }
}
