/*
 * A labelled switch that asks for a change but doesn't store it. The host binding removes the
 * title attribute, which would otherwise show the untranslated key as a tooltip.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Switches a card between the user's own records and those of all users. */
@Component({
  selector: 'show-all',
  imports: [TranslatePipe],
  template: `
    <label>
      {{ title() | translate }}
      <input type="checkbox" role="switch" [checked]="showAll()" [disabled]="disabled()" (change)="setToggle.emit()" />
    </label>
  `,
  styles: `
    label {
      display: flex;
      align-items: center;
      justify-content: space-between;
      block-size: 44px;
      padding-inline: 16px;
      border-block-start: 1px solid var(--line);
      color: var(--ink-second);
      font-size: 13px;
      cursor: pointer;
    }
  `,
  host: { '[attr.title]': 'null' },
})
export class ShowAllToggleComponent {
  /** A translation key. */
  readonly title = input.required<string>();
  /**
   * Owned by the parent, which has to flip it after setToggle.
   */
  readonly showAll = input(false);
  readonly disabled = input(false);
  /**
   * Carries no value: it means "the other state", not a particular one.
   */
  readonly setToggle = output();
}
