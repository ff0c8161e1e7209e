import { afterNextRender, type Injector } from '@angular/core';

/** Call it before adding an entry: puts the focus into its first field. */
export function focusNewField(host: HTMLElement, injector: Injector): void {
  const before = new Set(host.querySelectorAll('input'));
  const focus = (): void => [...host.querySelectorAll('input')].find((input) => !before.has(input))?.focus();
  afterNextRender(focus, { injector });
}
