/*
 * Combines a text field, a list of suggestions and chips for the chosen tags. The typed text lives
 * in `value` and the tags in the `transaction` model; `found` and `tagsList` filter the
 * suggestions from both. Enter, a click on a suggestion and leaving the field all pass through
 * `#add`, which normalizes the text, skips duplicates and empties the field.
 */
import { Component, computed, forwardRef, input, linkedSignal, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { foldAccents } from '#core/texts/fold-accents';
import { excludeItems } from '#core/utils/app-utils';
import { FieldFrameComponent } from '#widgets/fields/field-frame.component';
import { SuggestionListComponent } from '#widgets/fields/suggestions/suggestion-list.component';
import { SuggestionRowComponent } from '#widgets/fields/suggestions/suggestion-row.component';
import { TextFieldBase } from '#widgets/fields/text-field-base';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';

/** Edits tags, with the agency's tags as suggestions. The field's own value is the typed text. */
@Component({
  selector: 'transaction-tags-input',
  imports: [ChosenChipsComponent, FieldFrameComponent, SuggestionListComponent, SuggestionRowComponent, TranslatePipe],
  template: `
    <field-frame [field]="this" [nativeId]="id()" [filled]="!!value()">
      <input
        #native
        class="mdc-text-field__input"
        role="combobox"
        autocomplete="off"
        aria-autocomplete="list"
        [id]="id()"
        [value]="value()"
        [disabled]="isDisabled()"
        [attr.aria-expanded]="open()"
        [attr.aria-controls]="open() ? id() + '-tags' : null"
        [attr.aria-activedescendant]="open() && active() >= 0 ? id() + '-' + active() : null"
        (input)="value.set(native.value); open.set(true)"
        (focus)="onFocus(); open.set(true)"
        (blur)="onBlur()"
        (keydown)="onKey($event)"
      />
    </field-frame>
    @if (open() && (!found().length || tagsList().length)) {
      <suggestion-list [field]="native" [listId]="id() + '-tags'" [label]="label()" [low]="true">
        @if (!found().length) {
          <p note>{{ 'none_result' | translate }}</p>
        }
        @for (tag of tagsList(); track tag) {
          <suggestion-row [id]="id() + '-' + $index" [selected]="$index === active()" (mousedown)="onTagSelect(tag)">
            {{ tag }}
          </suggestion-row>
        }
      </suggestion-list>
    }
    <chosen-chips [names]="own()" (removed)="removeTag($event)" (click)="native.focus()" />
  `,
  styles: `
    p {
      margin: 8px 10px;
      color: var(--ink-second);
    }
  `,
  providers: [{ provide: TextFieldBase, useExisting: forwardRef(() => TransactionTagsInputComponent) }],
})
export class TransactionTagsInputComponent<T extends { tags?: readonly string[] }> extends TextFieldBase<string> {
  override readonly value = model('');
  override readonly label = input('Tags');
  readonly transaction = model.required<T>();
  /** The agency's tags. */
  readonly tags = input<readonly string[]>();
  /** With "reports-filter", Enter also emits `emitTags`. */
  readonly page = input('');
  /**
   * Emitted when a suggestion is chosen, on any page, and on Enter as described above. Removing a
   * tag or leaving the field changes `transaction` without emitting this.
   */
  readonly emitTags = output<readonly string[]>();

  protected readonly open = signal(false);
  protected readonly own = computed(() => this.transaction().tags ?? []);
  /**
   * Includes tags the entry already has. That lets the template tell "nothing matches", which
   * shows a note, from "all matches are chosen already", which shows no list. Accents are folded
   * on both sides, so "sao" finds "são".
   */
  protected readonly found = computed(() => {
    const wanted = foldAccents(this.value().trim());
    return (this.tags() ?? []).filter((tag) => foldAccents(tag).includes(wanted));
  });
  protected readonly tagsList = computed(() => excludeItems(this.found(), this.own()));
  /** The index of the suggestion selected with the arrow keys. */
  protected readonly active = linkedSignal({ source: this.tagsList, computation: () => -1 });

  protected onKey(event: KeyboardEvent): void {
    const { key } = event;
    // Backspace in an empty field removes the last tag. Key repeats are ignored, so holding the
    // key to delete the text doesn't go on to delete tags.
    if (key === 'Backspace' && !this.value() && !event.repeat) this.removeTag(this.own().length - 1);
    else if (key === 'Enter') this.#enter();
    else if (key === 'Escape' && this.open()) this.open.set(false);
    else if (key === 'ArrowUp') this.active.update((at) => Math.max(at - 1, -1));
    else if (key === 'ArrowDown') {
      this.open.set(true);
      // With no suggestions the upper bound is -1, so nothing gets selected. Going up from the
      // first one also ends at -1, which returns Enter to the typed text.
      this.active.update((at) => Math.min(at + 1, this.tagsList().length - 1));
    } else return;
    // Reached only by keys handled above. It keeps Enter from submitting a surrounding form and
    // the arrows from moving the cursor.
    event.preventDefault();
  }

  /**
   * Called on mousedown, which comes before the blur. On a click, the blur would come first and
   * turn the half-typed text into a tag.
   */
  protected onTagSelect(tag: string): void {
    this.#add(tag);
    this.emitTags.emit(this.own());
  }

  protected removeTag(index: number): void {
    // Backspace without any tags asks for index -1, which `toSpliced` would count from the end.
    if (index >= 0) this.#setTags(this.own().toSpliced(index, 1));
  }

  protected override onBlur(): void {
    this.#add(this.value());
    super.onBlur();
  }

  #enter(): void {
    // At index -1 this is undefined, and the typed text is added instead. Choosing a suggestion
    // returns early because `onTagSelect` emits by itself.
    const suggested = this.open() ? this.tagsList()[this.active()] : undefined;
    if (suggested) return this.onTagSelect(suggested);
    this.#add(this.value());
    if (this.page() === 'reports-filter') this.emitTags.emit(this.own());
  }

  #add(text: string): void {
    // Each inner whitespace character becomes a hyphen: " late fee " is stored as "late-fee".
    // Duplicates are compared after this step, and case matters.
    const tag = text.trim().replace(/\s/g, '-');
    if (tag && !this.own().includes(tag)) this.#setTags([...this.own(), tag]);
    this.value.set('');
    this.writeNow('');
    this.open.set(false);
  }

  #setTags(tags: string[]): void {
    this.transaction.update((transaction) => ({ ...transaction, tags }));
  }
}
