/*
 * Turns `progress` into one whole number from 0 to 100 and uses it for the width, the text and
 * `aria-valuenow`, so the three can't disagree.
 */
import { Component, computed, input } from '@angular/core';

/** A progress bar, in percent. */
@Component({
  selector: 'load-bar',
  template: `<div class="bar" [style.inline-size.%]="shown()">{{ shown() }}%</div>`,
  styles: `
    :host {
      display: block;
      overflow: hidden;
      border-radius: 10px;
      background: var(--chip);
    }
    .bar {
      min-inline-size: fit-content;
      padding: 0 8px;
      border-radius: inherit;
      background: var(--brand);
      color: var(--on-brand);
      font-size: 12px;
      font-variant-numeric: tabular-nums;
      line-height: 20px;
      text-align: end;
      transition: inline-size 200ms;
    }
  `,
  host: { role: 'progressbar', 'aria-valuemin': '0', 'aria-valuemax': '100', '[attr.aria-valuenow]': 'shown()' },
})
export class LoadBarComponent {
  readonly progress = input(0);

  /**
   * NaN would pass through `max` and `min`, so `|| 0` catches it first. 120 gives 100, and 66.7
   * gives 67.
   */
  protected readonly shown = computed(() => Math.round(Math.min(100, Math.max(0, this.progress() || 0))));
}
