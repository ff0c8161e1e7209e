import { LowerCasePipe } from '@angular/common';
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';

export interface ListTotal {
  /** A translation key. */
  name: string;
  value: number;
  /** The value is a number of records, not an amount. */
  count?: boolean;
}

/** Totals over all rows of a list, including rows that haven't loaded yet. */
@Component({
  selector: 'list-totals',
  imports: [LowerCasePipe, TranslatePipe, ValueFormatPipe],
  template: `
    @for (total of totals(); track total.name) {
      @if (total.count) {
        <p class="count">
          <b>{{ total.value }}</b> {{ total.name | translate | lowercase }}
        </p>
      } @else {
        <p>
          <span>{{ total.name | translate }}</span>
          <b>{{ total.value | valueFormat: 'currency' }}</b>
        </p>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
      gap: 24px;
      padding: 8px 16px max(8px, env(safe-area-inset-bottom));
      border-block-start: 1px solid var(--line);
      background: var(--ground);
    }
    p {
      display: grid;
      margin: 0;
      white-space: nowrap;
    }
    .count {
      display: block;
      align-self: center;
    }
    span {
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
    b {
      font-weight: 650;
      font-variant-numeric: tabular-nums;
    }
    @media (min-width: 1024px) {
      :host {
        justify-content: space-between;
      }
      p + p {
        text-align: end;
      }
    }
  `,
})
export class ListTotalsComponent {
  readonly totals = input.required<readonly ListTotal[]>();
}
