import { Component, input } from '@angular/core';

/**
 * The bar of a `details-frame`. It begins with its content, the way out and perhaps a heading, and ends with
 * what is marked `end` and with `record-buttons`.
 */
@Component({
  selector: 'details-bar',
  template: `
    <ng-content />
    <span class="title" [class.shown]="nameShown()" aria-hidden="true">{{ name() }}</span>
    <ng-content select="[end], record-buttons" />
  `,
  styles: `
    :host {
      --star: #ffd479;
      display: flex;
      flex: none;
      align-items: center;
      gap: 4px;
      min-block-size: calc(56px + env(safe-area-inset-top));
      padding: env(safe-area-inset-top) 12px 0;
      background: var(--bar, var(--brand));
      color: var(--on-brand);
      transition: background-color 120ms;
    }
    :host ::ng-deep .icon-button {
      outline-color: currentColor;
      color: inherit;
    }
    .title:not(:empty),
    :host ::ng-deep > :is(h1, h2) {
      margin: 0 8px;
      overflow: hidden;
      font-size: 16px;
      font-weight: 600;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .title {
      flex: 1;
      transition: opacity 120ms;
    }
    .title:not(.shown) {
      opacity: 0;
    }
  `,
})
export class DetailsBarComponent {
  /** What the head says, for the time when that has scrolled away. */
  readonly name = input('');
  readonly nameShown = input(false);
}
