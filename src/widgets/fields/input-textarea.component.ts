/*
 * Binds a multi-line native field to the `value` signal and keeps its height fitted to the text.
 * `value` feeds `text`, which the template shows; typing comes back through `onInput`, which sets
 * `value` again. `adjust` measures the element after a render with changed text and after a change
 * of width, so it needs an element that is already rendered.
 */
import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  forwardRef,
  inject,
  input,
} from '@angular/core';
import { FieldFrameComponent } from './field-frame.component';
import { growToText } from './grow-to-text';
import { isEmpty, TextFieldBase } from './text-field-base';

/** The field for notes and descriptions. It grows with its text up to `maxHeight`, then scrolls. */
@Component({
  selector: 'input-textarea',
  imports: [FieldFrameComponent],
  template: `
    <field-frame [field]="this" [nativeId]="id()" [filled]="text() !== '' || placeholder() !== ''">
      <textarea
        #native
        class="mdc-text-field__input"
        [id]="id()"
        [rows]="rows()"
        [attr.cols]="cols()"
        [attr.name]="nativeName()"
        [attr.tabindex]="tabIndex()"
        [attr.maxlength]="maxlength()"
        [attr.aria-label]="label() ? null : placeholder() || null"
        [attr.aria-invalid]="showsError()"
        [attr.aria-required]="required()"
        [attr.aria-describedby]="describedBy()"
        [placeholder]="placeholder()"
        [disabled]="isDisabled()"
        [readOnly]="readonly()"
        [value]="text()"
        (input)="onInput($event)"
        (focus)="onFocus()"
        (blur)="onBlur()"
      ></textarea>
      <ng-container ngProjectAs="[aside]"><ng-content /></ng-container>
    </field-frame>
  `,
  providers: [{ provide: TextFieldBase, useExisting: forwardRef(() => InputTextareaComponent) }],
  host: { class: 'mdc-text-field--textarea' },
})
export class InputTextareaComponent extends TextFieldBase<string | null> {
  readonly rows = input(1);
  readonly cols = input<number>();
  /** In pixels; without it the field never scrolls. */
  readonly maxHeight = input<number>();
  readonly tabIndex = input<number>();
  readonly maxlength = input<number>();
  protected readonly text = computed(() => (isEmpty(this.value()) ? '' : String(this.value())));

  /**
   * The last observed width. It starts at 0, so a field that is first laid out with no width is
   * measured once it gets one.
   */
  #width = 0;

  constructor() {
    super();
    afterRenderEffect(() => {
      // Read just to make the effect depend on the text. It runs after the render, when the
      // element already holds the new text.
      this.text();
      this.adjust();
    });
    // A change of width wraps the text differently, so measure its height again.
    const sizes = new ResizeObserver(([entry]) => {
      // `adjust` changes the height, which calls this observer again. Comparing widths ends that
      // loop.
      if (entry!.contentRect.width !== this.#width) this.adjust();
      this.#width = entry!.contentRect.width;
    });
    afterNextRender(() => sizes.observe(this.native()!.nativeElement));
    inject(DestroyRef).onDestroy(() => sizes.disconnect());
  }
  /** Fits the height to the text. With `text`, inserts it first. */
  adjust(text?: string): void {
    const area = this.native()?.nativeElement as HTMLTextAreaElement | undefined;
    if (!area) return;
    if (text !== undefined) area.value = text;
    const height = growToText(area, this.maxHeight());
    // With a `maxHeight` of 200, a returned 200 allows scrolling and 120 hides the scrollbar.
    area.style.overflowY = height === this.maxHeight() ? 'auto' : 'hidden';
  }

  protected onInput(event: Event): void {
    const { value } = event.target as HTMLTextAreaElement;
    // Set before `onTyped`, so that code run from there reads the new text.
    this.value.set(value);
    this.onTyped(value);
  }
}
