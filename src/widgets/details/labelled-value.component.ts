/*
 * Lays out a label, its value and optional buttons as a grid on any div with a label attribute.
 * Label and value share the first column, while content marked `end` is projected into a second
 * one that spans both rows and disappears when empty. Below 720 pixels the label column takes the
 * free width, and a line separates each entry from the next.
 */
import { Component, input } from '@angular/core';

/** A value below its label. Buttons marked `end` stand beside it. */
@Component({
  selector: 'div[label]',
  template: `
    <dt>
      @if (icon()) {
        <i class="icon" aria-hidden="true">{{ icon() }}</i>
      }
      {{ label() }}
    </dt>
    <dd><ng-content /></dd>
    <dd class="end"><ng-content select="[end]" /></dd>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, auto) 1fr;
      align-content: start;
      min-inline-size: 0;
    }
    dt {
      grid-column: 1;
      overflow-wrap: anywhere;
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 18px;
    }
    dt .icon {
      font-size: 16px;
      vertical-align: top;
    }
    dd {
      grid-column: 1;
      margin: 0;
      overflow-wrap: anywhere;
      font-weight: 450;
      font-variant-numeric: tabular-nums;
    }
    .end {
      display: flex;
      grid-area: 1 / 2 / span 2;
      align-self: center;
      margin-block: -4px;
    }
    .end:empty {
      display: none;
    }
    @media (max-width: 719px) {
      :host {
        grid-template-columns: minmax(0, 1fr) auto;
        align-content: center;
        min-block-size: var(--row);
        padding-block: 10px;
        padding-inline-end: 8px;
      }
      :host:not(:last-child) {
        border-block-end: 1px solid var(--line);
      }
      dt {
        font-size: 13px;
      }
    }
  `,
})
export class LabelledValueComponent {
  /** Already in the user's language. */
  readonly label = input.required<string>();
  /**
   * The empty default is falsy, so no icon element is rendered and the label starts at the edge.
   */
  readonly icon = input('');
}
