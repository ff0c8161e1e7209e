import { Component, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Says that the items couldn't be read, so that the calendar doesn't look empty. */
@Component({
  selector: 'read-failure',
  imports: [TranslatePipe],
  template: `
    {{ 'calendar_events_get_error' | translate }}
    <button type="button" class="button" (click)="retried.emit()">{{ 'try_again' | translate }}</button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 12px;
      padding: 8px 16px;
      background: var(--danger-ground);
      color: var(--danger);
    }
  `,
  host: { role: 'alert' },
})
export class ReadFailureComponent {
  readonly retried = output();
}
