import { Component, input } from '@angular/core';

/** The two lines of a usual row: what it is called, and what else helps to tell it from others. */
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
    /* The end of a name often tells it apart from the next. */
    .main {
      display: -webkit-box;
      font-weight: var(--main-weight, 550);
      overflow-wrap: anywhere;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
    }
    .more {
      text-overflow: ellipsis;
      white-space: nowrap;
      color: var(--ink-second);
      font-size: 0.9em;
      line-height: 18px;
    }
  `,
})
export class ListTextComponent {
  readonly main = input.required<string>();
  readonly more = input<string | null>();
}
