/*
 * Draws a percentage as text over two SVG circles: a full one as the track and, above 0, an arc on
 * top. `value` is rounded to `written` for the text, then clamped to `percent` for the arc and
 * `aria-valuenow`. The radius also goes to the stylesheet as `--radius`, which sets the size of
 * the box and the font.
 */
import { Component, computed, input } from '@angular/core';

/** A percentage inside a ring that fills up, slowly with `grows`. `--ring` sets another color. */
@Component({
  selector: 'progress-ring',
  template: `
    <svg aria-hidden="true" [attr.stroke-width]="stroke()">
      <circle cx="50%" cy="50%" [attr.r]="middle()" />
      @if (percent()) {
        <circle
          class="done"
          cx="50%"
          cy="50%"
          pathLength="100"
          [attr.r]="middle()"
          [attr.stroke-linecap]="rounded() ? 'round' : 'butt'"
          [style.--left]="100 - percent()"
        />
      }
    </svg>
    {{ written() }}%
  `,
  styles: `
    :host {
      position: relative;
      display: inline-grid;
      flex: none;
      place-items: center;
      inline-size: calc(2 * var(--radius));
      block-size: calc(2 * var(--radius));
      font-size: max(10px, var(--radius) * 0.48);
      font-weight: 650;
      font-variant-numeric: tabular-nums;
      line-height: 1;
    }
    svg {
      position: absolute;
      inline-size: 100%;
      block-size: 100%;
      rotate: -90deg;
      fill: none;
      stroke: var(--chip);
    }
    .done {
      stroke: var(--ring, var(--brand-second));
      stroke-dasharray: 100;
      stroke-dashoffset: var(--left);
      transition: stroke-dashoffset 240ms ease-out;
    }
    :host([grows]) .done {
      transition: stroke-dashoffset 1200ms ease-out 300ms;
    }
    @starting-style {
      :host([grows]) .done {
        stroke-dashoffset: 100;
      }
    }
    :host([aria-valuenow='100']) .done {
      stroke: var(--ring, var(--good));
    }
  `,
  host: {
    role: 'progressbar',
    '[attr.aria-label]': 'label()',
    '[attr.aria-valuenow]': 'percent()',
    '[style.--radius.px]': 'radius()',
  },
})
export class ProgressRingComponent {
  /** The ring fills up from 0 to 100. Values beyond are written, too. */
  readonly value = input.required<number>();
  /** What it measures, for screen readers; already in the user's language. */
  readonly label = input.required<string>();
  /**
   * In pixels, half the width of the box: 24 gives a box of 48px and a font of 11.52px. The font
   * doesn't shrink below 10px.
   */
  readonly radius = input(24);
  readonly stroke = input(4);
  readonly rounded = input(true);

  /** 0 of 0 gives NaN, which counts as 0. */
  protected readonly written = computed(() => Math.round(this.value() || 0));
  /**
   * The arc's path counts as 100 long, so 30 percent gives a dash offset of 70. A value of 125 is
   * written as 125% but fills the ring just once.
   */
  protected readonly percent = computed(() => Math.min(100, Math.max(0, this.written())));
  /**
   * A stroke lies half on each side of its circle. Radius 24 and stroke 4 give 22, so the outer
   * edge ends at 24, within the box.
   */
  protected readonly middle = computed(() => this.radius() - this.stroke() / 2);
}
