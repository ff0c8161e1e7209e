import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { TextFieldBase } from './text-field-base';

/**
 * An icon inside a field: `<input-icon trailing>event</input-icon>`. With `validation` it follows the field: without
 * content it shows a warning while the field is invalid, and clicks work only while the field is valid. A clickable
 * icon needs an `aria-label`.
 */
@Component({
  selector: 'input-icon',
  template: `<ng-content>{{ isWrong() ? 'info' : '' }}</ng-content>`,
  host: {
    class: 'mdc-text-field__icon',
    '[class.leading]': 'leading()',
    '[class.trailing]': 'trailing()',
    '[class.clickable]': 'isActive()',
    '[style.font-size.px]': 'fontSize()',
    '[attr.role]': 'clickable() ? "button" : null',
    '[attr.tabindex]': 'isActive() ? 0 : null',
    '[attr.aria-disabled]': 'clickable() && !isActive() ? true : null',
    '[attr.aria-hidden]': 'clickable() ? null : true',
    '(keydown.enter)': 'press($event)',
    '(keydown.space)': 'press($event)',
  },
})
export class InputIconComponent {
  readonly fontSize = input(22);
  readonly leading = input(false, { transform: booleanAttribute });
  readonly trailing = input(false, { transform: booleanAttribute });
  readonly clickable = input(false, { transform: booleanAttribute });
  readonly validation = input(false, { transform: booleanAttribute });

  readonly #field = inject(TextFieldBase, { optional: true });
  protected readonly isWrong = computed(() => this.validation() && !!this.#field?.showsError());
  protected readonly isActive = computed(() => this.clickable() && !this.isWrong());

  protected press(event: Event): void {
    if (!this.isActive()) return;
    event.preventDefault();
    (event.currentTarget as HTMLElement).click();
  }
}
