/*
 * Shows a count with its name on one side and a list of named sums of money on the other. It adds
 * nothing up: all figures arrive finished in `totals`.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';

/** Names are translation keys. */
export interface ListTotals {
  count: number;
  /**
   * Put in lower case after translation, since it follows the count within a line.
   */
  name: string;
  /**
   * Names must be unique, because the template tracks the amounts by them. A single amount gives
   * their container a class of its own.
   */
  amounts: readonly { name: string; value: number }[];
}

/** Totals over all rows of a list, including rows that haven't loaded yet. */
@Component({
  selector: 'list-totals',
  imports: [LowerCasePipe, TranslatePipe, ValueFormatPipe],
  template: `
    @let shown = totals();
    <p>
      <b>{{ shown.count }}</b> {{ shown.name | translate | lowercase }}
    </p>
    <div [class.without-management-fee]="shown.amounts.length === 1">
      @for (amount of shown.amounts; track amount.name) {
        <p>
          {{ amount.name | translate }}: <b>{{ amount.value | valueFormat: 'currency' }}</b>
        </p>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
      align-items: center;
      justify-content: space-between;
      gap: 16px;
      padding: 8px 16px max(8px, env(safe-area-inset-bottom));
      border-block-start: 1px solid var(--line);
      background: var(--ground);
      font-size: 13px;
      line-height: 18px;
    }
    p {
      margin: 0;
    }
    :host > p {
      white-space: nowrap;
    }
    div {
      text-align: end;
    }
    b {
      font-weight: 650;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class ListTotalsComponent {
  /**
   * Can't be undefined, unlike the totals of `AgreementRows`, so the host must leave this
   * component out until there are totals.
   */
  readonly totals = input.required<ListTotals>();
}
