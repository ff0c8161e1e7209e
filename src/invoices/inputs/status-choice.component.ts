/*
 * Opens a popover with the given statuses and writes the choice to the two-way `status`, where
 * undefined means that nothing is filtered. The button shows the current choice.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { statusName } from './invoice-status.component';

/** A button to filter a table by status. */
@Component({
  selector: 'status-choice',
  imports: [TranslatePipe],
  template: `
    <button type="button" class="button choice" aria-haspopup="listbox" (click)="choose($event)">
      {{ name() | translate }}
      <i class="icon" aria-hidden="true">arrow_drop_down</i>
    </button>
  `,
  styles: `
    :host {
      display: contents;
    }
    .choice {
      padding-inline-end: 6px;
    }
    @media (max-width: 719px) {
      .choice {
        flex: 1 1 0;
        justify-content: start;
        gap: 0;
        padding: 0;
        border: 0;
      }
    }
  `,
})
export class StatusChoiceComponent<T extends Parameters<typeof statusName>[0]> {
  readonly statuses = input.required<readonly T[]>();
  readonly status = model<T>();
  protected readonly name = computed(() => (this.status() ? statusName(this.status()!) : 'all_statuses'));
  readonly #navigation = inject(Navigation);

  protected async choose(event: Event): Promise<void> {
    // Carries the status beside its name, because the two can differ: `pending` is listed as
    // `invoice_pending`, which isn't a status to filter by.
    const named = this.statuses().map((status) => ({ name: statusName(status), status }));
    const items: { name: string; status?: T }[] = [{ name: 'all_statuses' }, ...named];
    const item = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { event });
    // Tests the item and not its status: "all_statuses" has no status and must clear the filter,
    // while closing the popover without a choice must leave it.
    if (item) this.status.set(item.status);
  }
}
