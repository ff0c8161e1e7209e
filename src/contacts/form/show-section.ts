import { afterRenderEffect, ElementRef, inject } from '@angular/core';

/** Brings a part of the form into view as soon as it stands there, for openers who need just that part filled. */
export function showSection(section: () => string): void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  let shown = false;
  const look = (): void => {
    const found = section() && !shown && host.querySelector<HTMLElement>(`#${CSS.escape(section())}`);
    if (!found) return;
    shown = true;
    // The dialog first puts the focus into its first field.
    setTimeout(() => {
      found.scrollIntoView({ block: 'start' });
      [...found.querySelectorAll('input')].find((input) => !input.value)?.focus({ preventScroll: true });
    });
  };
  afterRenderEffect(look);
}
