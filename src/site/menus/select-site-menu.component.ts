/*
 * Renders a button with the translated name of the selected menu and offers the menus in a
 * popover. The selection belongs to the parent: it comes in as an input and a change only goes out
 * as an event, so the text changes once the parent passes the new value back.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { type SiteMenuKind, siteMenuKinds } from './site-menu';

/** Selects one of the site's menus. */
@Component({
  selector: 'select-site-menu',
  imports: [TranslatePipe],
  template: `
    <button type="button" class="button" aria-haspopup="listbox" (click)="choose($event)">
      {{ menuSelected() | translate }}<i class="icon" aria-hidden="true">arrow_drop_down</i>
    </button>
  `,
  styles: `
    .button {
      padding-inline-end: 8px;
    }
  `,
})
export class SelectSiteMenuComponent {
  readonly menuSelected = input.required<SiteMenuKind>();
  readonly menuChanged = output<SiteMenuKind>();

  readonly #navigation = inject(Navigation);

  protected async choose(event: Event): Promise<void> {
    const items = siteMenuKinds.map((name) => ({ name }));
    const item = await this.#navigation.openPopover(
      PopoverItemsComponent,
      { items },
      { event, style: 'popover-default' },
    );
    // No item, or the menu that is already selected, emits nothing, so the parent hears only of
    // real changes.
    if (item && item.name !== this.menuSelected()) this.menuChanged.emit(item.name);
  }
}
