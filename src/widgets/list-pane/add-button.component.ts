/*
 * Draws the "New" button of a list and emits the entry of `options` that the user wants to add.
 * Without options nothing is drawn, with one a click emits it directly, and with several the click
 * opens a popover menu first. The parent gets back its own object rather than the menu item, so
 * any further fields of `T` are kept.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';

/** A kind of record that the button can add. */
export interface AddChoice {
  /** The translation key of a noun, because the button says "New". */
  name: string;
  icon: string;
  /** "image_text" if the icon is the address of a picture. */
  type?: string;
}

/** The main button of a list, near the thumb on phones. With several choices it opens a menu. */
@Component({
  selector: 'add-button',
  imports: [TranslatePipe],
  template: `
    @if (options().length) {
      <button
        type="button"
        class="button main"
        [attr.aria-label]="('new' | translate) + ': ' + kinds()"
        [attr.aria-haspopup]="options().length > 1 ? 'menu' : null"
        (click)="choose($event)"
      >
        <i class="icon" aria-hidden="true">add</i>
        <span>{{ 'new' | translate }}</span>
      </button>
    }
  `,
  styles: `
    @media (min-width: 1024px) {
      .button {
        margin-inline-start: 8px;
      }
    }
    @media (max-width: 1023px) {
      .button {
        position: absolute;
        /* Lists with a footer set this variable, so that the button stays above it. */
        inset: auto 16px calc(max(16px, env(safe-area-inset-bottom)) + var(--add-button-lift, 0px)) auto;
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
export class AddButtonComponent<T extends AddChoice> {
  readonly options = input.required<readonly T[]>();
  readonly chosen = output<T>();

  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);

  /**
   * Completes the button's label for screen readers, since phones hide the visible text and show
   * only the icon. Two options give both translated names, separated by a comma.
   */
  protected kinds(): string {
    return this.options()
      .map(({ name }) => this.#texts.getTranslation(name))
      .join(', ');
  }

  protected async choose(event: Event): Promise<void> {
    // Read once, before the menu opens, so that the choice is matched against the same options
    // that the menu showed.
    const options = this.options();
    const items = options.map(({ name, icon, type = '' }): PopoverMenuItem => ({ name, icon, type, enabled: true }));
    const item =
      options.length > 1 ? await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event }) : items[0];
    // The menu items are copies, so the option is found again by its name. Names must differ
    // within `options`, because the first match wins. Without an item nothing matches, and nothing
    // is emitted.
    const option = options.find(({ name }) => name === item?.name);
    if (option) this.chosen.emit(option);
  }
}
