import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import type { FieldMask } from './field-masks';

/** Guides the typing in a native input. The guide loads only where a field has a mask. */
@Directive({ selector: 'input[appMask]' })
export class MaskDirective {
  readonly appMask = input.required<FieldMask | undefined>();
  readonly #element = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  constructor() {
    effect((onCleanup) => {
      const mask = this.appMask();
      if (!mask) return;
      let guide: { destroy(): void } | undefined;
      let gone = false;
      void Promise.all([import('@maskito/core'), mask.options()]).then(([{ Maskito }, options]) => {
        if (!gone) guide = new Maskito(this.#element, options);
      });
      onCleanup(() => {
        gone = true;
        guide?.destroy();
      });
    });
  }
}
