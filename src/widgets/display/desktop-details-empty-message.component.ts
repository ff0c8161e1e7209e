import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Fills the details pane of a desktop until a record is chosen. */
@Component({
  selector: 'desktop-details-empty-message',
  imports: [TranslatePipe],
  template: `<p>{{ message() | translate }}</p>`,
  styles: `
    :host {
      display: grid;
      place-items: center;
      block-size: 100%;
      padding: 24px;
      color: var(--ink-second);
      text-align: center;
    }
    p {
      max-inline-size: 44ch;
      margin: 0;
    }
  `,
})
export class DesktopDetailsEmptyMessageComponent {
  /** A translation key. */
  readonly message = input('');
}
