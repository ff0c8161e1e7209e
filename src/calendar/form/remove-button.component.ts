/*
 * Draws an icon button that only reports its click through `removed`; the parent takes the row
 * away. The translated label ends with `name`, so screen readers can tell the rows apart.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Removes one row of the item's form. */
@Component({
  selector: 'remove-button',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      class="icon-button"
      [attr.aria-label]="('remove' | translate) + ' ' + name()"
      (click)="removed.emit()"
    >
      <i class="icon" aria-hidden="true">{{ icon() }}</i>
    </button>
  `,
})
export class RemoveButtonComponent {
  readonly name = input.required<string | undefined>();
  readonly icon = input('close');
  readonly removed = output();
}
