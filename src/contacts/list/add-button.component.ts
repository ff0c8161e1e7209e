/*
 * Shows a button for new contacts and opens the form for the chosen kind. The options are first
 * reduced to those whose form `Navigation` has; the button, the menu and the choice all work on
 * that reduced list. The record that the form returns goes out through `created`, and the parent
 * decides what to do with it.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { ContactSummary } from '../contact';
import type { AddOption } from './list-kind';

/** Adds a contact with the form that fits. It is there only while such a form is. */
@Component({
  selector: 'add-button',
  imports: [TranslatePipe],
  template: `
    @if (offered().length) {
      <button type="button" class="button main" [attr.aria-label]="'add' | translate" (click)="choose($event)">
        <i class="icon" aria-hidden="true">add</i>
        <span>{{ 'new' | translate }}</span>
      </button>
    }
  `,
  styles: `
    @media (max-width: 1023px) {
      .button {
        position: absolute;
        inset: auto 16px max(16px, env(safe-area-inset-bottom)) auto;
        z-index: 3;
        inline-size: 60px;
        block-size: 60px;
        border-radius: 16px;
        box-shadow: var(--shadow);
      }
      .icon {
        font-size: 26px;
      }
      span {
        display: none;
      }
    }
  `,
})
export class AddButtonComponent {
  readonly options = input.required<readonly AddOption[]>();
  /** The record that the form has made. */
  readonly created = output<ContactSummary>();

  readonly #navigation = inject(Navigation);
  protected readonly offered = computed(() => this.options().filter(({ form }) => this.#navigation.has(form)));

  /**
   * One option opens its form at once, and only two or more bring up a menu. The list is read
   * once, before the wait, so the answer is looked up among the same options that the menu showed.
   * The lookup goes by name and takes the first match, so names must be unique. A dismissed menu
   * matches nothing and opens nothing.
   */
  protected async choose(event: Event): Promise<void> {
    const options = this.offered();
    const items = options.map(({ name, icon }): PopoverMenuItem => ({ name, icon, enabled: true }));
    const chosen =
      options.length > 1 ? await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event }) : items[0];
    const option = options.find(({ name }) => name === chosen?.name);
    if (option) await this.#open(option);
  }

  async #open({ form, params, type }: AddOption): Promise<void> {
    const style = 'modal-tablet-full-screen modal-desktop-large-size';
    const contact = await this.#navigation.openModal(form, params, { style, closeOnOutside: false });
    // Closing the form without a record emits nothing. A record without a type gets that of its
    // option, as `contactKey` builds list keys from the type: with the option for leads, code 12
    // becomes "lead-12".
    if (contact) this.created.emit({ ...contact, type: contact.type ?? type });
  }
}
