/*
 * Shows the text of one field of a unit on a button, with a dash for an empty text and an arrow
 * that is hidden while the button is disabled. It only displays: the text comes from UnitChoices,
 * which an ancestor such as PropertyUnitiesComponent must provide, and opening a picker is left to
 * the user of the button.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { BuildingUnit } from '../../property-answers';
import { UnitChoices } from './unit-choices.service';
import type { UnitField } from './unit-edits';

/** A cell of the units table whose value is chosen from options or edited in a modal. */
@Component({
  selector: 'button[unitChoice]',
  template: `<ng-content /><span>{{ text() || '–' }}</span
    ><i class="icon" aria-hidden="true">arrow_drop_down</i>`,
  styles: `
    :host {
      position: relative;
      display: flex;
      flex: 1;
      align-items: center;
      min-inline-size: 0;
      block-size: calc(var(--button) - 4px);
      margin-inline: -7px;
      padding-inline-start: 7px;
      border-radius: 4px;
      text-align: start;
      outline-offset: -1px;
    }
    :host(:enabled) {
      background: var(--field);
    }
    :host(:disabled) .icon {
      display: none;
    }
    span {
      flex: 1;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .icon {
      color: var(--ink-quiet);
    }
  `,
  host: { type: 'button' },
})
export class UnitChoiceComponent {
  readonly unit = input.required<BuildingUnit>();
  readonly field = input.required<UnitField>();

  readonly #choices = inject(UnitChoices);
  /**
   * Follows both inputs, so an edit that replaces the unit object renews the text.
   */
  protected readonly text = computed(() => this.#choices.textOf(this.unit(), this.field()));
}
