import { Component, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';

/** The button that narrows a table to one status, or to none. */
@Component({
  selector: 'button[statusChoice]',
  imports: [TranslatePipe],
  template: `
    {{ (status() ? prefix() + status() : 'all_statuses') | translate }}
    <i class="icon" aria-hidden="true">arrow_drop_down</i>
  `,
  host: { type: 'button', class: 'button choice', 'aria-haspopup': 'listbox', '(click)': 'choose($event)' },
})
export class StatusChoiceComponent<T extends string> {
  readonly statusChoice = input.required<readonly T[]>();
  readonly status = model<T>();
  /** What the keys of the names begin with. */
  readonly prefix = input('');
  readonly #navigation = inject(Navigation);

  protected async choose(event: Event): Promise<void> {
    const named = this.statusChoice().map((status) => ({ name: this.prefix() + status, status }));
    const items: { name: string; status?: T }[] = [{ name: 'all_statuses' }, ...named];
    const item = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { event });
    if (item) this.status.set(item.status);
  }
}
