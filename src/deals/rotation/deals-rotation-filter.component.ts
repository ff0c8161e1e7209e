/*
 * Lets the user narrow the rule list by type and status. The choices are kept in local signals
 * that start from the filter passed in, so nothing outside changes until the user applies them.
 * Applying closes the screen with a complete filter, while cancelling closes it without a result.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { FilterChoiceComponent } from '#widgets/list-pane/filter-choice.component';
import type { DealRotationFilter } from '../deal-rotation';
import { ALL_ROTATIONS, dealRotationStatusList, dealRotationTypeList } from './rotation-rules';

/** The filter of the rule list. Closes with the new filter when the user applies it. */
@Component({
  selector: 'deals-rotation-filter',
  imports: [FilterChoiceComponent, TranslatePipe],
  template: `
    <h2>{{ 'filter' | translate }}</h2>
    <filter-choice [label]="'type' | translate" [options]="types" [value]="type()" (chosen)="type.set($event)" />
    <filter-choice
      [label]="'status' | translate"
      [options]="statuses"
      [value]="active()"
      (chosen)="active.set($event)"
    />
    <footer>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="filterDealRotations()">{{ 'apply' | translate }}</button>
    </footer>
  `,
  styleUrl: '../set-up/small-dialog.css',
  styles: `
    filter-choice {
      min-inline-size: 220px;
      border-block-end: 1px solid var(--line);
    }
  `,
})
export class DealsRotationFilterComponent {
  /**
   * The page passes its current filter under this very name when it opens the popover.
   */
  readonly dealRotationParams = input<DealRotationFilter>(ALL_ROTATIONS);
  readonly screen = inject<Screen<DealRotationFilter>>(Screen);

  /**
   * The lists call the filter's value a reference, while filter-choice expects it as value. An
   * empty value stands for "all".
   */
  protected readonly types = dealRotationTypeList.map(({ name, reference }) => ({ name, value: reference }));
  protected readonly statuses = dealRotationStatusList.map(({ name, reference }) => ({ name, value: reference }));
  /**
   * Writable, but tied to the input: a new filter from outside replaces what was chosen here.
   */
  protected readonly type = linkedSignal(() => this.dealRotationParams().type);
  protected readonly active = linkedSignal(() => this.dealRotationParams().active);

  protected filterDealRotations(): void {
    // Both keys are sent even if only one changed, because the page replaces its whole filter with
    // this object.
    this.screen.close({ type: this.type(), active: this.active() });
  }
}
