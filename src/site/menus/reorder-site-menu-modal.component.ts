/*
 * Lets the user drag entries into a new order and saves the whole list with new positions. The
 * entries' own positions stay untouched while sorting; they are numbered only for the request.
 * After a successful save the modal closes, and after a failed one it stays open with the chosen
 * order.
 */
import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SortableItemComponent } from '#widgets/ordering/sortable-item.component';
import { SortableListComponent } from '#widgets/ordering/sortable-list.component';
import type { SiteMenuEntry } from './site-menu';
import { SiteMenuService } from './site-menu.service';
import { renumbered } from './menu-rules';

/** Sorts the groups of a menu, or the entries of a group. Works on a copy until it is saved. */
@Component({
  selector: 'reorder-site-menu-modal',
  imports: [FormFrameComponent, SortableItemComponent, SortableListComponent, TranslatePipe],
  template: `
    <form-frame
      [title]="
        reorderGroupMenu()
          ? ('site_menu_order_groups' | translate)
          : ('site_menu_order_items' | translate) + ': ' + siteMenu().group
      "
      [saving]="loadingReorderSiteMenu()"
      [failure]="failure()"
      (save)="submitMenu()"
    >
      <sortable-list [(items)]="ordered">
        @for (entry of ordered(); track entry.db_id) {
          @let name = reorderGroupMenu() ? entry.group : entry.group_item;
          <sortable-item [name]="name"
            ><span>{{ name }}</span></sortable-item
          >
        }
      </sortable-list>
    </form-frame>
  `,
})
export class ReorderSiteMenuModalComponent {
  /** Any entry, to identify the menu. */
  readonly siteMenu = input.required<SiteMenuEntry>();
  readonly subMenus = input.required<SiteMenuEntry[]>();
  readonly reorderGroupMenu = input(false);

  readonly #screen = inject(Screen);
  readonly #service = inject(SiteMenuService);
  /**
   * The order to compare with: the given one, or the last one saved. Both signals start again if
   * the input changes.
   */
  readonly #stored = linkedSignal(this.subMenus);
  protected readonly ordered = linkedSignal(this.subMenus);
  protected readonly loadingReorderSiteMenu = signal(false);
  protected readonly failure = signal('');

  constructor() {
    keepTyped({
      // Sorting moves the same objects around, so comparing them by identity is enough. Restoring
      // the first order counts as unchanged.
      isChanged: () => this.ordered().some((entry, i) => entry !== this.#stored()[i]),
      isSaving: this.loadingReorderSiteMenu,
    });
  }

  protected async submitMenu(): Promise<void> {
    // A second submit during a save is ignored.
    if (this.loadingReorderSiteMenu()) return;
    this.loadingReorderSiteMenu.set(true);
    this.failure.set('');
    try {
      // Numbers copies from 1 in their new order: entries with the positions 3, 1, 2 are sent as
      // 1, 2, 3.
      await firstValueFrom(this.#service.updateSiteMenuGroupList(this.siteMenu().menu, renumbered(this.ordered())));
    } catch {
      // The `finally` block still runs after this return, so the user can try again.
      return this.failure.set('error');
    } finally {
      this.loadingReorderSiteMenu.set(false);
    }
    // Must come before closing, because the saved order would otherwise still count as an unsaved
    // change.
    this.#stored.set(this.ordered());
    this.#screen.close();
  }
}
