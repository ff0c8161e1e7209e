import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MoneyAmountComponent } from './money-amount.component';

export interface SumCard {
  /** Translation keys of the sum and of the second amount below it. */
  name: string;
  expected?: string;
  value: number | undefined;
  expectedValue?: number;
  /** Don't color positive values green. */
  plain?: boolean;
  /** Color any value except 0 red. */
  alarming?: boolean;
  /** Hidden on phones. */
  minor?: boolean;
}

/** The sums above a table of money. */
@Component({
  selector: 'sum-cards',
  imports: [MoneyAmountComponent, TranslatePipe],
  template: `
    @for (part of parts(); track part.name) {
      <dl
        class="card"
        [class]="part.name"
        [class.plain]="part.plain"
        [class.minor]="part.minor"
        [class.waiting]="waiting()"
      >
        <dt>{{ part.name | translate }}</dt>
        <dd class="sum" [class.alarming]="part.alarming && part.value">
          <money-amount [value]="part.value" [plain]="part.plain" />
        </dd>
        @if (part.expected) {
          <dd class="expected">{{ part.expected | translate }} <money-amount plain [value]="part.expectedValue" /></dd>
        }
      </dl>
    }
  `,
  styleUrl: './sum-cards.component.css',
})
export class SumCardsComponent {
  readonly parts = input.required<readonly SumCard[]>();
  /** True while loading. */
  readonly waiting = input(false);
}
