import { afterNextRender, DestroyRef, Directive, ElementRef, inject } from '@angular/core';

/** For an overlay inside a page: takes the focus when it appears and returns it when it disappears. */
@Directive({ selector: '[takesFocus]', host: { tabindex: '-1', '[style.outline]': '"none"' } })
export class TakesFocusDirective {
  constructor() {
    const before = document.activeElement;
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => host.contains(document.activeElement) || host.focus({ preventScroll: true }));
    inject(DestroyRef).onDestroy(() =>
      setTimeout(() => {
        if (document.activeElement === document.body && before instanceof HTMLElement)
          before.focus({ preventScroll: true });
      }),
    );
  }
}
