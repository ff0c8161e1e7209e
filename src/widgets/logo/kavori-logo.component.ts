/*
 * Draws a fixed mark with the name beside it. The view box equals the drawn size, so path units
 * are pixels. Screen readers skip the mark because the text already gives the name.
 */
import { Component } from '@angular/core';

@Component({
  selector: 'kavori-logo',
  template: `
    <svg viewBox="0 0 32 32" width="32" height="32" aria-hidden="true">
      <rect width="32" height="32" rx="8" fill="#23425a" />
      <path
        d="M10 8v16M22 9l-9 7.5 9 7.5"
        fill="none"
        stroke="#fff"
        stroke-width="3.4"
        stroke-linecap="round"
        stroke-linejoin="round"
      />
    </svg>
    <b>Kavori</b>
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: 10px;
    }
    b {
      color: var(--brand);
      font-size: 24px;
      font-weight: 700;
      letter-spacing: -0.03em;
    }
  `,
})
export class KavoriLogoComponent {}
