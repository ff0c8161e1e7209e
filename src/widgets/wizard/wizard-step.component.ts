import { Component, computed, input, TemplateRef, viewChild } from '@angular/core';
import type { ReadonlyFieldTree } from '@angular/forms/signals';

/** A step of a `<wizard-frame>`. It exists as long as the wizard, even while another step is shown. */
@Component({
  selector: 'wizard-step',
  template: '<ng-template><ng-content /></ng-template>',
})
export class WizardStepComponent {
  /** A translation key. */
  readonly name = input.required<string>();
  /** The form fields of this step, which must be valid to go on. */
  readonly fields = input<readonly ReadonlyFieldTree<unknown>[]>([]);
  /** The translation key of another problem with the step, such as "add at least one item". */
  readonly problem = input<string | null | undefined>();
  /** How long the notice of the problem shows, in milliseconds. */
  readonly noticeDuration = input(3000);

  readonly content = viewChild.required(TemplateRef);
  readonly errors = computed(() => this.fields().flatMap((field) => field().errorSummary()));
}
