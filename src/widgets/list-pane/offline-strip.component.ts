import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A hint above rows that were loaded from the device, because there is no connection. */
@Component({
  selector: 'offline-strip',
  imports: [TranslatePipe],
  template: `{{ message() | translate }}`,
  styles: `
    :host {
      display: block;
      flex: none;
      padding: 8px 16px;
      background: var(--waiting-ground);
      color: var(--waiting);
    }
  `,
  host: { role: 'status' },
})
export class OfflineStripComponent {
  readonly message = input('rows_from_device');
}
