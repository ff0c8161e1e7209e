import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { firstValueFrom } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { PopoverItem } from '#widgets/popovers/popover-item';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { BUILT_IN_TAGS, ContactTagsService } from '../../contact-tags.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { TagFormComponent } from './tag-form.component';

/** The server itself marks what kind of contact a record is. */
const KINDS = ['contact', 'contacts', 'lead'];
const ADD_TAGS: PopoverItem = { name: 'add_tags', icon: 'add_circle_outline' };

/** The contact's tags. A built-in tag that the record came with says what the contact is, so it stays. */
@Component({
  selector: 'tag-picker',
  imports: [FormSectionComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    <form-section heading="Tags" action="add" (act)="showTags($any($event.currentTarget))">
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
  /** The tags that the record came with. */
  readonly known = input<readonly string[]>([]);
  readonly #service = inject(ContactTagsService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #life = inject(DestroyRef);
  /** Undefined until they are read. */
  readonly #names = signal<readonly string[] | undefined>(undefined);
  #reading: Promise<void> | undefined;
  /** The list opens as soon as the tags are there. */
  #awaited = false;
  protected readonly fixed = computed(() => this.known().filter((tag) => BUILT_IN_TAGS.includes(tag)));
  protected readonly tagsPopover = computed(() => {
    const chosen = this.tags()().value();
    const free = (this.#names() ?? []).filter((name) => !chosen.includes(name) && !KINDS.includes(name));
    // Some built-in tags say the same in the user's language.
    const byText = new Map(free.map((name) => [this.#texts.translateKnown(name), name]));
    const items = [...byText]
      .sort(([one], [other]) => one.localeCompare(other))
      .map(([, name]): PopoverItem => ({ name }));
    return [...items, ADD_TAGS];
  });

  constructor() {
    this.#reading = this.#getTags();
  }

  protected async showTags(element: Element): Promise<void> {
    if (this.#awaited) return;
    if (!this.#names()) {
      this.#awaited = true;
      await (this.#reading ?? this.#getTags());
      this.#awaited = false;
    }
    if (this.#life.destroyed) return;
    if (!this.#names()) this.#notices.error('list_load_error');
    const chosen = await this.#navigation.openPopover(
      PopoverItemsComponent,
      { items: this.tagsPopover() },
      { element, style: 'popover-default' },
    );
    if (chosen === ADD_TAGS) await this.tagFormAlert(element);
    else if (chosen) this.tags()().value.update((tags) => [...tags, chosen.name]);
  }

  protected remove(tag: string): void {
    this.tags()().value.update((tags) => tags.filter((other) => other !== tag));
  }

  /** A new tag belongs to the agency; the list shows it at once, to be picked. */
  protected async tagFormAlert(element: Element): Promise<void> {
    const name = await this.#navigation.openModal(TagFormComponent, {}, { style: 'tag-alert modal-question' });
    if (!name) return;
    this.#names.set(undefined);
    await this.showTags(element);
  }

  async #getTags(): Promise<void> {
    // Without the list a new tag can still be made.
    const tags = await firstValueFrom(this.#service.getTags()).catch(() => undefined);
    this.#names.set(tags?.map((tag) => tag.name));
    this.#reading = undefined;
  }
}
