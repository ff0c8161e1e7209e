import { Component, input } from '@angular/core';

/** One line of an item's form or details: an icon or a picture marked `start`, what it says, and buttons marked `end`. */
@Component({
  selector: 'icon-row',
  template: `
    <span class="start">
      @if (icon()) {
        <i class="icon" aria-hidden="true">{{ icon() }}</i>
      }
      <ng-content select="[start]" />
    </span>
    <div class="says"><ng-content /></div>
    <ng-content select="[end]" />
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      align-items: center;
      gap: 4px;
      min-block-size: calc(var(--button) + 4px);
      padding-block: 2px;
      --size: 28px;
    }
    .start {
      display: grid;
      place-items: center;
      flex: none;
      min-inline-size: 28px;
      margin-inline-end: 8px;
      color: var(--ink-quiet);
    }
    .says {
      flex: 1;
      min-inline-size: 0;
      overflow-wrap: anywhere;
    }
    .says ::ng-deep > small {
      display: block;
      color: var(--ink-second);
      font-size: 0.86em;
    }
    .says ::ng-deep > .text-link {
      position: static;
      text-align: start;
    }
    /* The whole line takes the tap, except for its other buttons. */
    .says ::ng-deep > .text-link::after {
      content: '';
      position: absolute;
      inset: 0;
    }
    :host ::ng-deep > [end] {
      position: relative;
    }
  `,
})
export class IconRowComponent {
  readonly icon = input('');
}
