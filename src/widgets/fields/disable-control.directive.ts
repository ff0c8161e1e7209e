import { booleanAttribute, Directive, input } from '@angular/core';

/** `[disableControl]="true"` on a field: it is disabled, whatever its form says. Native controls obey it too. */
@Directive({ selector: '[disableControl]', host: { '[attr.disabled]': 'disableControl() ? "" : null' } })
export class DisableControlDirective {
  readonly disableControl = input.required({ transform: booleanAttribute });
}
