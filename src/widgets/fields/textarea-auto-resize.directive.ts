import { afterNextRender, Directive, ElementRef, inject, input } from '@angular/core';
import { growToText } from './grow-to-text';

/** Makes the first text area inside the element grow with its text, up to `maxHeight` pixels. */
@Directive({ selector: '[textareaAutoResize]', host: { '(input)': 'adjust()' } })
export class TextareaAutoResizeDirective {
  readonly maxHeight = input<number>();
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    afterNextRender(() => this.adjust());
  }

  protected adjust(): void {
    const area = this.#element.querySelector('textarea');
    if (!area) return;
    area.style.overflow = 'hidden';
    growToText(area, this.maxHeight());
  }
}
