/*
 * Shows a message and a button in place of content that failed to load; the `alert` role lets
 * screen readers announce it when it appears.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';

/** Stands in the place of what couldn't be read, and offers another try. */
@Component({
  selector: 'load-failure',
  imports: [ItemEmptyMessageComponent, TranslatePipe],
  template: `
    <item-empty-message icon="cloud_off" [message]="message()" />
    <button type="button" class="button" (click)="retried.emit()">{{ 'try_again' | translate }}</button>
  `,
  styles: `
    :host {
      display: grid;
      flex: 1;
      place-content: center;
      justify-items: center;
      padding-block-end: 32px;
    }
    :host item-empty-message {
      padding-block-end: 16px;
    }
  `,
  host: { role: 'alert' },
})
export class LoadFailureComponent {
  /** A translation key. */
  readonly message = input.required<string>();
  /**
   * Only reports the click. The parent has to start the reading again and remove this component
   * once it succeeds.
   */
  readonly retried = output();
}
