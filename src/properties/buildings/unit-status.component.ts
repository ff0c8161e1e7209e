/*
 * Turns a state into a colour and a translated word, both taken from the sales mirror's helpers.
 * The colour is handed to the styles as `--status`, which fills the label, or only a small dot
 * with the class `plain`.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { twoDigits } from '#core/dates/typed-time';
import { STATUS_COLORS, statusWord, type UnitState } from './sales-mirror';

/** A unit's state in its colour, optionally with the number of units in it. */
@Component({
  selector: 'unit-status',
  imports: [TranslatePipe],
  template: `
    @if (count(); as count) {
      <b>{{ twoDigits(count) }}</b>
    }
    {{ word() | translate }}
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: 5px;
      padding: 2px 10px;
      border-radius: 14px;
      background: var(--status);
      /* White on dark colors, black on the others. */
      color: oklch(from var(--status) clamp(0, (0.55 - l) * 1000, 1) 0 0);
      font-size: 13px;
      font-variant-numeric: tabular-nums;
      line-height: 20px;
      white-space: nowrap;
    }
    :host(.plain) {
      padding: 0;
      background: none;
      color: inherit;
    }
    :host(.plain)::before {
      content: '';
      inline-size: 9px;
      block-size: 9px;
      border-radius: 50%;
      background: var(--status);
    }
    b {
      font-weight: 650;
    }
  `,
  host: { '[style.--status]': 'color()' },
})
export class UnitStatusComponent {
  readonly status = input.required<UnitState>();
  /**
   * Without a count the word is singular and no number appears. A count of 0 hides the number,
   * too, but makes the word plural.
   */
  readonly count = input<number>();

  protected readonly twoDigits = twoDigits;
  protected readonly color = computed(() => STATUS_COLORS[this.status()]);
  /**
   * One pending unit gives the key "property_is_pending", two give "pendings".
   */
  protected readonly word = computed(() => statusWord(this.status(), this.count()));
}
