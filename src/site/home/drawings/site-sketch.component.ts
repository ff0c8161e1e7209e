/*
 * Turns a value into a small SVG. The value is looked up with sketchOf, and each shape becomes a
 * rectangle in the order of the list, so later shapes cover earlier ones. A value without a sketch
 * leaves the element empty, and its frame is dropped too.
 */
import { Component, computed, input } from '@angular/core';
import { type SketchShape, SKETCH_WIDTH, sketchOf } from './sketches';

/** Shows a sketch of a style, a layout or a kind of section. */
@Component({
  selector: 'site-sketch',
  template: `
    @if (sketch(); as sketch) {
      <svg [attr.viewBox]="'0 0 ' + width + ' ' + sketch.height">
        @for (shape of sketch.shapes; track $index) {
          <rect
            [class]="shape[4]"
            [attr.x]="shape[0]"
            [attr.y]="shape[1]"
            [attr.width]="shape[2]"
            [attr.height]="shape[3]"
            [attr.rx]="shape[0] ? 1.5 : 0"
          />
          @if (shape[4] === 'photo') {
            <path d="M0-5 6 0H4v5H1V1h-2v4h-3V0h-2z" [attr.transform]="middleOf(shape)" />
          }
        }
      </svg>
    }
  `,
  styles: `
    :host,
    svg {
      display: block;
    }
    :host(.framed:not(:empty)) {
      overflow: hidden;
      border: 1px solid var(--line);
      border-radius: 6px;
      background: var(--card);
    }
    .photo {
      fill: color-mix(in srgb, var(--brand-second) 55%, var(--card));
    }
    .tint {
      fill: var(--chip);
    }
    .paper {
      fill: var(--card);
    }
    .text,
    path {
      fill: var(--brand-third);
    }
    .brand {
      fill: var(--brand);
    }
  `,
  host: { 'aria-hidden': 'true' },
})
export class SiteSketchComponent {
  readonly of = input.required<string | null | undefined>();
  protected readonly sketch = computed(() => sketchOf(this.of()));
  protected readonly width = SKETCH_WIDTH;

  /** Draws a house in the middle, to mark the shape as a photo. */
  protected middleOf([x, y, width, height]: SketchShape): string {
    // The house path is 12 wide and 10 high around the origin, so moving the origin places its
    // middle. A photo of 46 by 40 at 8, 4 gives the point 31, 22 and the scale 40 / 30, which
    // makes the house 16 wide. The smaller side sets the scale.
    return `translate(${x + width / 2} ${y + height * 0.45}) scale(${Math.min(width, height) / 30})`;
  }
}
