/*
 * Lays out a row in three places: a fixed start column, the text, and whatever is marked `end`.
 * Content is projected from the parent, so its styles need `::ng-deep` to reach it. The marks work
 * only on direct children of the row, since projection doesn't look deeper.
 */
import { Component, input } from '@angular/core';

/** A row of an item's form or details: an icon, picture or button marked `start`, its text, and buttons marked `end`. */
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
    .start ::ng-deep .icon-button {
      margin-inline: calc((28px - var(--button)) / 2);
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
    /* The link covers the whole row, except for the other buttons. */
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
  /**
   * When empty, no icon is drawn, but the start column keeps its 28 pixels, so the texts of
   * neighboring rows stay aligned.
   */
  readonly icon = input('');
}
