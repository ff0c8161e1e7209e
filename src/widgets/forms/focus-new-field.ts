import { afterNextRender, type Injector } from '@angular/core';

/** To be called before an entry is added: whoever asks for a field wants to type in it. */
export function focusNewField(host: HTMLElement, injector: Injector): void {
  const before = new Set(host.querySelectorAll('input'));
  const focus = (): void => [...host.querySelectorAll('input')].find((input) => !before.has(input))?.focus();
  afterNextRender(focus, { injector });
}
