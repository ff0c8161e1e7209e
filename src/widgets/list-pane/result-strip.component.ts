import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A strip above the results of a filter or search: says what was found, and has a button that shows all rows again. */
@Component({
  selector: 'result-strip',
  imports: [TranslatePipe],
  template: `
    <span>
      <ng-content />
      @if (withLink()) {
        &ngsp;
        <button type="button" class="text-link" (click)="cleared.emit()">
          {{ 'click_to_clear_filter' | translate }}.
        </button>
      }
    </span>
    <button type="button" class="icon-button" [attr.aria-label]="'clear' | translate" (click)="cleared.emit()">
      <i class="icon" aria-hidden="true">clear</i>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      flex: none;
      padding: 4px 8px 4px 16px;
      background: var(--field);
    }
  `,
  host: { role: 'status' },
})
export class ResultStripComponent {
  /** Adds a link with text to the button that clears the filter. */
  readonly withLink = input(true);
  readonly cleared = output();
}
