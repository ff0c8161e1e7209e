import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';

export interface PriceLine {
  /** A translation key. */
  name: string;
  amount: number;
  /** How many the amount is for. */
  count?: number;
  /** The key of the words that stand in the place of an amount of 0. */
  free?: string;
  /** A style class of the amount. */
  style?: string;
}

/** What something will cost; the last line is the sum. */
@Component({
  selector: 'price-list',
  imports: [TranslatePipe, ValueFormatPipe],
  template: `
    <dl>
      @for (line of lines(); track line.name) {
        @let free = !line.amount && line.free;
        <div>
          <dt>{{ line.name | translate }}{{ line.count ? ' (' + line.count + ')' : '' }}</dt>
          <dd [class]="line.style" [class.free]="free">
            {{ free ? (free | translate) : (line.amount | valueFormat: 'currency') }}
          </dd>
        </div>
      }
    </dl>
  `,
  styles: `
    :host {
      display: block;
    }
    dl,
    dd {
      margin: 0;
      font-variant-numeric: tabular-nums;
    }
    div {
      display: flex;
      justify-content: space-between;
      gap: 16px;
      padding-block: 6px;
    }
    div:last-child {
      border-block-start: 1px solid var(--line);
      font-weight: 650;
    }
    .free {
      color: var(--good);
      font-weight: 550;
    }
  `,
})
export class PriceListComponent {
  readonly lines = input.required<readonly PriceLine[]>();
}
