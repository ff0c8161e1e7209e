import { Component } from '@angular/core';

/** A line between groups of fields or between parts of a list. */
@Component({
  selector: 'separate-line',
  template: `<div class="separate-line"></div>`,
  styles: `
    :host {
      display: block;
    }
    .separate-line {
      border-block-start: 1px solid var(--line);
    }
  `,
})
export class SeparateLineComponent {}
