import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Takes what a line of the form names out of the item. */
@Component({
  selector: 'button[removes]',
  imports: [TranslatePipe],
  template: `
    <i class="icon" aria-hidden="true">close</i>
    <span class="visually-hidden">{{ 'remove' | translate }} {{ removes() }}</span>
  `,
  host: { type: 'button', class: 'icon-button' },
})
export class RemoveButtonComponent {
  readonly removes = input.required<string | undefined>();
}
