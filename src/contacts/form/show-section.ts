import { afterRenderEffect, ElementRef, inject } from '@angular/core';

/** Scrolls to a section of the form once it is rendered. Callers use it if they need just that section filled. */
export function showSection(section: () => string): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let shown = false;
  const look = (): void => {
    const found = section() && !shown && host.querySelector<HTMLElement>(`#${CSS.escape(section())}`);
    if (!found) return;
    shown = true;
    // Wait until the dialog has focused its first field.
    setTimeout(() => {
      found.scrollIntoView({ block: 'start' });
      [...found.querySelectorAll('input')].find((input) => !input.value)?.focus({ preventScroll: true });
    });
  };
  afterRenderEffect(look);
}
