/*
 * Edits four percentages, an upper and a lower one for sales and for leasing, and shows what they
 * mean for an example price. Typed values go into the shared range unchanged and are limited only
 * when a field loses the focus. The examples are computed from limited values all the time, so
 * they already show the result that leaving the field will give.
 */
import { formatCurrency } from '@angular/common';
import { Component, computed, inject, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { percentOf } from '#core/money/money';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { RadarRange } from '../pipelines/pipeline';
import { limitedPercentage } from './stage-rules';

/**
 * The max and min entries are keys of RadarRange, through which the template reads and writes the
 * range. The template lists max first and relies on that for the label 'above'.
 */
const KINDS = [
  { heading: 'sale', text: 'sale_value_description', example: 500_000, max: 'sale_max', min: 'sale_min' },
  { heading: 'leasing', text: 'rent_value_description', example: 2000, max: 'rent_max', min: 'rent_min' },
] as const;

/** The allowed difference between a deal's value and a property's price, with examples. */
@Component({
  selector: 'pipeline-group-radar-range',
  imports: [FormSectionComponent, InputFieldComponent, TranslatePipe],
  template: `
    <form-section heading="pipeline_group_radar_behavior">
      @for (kind of kinds(); track kind.heading) {
        <div role="group" [attr.aria-label]="kind.heading | translate">
          <h3>{{ kind.heading | translate }}</h3>
          @for (end of [kind.max, kind.min]; track end) {
            <input-field
              mask="percentage"
              [label]="($first ? 'pipeline_radar_above' : 'pipeline_radar_below') | translate"
              [value]="range()[end]"
              (valueChange)="set(end, $event)"
              (blur)="valueLimitePercentage(end, $event)"
            />
          }
          <p>
            {{ kind.text | translate: { value: written(kind.example) } }}
            <b>{{ written(kind.upper) }}</b> {{ 'and' | translate }} <b>{{ written(kind.lower) }}</b>
          </p>
        </div>
      }
    </form-section>
  `,
  styles: `
    div {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: 6px 8px;
    }
    h3,
    p {
      grid-column: 1 / -1;
      margin: 0;
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
  `,
})
export class PipelineGroupRadarRangeComponent {
  readonly range = model.required<RadarRange>();
  readonly #locale = inject(TextsService).locale;

  /**
   * With 10 for both ends, the sale example of 500,000 gives 550,000 and 450,000. An empty field
   * counts as 1 percent, so its upper example is 505,000.
   */
  protected readonly kinds = computed(() =>
    KINDS.map((kind) => ({
      ...kind,
      upper: percentOf(kind.example, 100 + limitedPercentage(this.range()[kind.max])),
      lower: percentOf(kind.example, 100 - limitedPercentage(this.range()[kind.min])),
    })),
  );

  /** The examples are in reais in all agencies. */
  protected written(amount: number): string {
    // The locale only decides how the amount is written, such as its separators. Symbol and
    // currency stay the same in every language.
    return formatCurrency(amount, this.#locale(), 'R$', 'BRL');
  }

  /**
   * Keeps the value as typed, because limiting it at each key would change the number under the
   * user's hands.
   */
  protected set(end: keyof RadarRange, typed: FieldValue): void {
    this.range.update((range) => ({ ...range, [end]: typed }));
  }

  /**
   * Leaving the field with 45 stores 30, and leaving it empty stores 1.
   */
  protected valueLimitePercentage(end: keyof RadarRange, typed: FieldValue): void {
    this.set(end, limitedPercentage(typed));
  }
}
