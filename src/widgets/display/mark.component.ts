import { Component } from '@angular/core';

/** A label beside a row's name, such as "inactive". The class "waiting" highlights it. */
@Component({
  selector: 'entry-mark',
  template: '<ng-content />',
  styles: `
    :host {
      flex: none;
      padding: 1px 8px;
      border-radius: 10px;
      color: var(--ink-second);
      background: var(--chip);
      font-weight: 500;
      font-size: 12px;
      line-height: 18px;
    }
    :host(.waiting) {
      color: var(--waiting);
      background: var(--waiting-ground);
    }
  `,
})
export class MarkComponent {}
