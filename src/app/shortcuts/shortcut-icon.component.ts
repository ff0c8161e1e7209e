/*
 * Draws a shortcut's icon, as an image if its name ends in ".svg" and as icon text otherwise, with
 * an optional plus in the corner. The host is hidden from screen readers, so the surrounding
 * button must supply the text.
 */
import { Component, input } from '@angular/core';
import type { ShortcutItem } from './shortcut-catalog';

@Component({
  selector: 'shortcut-icon',
  template: `
    @if (item().icon.endsWith('.svg')) {
      <img [src]="item().icon" alt="" width="24" height="24" />
    } @else {
      <i class="icon">{{ item().icon }}</i>
    }
    @if (item().icon_add) {
      <i class="icon add">add</i>
    }
  `,
  styles: `
    :host {
      position: relative;
      flex: none;
      color: var(--brand-second);
    }
    .icon,
    img {
      display: block;
      font-size: 24px;
    }
    .add {
      position: absolute;
      inset: -4px -7px auto auto;
      inline-size: 14px;
      border-radius: 50%;
      background: var(--brand);
      color: var(--on-brand);
      font-size: 14px;
    }
  `,
  host: { 'aria-hidden': 'true' },
})
export class ShortcutIconComponent {
  readonly item = input.required<ShortcutItem>();
}
