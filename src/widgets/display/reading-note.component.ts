import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ItemEmptyMessageComponent } from './item-empty-message.component';

/** Shown instead of content that is loading or couldn't be read. */
@Component({
  selector: 'reading-note',
  imports: [ItemEmptyMessageComponent, TranslatePipe],
  template: `
    @if (failure(); as key) {
      <!-- The text may name first what failed. -->
      @let forbidden = (key | translate).endsWith('not_permitted' | translate);
      <item-empty-message role="alert" [icon]="forbidden ? 'lock' : 'cloud_off'" [message]="key" />
      @if (!forbidden) {
        <button type="button" class="button" (click)="again.emit()">{{ 'try_again' | translate }}</button>
      }
    } @else {
      <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
    }
  `,
  styles: `
    :host {
      display: grid;
      align-content: center;
      justify-items: center;
      padding: 48px 16px;
    }
  `,
})
export class ReadingNoteComponent {
  /** A translation key or a text; empty while the content is loading. */
  readonly failure = input('');
  readonly again = output<void>();
}
