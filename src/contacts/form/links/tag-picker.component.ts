/*
 * Edits the tags of a contact, stored as plain names in the parent's field tree. The select serves
 * as a menu: a choice is added to the tree, appears as a chip below, and disappears from the menu.
 * The agency's tags are read at creation and again after the user has created one. The last item
 * of the menu opens the form for a new tag instead of choosing one.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { firstValueFrom } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import type { PopoverItem } from '#widgets/popovers/popover-item';
import { BUILT_IN_TAGS, ContactTagsService } from '../../contact-tags.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { TagFormComponent } from './tag-form.component';

/** The server sets these tags itself. */
const KINDS = ['contact', 'contacts', 'lead'];
/**
 * `choose` recognizes this item by identity, so the menu must contain this very object. A copy
 * would be added to the contact as a tag named "add_tags".
 */
const ADD_TAGS: PopoverItem = { name: 'add_tags', icon: 'add_circle_outline' };

/** Chooses the tags of a contact. Built-in tags that the record already has can't be removed. */
@Component({
  selector: 'tag-picker',
  imports: [FormSectionComponent, SelectFieldComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    <form-section>
      <select-field #field [label]="'Tags' | translate" [items]="tagsPopover()" (chosen)="choose($event, field)" />
      @if (tags()().value().length) {
        <div class="tags">
          @for (tag of tags()().value(); track tag) {
            <span class="item-selected">
              {{ tag | translateKnown }}
              @if (!fixed().includes(tag)) {
                <button
                  type="button"
                  [attr.aria-label]="('remove' | translate) + ' ' + (tag | translateKnown)"
                  (click)="remove(tag)"
                >
                  <i class="icon" aria-hidden="true">close</i>
                </button>
              }
            </span>
          }
        </div>
      }
    </form-section>
  `,
  styles: `
    .tags {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
    .item-selected {
      display: inline-flex;
      align-items: center;
      gap: 2px;
      min-block-size: 28px;
      padding-inline: 12px;
      border-radius: 14px;
      background: var(--chip);
      color: var(--brand);
      font-weight: 550;
    }
    .item-selected button {
      display: grid;
      place-items: center;
      margin-inline-end: -10px;
      padding: 6px;
      border-radius: 50%;
    }
    .item-selected .icon {
      font-size: 16px;
    }
  `,
})
export class TagPickerComponent {
  readonly tags = input.required<FieldTree<string[]>>();
  /** The stored tags of the record. */
  readonly known = input<readonly string[]>([]);
  readonly #service = inject(ContactTagsService);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #names = signal<readonly string[]>([]);
  /**
   * Based on the stored tags, not on those in the form, so a built-in tag that was only just
   * chosen can still be removed.
   */
  protected readonly fixed = computed(() => this.known().filter((tag) => BUILT_IN_TAGS.includes(tag)));
  protected readonly tagsPopover = computed(() => {
    const chosen = this.tags()().value();
    // Tags that are already chosen are left out, which also keeps `choose` from adding one twice.
    const free = this.#names().filter((name) => !chosen.includes(name) && !KINDS.includes(name));
    // Some built-in tags have the same translation: offer only one of them.
    const byText = new Map(free.map((name) => [this.#texts.translateKnown(name), name]));
    // Sorted by the translated text that the user sees, while the item carries the untranslated
    // name that is stored. Of names with the same text the map keeps the last: if "a" and "b" both
    // translate to "Client", "b" is offered.
    const items = [...byText]
      .sort(([one], [other]) => one.localeCompare(other))
      .map(([, name]): PopoverItem => ({ name }));
    // Appended after sorting so that it stays last, and present even when no tags could be read.
    return [...items, ADD_TAGS];
  });

  constructor() {
    void this.#getTags();
  }

  protected choose(item: PopoverItem, field: SelectFieldComponent): void {
    // Empties the select after each choice, since the chosen tags are shown as chips and the field
    // should be ready for the next one.
    field.value.set(null);
    if (item === ADD_TAGS) void this.tagFormAlert();
    else this.tags()().value.update((tags) => [...tags, item.name]);
  }

  protected remove(tag: string): void {
    this.tags()().value.update((tags) => tags.filter((other) => other !== tag));
  }

  /** Creates a tag for the agency, which the list then offers. */
  protected async tagFormAlert(): Promise<void> {
    // Only a created tag closes the modal with true, so cancelling causes no new request. The new
    // tag is offered in the menu but not added to the contact.
    if (await this.#navigation.openModal(TagFormComponent, {}, { style: 'tag-alert modal-question' }))
      await this.#getTags();
  }

  async #getTags(): Promise<void> {
    // If the tags can't be read, the user can still create one.
    const tags = await firstValueFrom(this.#service.getTags()).catch(() => []);
    // Replaces the whole list, from which `tagsPopover` then computes the menu again.
    this.#names.set(tags.map(({ name }) => name));
  }
}
