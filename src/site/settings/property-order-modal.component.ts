/*
 * Shows the default order, the other offered ones and those not offered, and lets the user
 * rearrange them. Each gesture replaces the whole `orders` signal with the result of a function
 * from property-order, which also renumbers the positions. Nothing is sent until the form is
 * saved. The arrangement derived from the input stays unchanged beside the edited one, so that the
 * two can be compared.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { readChoice } from '#core/choices/local-choices';
import { agencyLanguage } from '#core/choices/shared-choices';
import type { SiteParameters } from '#core/agency/agency-parameters';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { SortableItemComponent } from '#widgets/ordering/sortable-item.component';
import { SortableListComponent } from '#widgets/ordering/sortable-list.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import {
  type PropertyOrderOption,
  propertyOrdersOf,
  withDefault,
  withMoved,
  withOffered,
  withPropertyOrders,
} from './property-order';
import { SiteParametersService } from '../site-parameters.service';
import { differ } from '#core/utils/differ';
import { FormSaving } from '#widgets/forms/form-saving';

/** Edits the orders in which visitors can sort the site's properties. Closes with true after saving. */
@Component({
  selector: 'property-order-modal',
  imports: [FormFrameComponent, SortableItemComponent, SortableListComponent, TranslatePipe],
  template: `
    <form-frame
      savesAbove
      [title]="'site_order' | translate"
      [saving]="saving.running()"
      [failure]="saving.failure()"
      (save)="save()"
    >
      <h2>{{ 'site_orders_offered' | translate }}</h2>
      <div class="row card">
        <i class="icon" aria-hidden="true">star</i>
        <span>{{ orders().default.name }} ({{ 'default' | translate }})</span>
      </div>
      <sortable-list
        [attr.aria-label]="'site_orders_offered' | translate"
        [items]="orders().active"
        (moved)="reorderItems($event)"
      >
        @for (option of orders().active; track option.value) {
          <sortable-item [name]="option.name">
            <span>{{ option.name }}</span>
            <button
              type="button"
              class="icon-button"
              aria-haspopup="menu"
              [attr.aria-label]="('actions' | translate) + ': ' + option.name"
              (click)="changePropertyOrder($event, option, false)"
            >
              <i class="icon" aria-hidden="true">more_vert</i>
            </button>
          </sortable-item>
        }
      </sortable-list>
      @for (option of orders().inactive; track option.value) {
        @if ($first) {
          <h2>{{ 'site_orders_not_offered' | translate }}</h2>
        }
        <div class="row card inactive">
          <i class="icon" aria-hidden="true">visibility_off</i>
          <span>{{ option.name }}</span>
          <button
            type="button"
            class="icon-button"
            aria-haspopup="menu"
            [attr.aria-label]="('actions' | translate) + ': ' + option.name"
            (click)="changePropertyOrder($event, option, true)"
          >
            <i class="icon" aria-hidden="true">more_vert</i>
          </button>
        </div>
      }
    </form-frame>
  `,
  styles: `
    h2 {
      margin: 16px 0 8px;
      font-size: 14px;
    }
    h2:first-child {
      margin-block-start: 0;
    }
    span {
      flex: 1;
    }
    .row {
      display: flex;
      align-items: center;
      gap: 8px;
      min-block-size: 48px;
      margin-block-end: 8px;
      padding: 4px 12px 4px 4px;
    }
    .row > .icon {
      margin-inline: calc(var(--button) / 2 - 10px);
    }
    .inactive {
      color: var(--ink-second);
    }
  `,
})
export class PropertyOrderModal {
  readonly site_params = input.required<SiteParameters>();
  readonly screen = inject<Screen<true>>(Screen);

  readonly #navigation = inject(Navigation);
  readonly #parameters = inject(SiteParametersService);
  /**
   * An agency without stored orders gets the usual five, named in its language: one that starts
   * with "en" gives "Newest", others "Mais recentes".
   */
  readonly #original = computed(() => propertyOrdersOf(this.site_params(), readChoice(agencyLanguage)));
  /**
   * A writable copy of the original. If the input changes, it starts again from the new original,
   * and unsaved moves are dropped.
   */
  protected readonly orders = linkedSignal(this.#original);
  /**
   * Compares the arrangements instead of counting gestures, so an option moved away and back
   * leaves the same order and positions as before.
   */
  protected readonly saving = new FormSaving(() => differ(this.orders(), this.#original()));

  protected reorderItems({ from, to }: { from: number; to: number }): void {
    // The sortable list holds only the active orders, so its indexes fit withMoved, which does not
    // count the default. Moving 0 to 2 in "min_value max_value min_area max_area" gives "max_value
    // min_area min_value max_area".
    this.orders.update((orders) => withMoved(orders, from, to));
  }

  /**
   * `inactive` tells which list the option is in now. It also serves as the new `offered` value,
   * because the second menu item reverses the state: an inactive option becomes offered, and an
   * offered one does not.
   */
  protected async changePropertyOrder(event: Event, option: PropertyOrderOption, inactive: boolean): Promise<void> {
    const items = [
      { name: 'site_order_make_default', icon: 'star', enabled: true },
      { name: inactive ? 'activate' : 'inactivate', icon: inactive ? 'visibility' : 'visibility_off', enabled: true },
    ];
    // Without a chosen item, neither branch below runs and the orders stay as they are.
    const item = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event });
    // The update starts from the orders at this moment, not from those when the menu opened. The
    // helpers find the option by its `value`, so an older copy of it still matches. The former
    // default becomes the first of the other offered orders.
    if (item?.name === 'site_order_make_default') this.orders.update((orders) => withDefault(orders, option));
    else if (item) this.orders.update((orders) => withOffered(orders, option, inactive));
  }

  protected async save(): Promise<void> {
    // Starting from an empty object leaves `property_order` as the only parameter in the change.
    // It is one flat list: the default, the offered ones, then the rest.
    const piece = withPropertyOrders({}, this.orders());
    // The modal closes only if the run succeeds. Otherwise it stays open with the arrangement
    // intact.
    if (await this.saving.run([() => this.#parameters.change(piece), 'parameters_update_error']))
      this.screen.close(true);
  }
}
