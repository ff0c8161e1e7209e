import { Directive, input, linkedSignal } from '@angular/core';

/** The line below a field. It grows while the field has the focus, and then fades. */
@Directive({
  selector: 'mdc-line-ripple',
  host: {
    class: 'mdc-line-ripple',
    '[class.mdc-line-ripple--active]': 'active()',
    '[class.mdc-line-ripple--deactivating]': 'fades()',
    '(transitionend)': 'fades.set(false)',
  },
})
export class LineRippleDirective {
  readonly active = input.required<boolean>();
  protected readonly fades = linkedSignal<boolean, boolean>({
    source: this.active,
    computation: (active, before) => !active && !!before?.source,
  });
}
