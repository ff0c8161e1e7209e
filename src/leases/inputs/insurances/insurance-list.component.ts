/*
 * Frames the projected insurances and asks the parent to add one. While the list is empty, a large
 * button replaces the action in the heading; it starts that section's action, so `added` is
 * emitted from one place, `act`.
 */
import { booleanAttribute, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FormSectionComponent } from '#widgets/forms/form-section.component';

/** The insurances of a lease or contract: one `insurance-entry` each, and a button to add one. */
@Component({
  selector: 'insurance-list',
  imports: [FormSectionComponent, TranslatePipe],
  template: `
    <form-section #section heading="insurance_and_additional" [action]="empty() ? '' : 'add'" (act)="added.emit()">
      <p class="note">{{ description() | translate }}</p>
      <ng-content />
      @if (empty()) {
        <button type="button" class="add-block" (click)="section.start($event)">
          <i class="icon" aria-hidden="true">add_circle_outline</i>{{ 'add_insurance_and_additional' | translate }}
        </button>
      }
    </form-section>
  `,
  styleUrl: '../blocks.css',
})
export class InsuranceListComponent {
  /** A translation key. */
  readonly description = input.required<string>();
  /**
   * Set by the parent, since projected entries aren't counted here. The bare attribute `empty`
   * counts as true.
   */
  readonly empty = input(false, { transform: booleanAttribute });
  readonly added = output();
}
