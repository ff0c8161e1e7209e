/*
 * Shows the translated name of the chosen entry in a read-only input and opens a popover list on a
 * click or key. `open` waits for the list and passes the picked entry to `choose`, which also
 * serves the clear button. While the list is open, `#choosing` keeps the loss of focus from
 * counting as leaving the field.
 */
import {
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  forwardRef,
  inject,
  input,
  model,
  output,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { FieldFrameComponent } from '#widgets/fields/field-frame.component';
import { TextFieldBase } from '#widgets/fields/text-field-base';
import type { PopoverItem } from '#widgets/popovers/popover-item';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';

/** A field whose value is chosen from a short list. The value is the name of the chosen entry. */
@Component({
  selector: 'select-field',
  imports: [FieldFrameComponent, TranslatePipe],
  template: `
    <field-frame [field]="this" [nativeId]="id()" [filled]="!!value() || !!placeholder()">
      <input
        #native
        class="mdc-text-field__input"
        aria-haspopup="listbox"
        readonly
        [id]="id()"
        [attr.name]="nativeName()"
        [attr.aria-label]="label() ? null : placeholder() || null"
        [attr.aria-invalid]="showsError()"
        [attr.aria-required]="required()"
        [attr.aria-describedby]="describedBy()"
        [disabled]="isDisabled()"
        [placeholder]="placeholder()"
        [value]="text()"
        (click)="open()"
        (keydown)="onKey($event)"
        (focus)="onFocus()"
        (blur)="onBlur()"
      />
      @if (value() && clearable() && !required() && !isDisabled()) {
        <button
          aside
          type="button"
          class="icon-button"
          [attr.aria-label]="('clear' | translate) + ' ' + label()"
          (click)="choose(null)"
        >
          <i class="icon" aria-hidden="true">close</i>
        </button>
      }
      @if (!isDisabled() && !readonly()) {
        <i aside class="icon arrow" aria-hidden="true" (click)="open()">arrow_drop_down</i>
      }
    </field-frame>
  `,
  styles: `
    input,
    .arrow {
      cursor: pointer;
    }
    .arrow {
      margin-inline: -6px 10px;
      color: var(--field-ink);
    }
  `,
  providers: [{ provide: TextFieldBase, useExisting: forwardRef(() => SelectFieldComponent) }],
  host: { class: 'select-field' },
})
export class SelectFieldComponent<T extends PopoverItem = PopoverItem> extends TextFieldBase<string | null> {
  override readonly value = model<string | null>(null);
  readonly items = input.required<readonly (T | string)[]>();
  /** Shows the button that clears the choice. */
  readonly clearable = input(false, { transform: booleanAttribute });
  /** The CSS class of the list. */
  readonly listClass = input('popover-default');
  /**
   * Emits the whole entry, for owners that need more than its name. Clearing the field emits
   * nothing here.
   */
  readonly chosen = output<T>();

  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Gives plain strings the shape of an entry: 'red' becomes { name: 'red' }. Listeners to
   * `chosen` then get an entry with nothing but a name.
   */
  readonly #entries = computed(() =>
    this.items().map((item) => (typeof item === 'string' ? ({ name: item } as T) : item)),
  );
  #choosing = false;
  protected readonly text = computed(() => this.#texts.getTranslation(this.value() ?? ''));

  protected async open(): Promise<void> {
    // Needed because a read-only input still receives clicks and keys.
    if (this.isDisabled() || this.readonly()) return;
    const options = { element: this.#host.querySelector('.field-box')!, style: this.listClass() };
    // Set before the list opens, since the blur comes when the list takes the focus.
    this.#choosing = true;
    const item = await this.#navigation.openPopover(PopoverItemsComponent, { items: this.#entries() }, options);
    // Reset before `choose` returns the focus to the field, so that the next blur counts again.
    // When the list closes without an entry, the value stays as it was.
    this.#choosing = false;
    if (item) this.choose(item);
  }

  /** The open list has the focus, but the user hasn't left the field. */
  protected override onBlur(): void {
    if (!this.#choosing) super.onBlur();
  }

  /**
   * Null clears the field. An entry with an empty name is stored by its type: { name: '', type:
   * 'other' } gives 'other', and with neither the value is ''.
   */
  protected choose(item: T | null): void {
    this.value.set(item ? item.name || (item.type ?? '') : null);
    // Stands in for the blur that was held back while the list was open.
    this.touch.emit();
    // Comes after the value is set, so listeners already read the new one.
    if (item) this.chosen.emit(item);
    this.focus();
  }

  protected onKey(event: KeyboardEvent): void {
    // Other keys, such as Tab, keep their normal effect.
    if (!['Enter', ' ', 'ArrowDown', 'ArrowUp'].includes(event.key)) return;
    // Keeps Enter from submitting the form and the arrows and space bar from scrolling the page.
    event.preventDefault();
    void this.open();
  }
}
