/*
 * Shows a heading and a scrolling list with the name of each failed record and the translated
 * reason. The opener passes both inputs, and the button closes the screen with true.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';

/** Lists the records for which an action failed, with the reasons. */
@Component({
  selector: 'bulk-failures',
  imports: [TranslatePipe],
  template: `
    <h2>{{ title() | translate: { count: failed().length } }}</h2>
    <ul>
      @for (outcome of failed(); track outcome) {
        <li>
          <strong>{{ outcome.name }}</strong>
          {{ outcome.error | translate }}
        </li>
      }
    </ul>
    <footer>
      <button type="button" class="button main" (click)="screen.close(true)">{{ 'ok' | translate }}</button>
    </footer>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      padding: 24px;
    }
    h2 {
      margin: 0;
      font-size: 17px;
      line-height: 24px;
    }
    ul {
      flex: 1;
      min-block-size: 0;
      margin: 12px 0 20px;
      padding: 0;
      overflow: auto;
      list-style: none;
    }
    li {
      padding-block: 8px;
      border-block-end: 1px solid var(--line);
      color: var(--ink-second);
    }
    strong {
      display: block;
      color: var(--ink);
      font-weight: 550;
    }
    footer {
      text-align: end;
    }
  `,
})
export class BulkFailuresComponent {
  /**
   * A translation key. Its text can use `count`, which is 3 when `failed` has three entries.
   */
  readonly title = input.required<string>();
  /**
   * `error` is a translation key, while `name` is shown as it is. Rows are tracked by object, so
   * two records with equal names and reasons still get a row each.
   */
  readonly failed = input.required<readonly { name: string; error: string }[]>();
  protected readonly screen = inject(Screen);
}
