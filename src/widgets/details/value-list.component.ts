import { Component } from '@angular/core';

/** Labelled values, side by side where they fit: `<dl valueList><div label="…">…</div></dl>`. */
@Component({
  selector: 'dl[valueList]',
  template: `<ng-content />`,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(250px, 100%), 1fr));
      gap: 16px;
      margin: 0;
      padding: 12px 18px 18px;
    }
    @media (max-width: 719px) {
      :host {
        grid-template-columns: minmax(0, 1fr);
        gap: 0;
        padding: 0 0 0 16px;
      }
    }
  `,
})
export class ValueListComponent {}
