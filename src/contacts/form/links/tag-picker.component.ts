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

/** The server sets these tags itself. */
const KINDS = ['contact', 'contacts', 'lead'];
const ADD_TAGS: PopoverItem = { name: 'add_tags', icon: 'add_circle_outline' };

/** Chooses the tags of a contact. Built-in tags that the record already has can't be removed. */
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
  /** The stored tags of the record. */
  readonly known = input<readonly string[]>([]);
  readonly #service = inject(ContactTagsService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #life = inject(DestroyRef);
  /** Undefined until the tags have been read. */
  readonly #names = signal<readonly string[] | undefined>(undefined);
  #reading: Promise<void> | undefined;
  /** Set if the user has opened the list before the tags were read. */
  #awaited = false;
  protected readonly fixed = computed(() => this.known().filter((tag) => BUILT_IN_TAGS.includes(tag)));
  protected readonly tagsPopover = computed(() => {
    const chosen = this.tags()().value();
    const free = (this.#names() ?? []).filter((name) => !chosen.includes(name) && !KINDS.includes(name));
    // Some built-in tags have the same translation: offer only one of them.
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

  /** Creates a tag for the agency, and opens the list to choose it. */
  protected async tagFormAlert(element: Element): Promise<void> {
    const name = await this.#navigation.openModal(TagFormComponent, {}, { style: 'tag-alert modal-question' });
    if (!name) return;
    this.#names.set(undefined);
    await this.showTags(element);
  }

  async #getTags(): Promise<void> {
    // If the tags can't be read, the user can still create one.
    const tags = await firstValueFrom(this.#service.getTags()).catch(() => undefined);
    this.#names.set(tags?.map((tag) => tag.name));
    this.#reading = undefined;
  }
}
