import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import type { FieldMask } from './field-masks';

/** Guides the typing in a native input while a person is in it. The guide loads with the first field that has a mask. */
@Directive({ selector: 'input[appMask]' })
export class MaskDirective {
  readonly appMask = input.required<FieldMask | undefined>();
  readonly #element = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  constructor() {
    effect((onCleanup) => {
      const mask = this.appMask();
      if (!mask) return;
      // Without it the field still reads what is typed, and puts it in order when it is left.
      const ready = import('./mask-guide').catch(() => undefined);
      const over = new AbortController();
      let guide: { destroy(): void } | undefined;
      const start = async (): Promise<void> => {
        const loaded = await ready;
        if (!over.signal.aborted && !guide && document.activeElement === this.#element)
          guide = loaded?.guide(this.#element, mask);
      };
      const end = (): void => {
        guide?.destroy();
        guide = undefined;
      };
      this.#element.addEventListener('focus', () => void start(), { signal: over.signal });
      this.#element.addEventListener('blur', end, { signal: over.signal });
      void start();
      onCleanup(() => {
        over.abort();
        end();
      });
    });
  }
}
