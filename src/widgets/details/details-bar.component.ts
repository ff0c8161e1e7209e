import { Component, input } from '@angular/core';

/**
 * The top bar of a `details-frame`. Its content comes first, such as the back button and a heading; then what is marked
 * `end`, and `record-buttons`.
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
    /* A long name or an address may need two lines on phones. */
    .title:not(:empty),
    :host ::ng-deep > :is(h1, h2) {
      display: -webkit-box;
      margin: 0 8px;
      overflow: hidden;
      font-size: 16px;
      font-weight: 600;
      line-height: 20px;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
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
  /** The record's name, which the bar shows once the head has scrolled out of view. */
  readonly name = input('');
  readonly nameShown = input(false);
}
