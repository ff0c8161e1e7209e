import { Component, computed, input, TemplateRef, viewChild } from '@angular/core';
import type { ReadonlyFieldTree } from '@angular/forms/signals';

/** One step of a `<wizard-frame>`. It lives as long as the wizard does, also while another step is shown. */
@Component({
  selector: 'wizard-step',
  template: '<ng-template><ng-content /></ng-template>',
})
export class WizardStepComponent {
  /** A translation key. */
  readonly name = input.required<string>();
  /** The parts of the form that stand on this step; their rules are its check. */
  readonly fields = input<readonly ReadonlyFieldTree<unknown>[]>([]);
  /** What else is wrong with the step now, as a translation key: "add at least one item". */
  readonly problem = input<string | null | undefined>();

  readonly content = viewChild.required(TemplateRef);
  readonly errors = computed(() => this.fields().flatMap((field) => field().errorSummary()));
}
