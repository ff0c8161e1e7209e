/*
 * Puts the parent's projected content right behind the `main` text, in the same clamped block, and
 * an optional `more` line below. The host takes the free width of a flex row.
 */
import { Component, input } from '@angular/core';

/** The text of a row: the name, and a second line with details. */
@Component({
  selector: 'list-text',
  template: `
    <span class="main">{{ main() }}<ng-content /></span>
    @if (more()) {
      <span class="more">{{ more() }}</span>
    }
  `,
  styles: `
    :host {
      flex: 1;
      min-inline-size: 0;
    }
    span {
      display: block;
      overflow: hidden;
    }
    /* Names may take two lines, because their ends often differ. */
    .main {
      display: -webkit-box;
      font-weight: var(--main-weight, 550);
      overflow-wrap: anywhere;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
    }
    .more {
      text-overflow: ellipsis;
      white-space: var(--more-wrap, nowrap);
      color: var(--ink-second);
      font-size: 0.9em;
      line-height: 18px;
    }
  `,
})
export class ListTextComponent {
  readonly main = input.required<string>();
  /**
   * Undefined, null and an empty string are all falsy, so each leaves the second line out.
   */
  readonly more = input<string | null>();
}
