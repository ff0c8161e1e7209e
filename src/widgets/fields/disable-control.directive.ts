import { booleanAttribute, Directive, input } from '@angular/core';

/** `[disableControl]="true"` disables a field or native control, whatever its form says. */
@Directive({ selector: '[disableControl]', host: { '[attr.disabled]': 'disableControl() ? "" : null' } })
export class DisableControlDirective {
  readonly disableControl = input.required({ transform: booleanAttribute });
}
