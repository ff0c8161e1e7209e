import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PanePanelComponent } from './pane-panel.component';

/** The frame of all filters. Its content are the fields, which take effect when the user applies them. */
@Component({
  selector: 'filter-panel',
  imports: [PanePanelComponent, TranslatePipe],
  template: `
    <pane-panel heading="filter" (closed)="closed.emit()">
      @if (clearable()) {
        <button panelAction type="button" class="clear" (click)="cleared.emit()">{{ 'clear' | translate }}</button>
      }
      <button panelAction type="button" class="button main" [attr.aria-busy]="loading()" (click)="applied.emit()">
        <i class="icon" [class.turning]="loading()" aria-hidden="true">{{ loading() ? 'autorenew' : 'done' }}</i>
        {{ 'apply' | translate }}
      </button>
      <div class="fields"><ng-content /></div>
    </pane-panel>
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
    .clear {
      min-block-size: var(--button);
      padding: 0 8px;
      border-radius: var(--corner);
      font-weight: 550;
    }
    .clear:hover {
      text-decoration: underline;
    }
    .fields {
      position: relative;
      display: grid;
      flex: 1;
      grid-template-columns: minmax(0, 1fr);
      align-content: start;
      gap: 16px;
      min-block-size: 0;
      padding: 16px 16px 32px;
      overflow: auto;
      overscroll-behavior: contain;
    }
  `,
})
export class FilterPanelComponent {
  /** Shows the button that clears all fields. */
  readonly clearable = input(false);
  /** The list is loading with the chosen filter. */
  readonly loading = input(false);
  readonly applied = output();
  readonly cleared = output();
  readonly closed = output();
}
