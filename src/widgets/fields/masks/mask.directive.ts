import { DestroyRef, Directive, ElementRef, inject, input, type OnChanges } from '@angular/core';
import type { FieldMask } from './field-masks';
import type * as MaskGuide from './mask-guide';

let guides: Promise<typeof MaskGuide | undefined> | undefined;

/** If loading fails, the field formats its text only when the user leaves it. The next focus tries again. */
const loadGuides = (): Promise<typeof MaskGuide | undefined> =>
  (guides ??= import('./mask-guide').catch(() => (guides = undefined)));

/**
 * Formats a native input while it has the focus. The code loads with the first such focus: a table has hundreds of
 * these fields, so each must cost almost nothing until then.
 */
@Directive({ selector: 'input[appMask]' })
export class MaskDirective implements OnChanges {
  readonly appMask = input.required<FieldMask | undefined>();
  readonly #element = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  #guide?: { destroy(): void } | undefined;

  constructor() {
    this.#element.addEventListener('focus', () => void this.#start());
    this.#element.addEventListener('blur', () => this.#end());
    inject(DestroyRef).onDestroy(() => this.#end());
  }

  ngOnChanges(): void {
    if (this.appMask()?.typing) void loadGuides();
    if (document.activeElement !== this.#element) return;
    this.#end();
    void this.#start();
  }

  async #start(): Promise<void> {
    const mask = this.appMask();
    if (!mask?.typing) return;
    const loaded = await loadGuides();
    if (this.#guide || mask !== this.appMask() || document.activeElement !== this.#element) return;
    this.#guide = loaded?.guide(this.#element, mask);
  }

  #end(): void {
    this.#guide?.destroy();
    this.#guide = undefined;
  }
}
