/*
 * Edits a working copy of the user's shortcuts, which is stored only when saveShorcuts runs and
 * then handed back by closing the screen. Drops, additions and keys all end in #put or remove,
 * which change chosen and announce the result through told. The available shortcuts, the empty
 * places and the full state are computed from chosen, so they need no updates of their own.
 */
import { CdkDrag, type CdkDragDrop, CdkDropList, CdkDropListGroup } from '@angular/cdk/drag-drop';
import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import type { CurrentUser } from '#core/user/user-profile';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PLACES, type ShortcutItem } from './shortcut-catalog';
import { ShortcutIconComponent } from './shortcut-icon.component';
import { ShortcutUtilsService } from './shortcut-utils.service';

/** Lets the user choose and order up to twelve shortcuts, by dragging, tapping or keyboard. */
@Component({
  selector: 'app-edit-shortcuts',
  imports: [CdkDropList, CdkDrag, CdkDropListGroup, PageHeaderComponent, ShortcutIconComponent, TranslatePipe],
  templateUrl: './edit-shortcuts.component.html',
  styleUrl: './edit-shortcuts.component.css',
})
export class EditShortcutsComponent {
  readonly userShortcuts = input<readonly ShortcutItem[]>([]);
  readonly user = input<CurrentUser>();

  readonly screen = inject<Screen<readonly ShortcutItem[]>>(Screen);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #utils = inject(ShortcutUtilsService);
  readonly #injector = inject(Injector);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #offered = this.#utils.offered();

  /**
   * Can be changed locally, but starts again from the input whenever userShortcuts gets a new
   * value.
   */
  protected readonly chosen = linkedSignal(() => this.userShortcuts());
  /**
   * Compares by identity: an equal copy of an offered shortcut in chosen would still be listed as
   * available.
   */
  protected readonly available = computed(() => this.#offered.filter((item) => !this.chosen().includes(item)));
  /** All places are taken: shortcuts can be moved, but not added. The class "no-drag" shows this. */
  protected readonly full = computed(() => this.chosen().length >= PLACES);
  /**
   * Numbers of the free places, counted from 1: with 10 shortcuts chosen, this gives 11 and 12.
   */
  protected readonly emptyPlaces = computed(() =>
    Array.from({ length: PLACES - this.chosen().length }, (_, i) => this.chosen().length + i + 1),
  );
  protected readonly saving = signal(false);
  /** Tells screen readers the result of the last change. */
  protected readonly told = signal('');
  /**
   * A shortcut that is already chosen takes no new place, so it may be moved even when the list is
   * full.
   */
  protected readonly hasRoom = (drag: CdkDrag<ShortcutItem>): boolean =>
    !this.full() || this.chosen().includes(drag.data);

  protected place({
    item,
    container,
    previousContainer,
    currentIndex,
  }: CdkDragDrop<string, string, ShortcutItem>): void {
    // A drop on the chosen list adds or reorders. Dragging out of it removes, and a drop within
    // the available shortcuts changes nothing.
    if (container.data === 'chosen') this.#put(item.data, currentIndex);
    else if (previousContainer.data === 'chosen') this.remove(item.data);
  }

  protected add(item: ShortcutItem): void {
    if (!this.full()) this.#put(item, this.chosen().length);
  }

  protected remove(item: ShortcutItem): void {
    this.chosen.update((items) => items.filter((other) => other !== item));
    this.told.set(this.#texts.getTranslation('shortcut_removed', { name: this.#nameOf(item) }));
  }

  /** Arrow keys move the focus; with Shift, they move the shortcut. */
  protected onKey(event: KeyboardEvent, item: ShortcutItem): void {
    const list = (event.currentTarget as Element).closest('ol, ul')!;
    // The computed style lists one size per column, so "80px 80px 80px" gives 3, and the up and
    // down arrows then step by 3.
    const inARow = getComputedStyle(list).gridTemplateColumns.split(' ').length;
    const step = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -inARow, ArrowDown: inARow }[event.key];
    const at = this.chosen().indexOf(item);
    if (step && event.shiftKey && at >= 0) {
      // Stops at the ends of the list: with 12 shortcuts in rows of 6, moving down from index 9
      // gives 15, which becomes 11.
      this.#put(item, Math.min(Math.max(at + step, 0), this.chosen().length - 1));
      this.#focus(item);
    } else if (step) {
      const buttons = [...list.querySelectorAll<HTMLElement>('.shortcut')];
      // Past either end there is no button, and the focus stays where it is.
      buttons[buttons.indexOf(event.currentTarget as HTMLElement) + step]?.focus();
    } else if (at >= 0 && ['Delete', 'Backspace'].includes(event.key)) {
      this.remove(item);
      // The focus goes to the shortcut that moved up, or to the new last one. If none is left, it
      // follows the removed shortcut.
      this.#focus(this.chosen()[Math.min(at, this.chosen().length - 1)] ?? item);
    } else {
      // Leaves other keys, such as Tab and Enter, to the browser.
      return;
    }
    event.preventDefault();
  }

  async saveShorcuts(): Promise<void> {
    const user = this.user();
    // A second press while saving is ignored.
    if (!user || this.saving()) return;
    this.saving.set(true);
    try {
      await this.#utils.save(user, this.chosen());
      this.screen.close(this.chosen());
    } catch {
      // The screen stays open with the choices intact, so the user can try again.
      this.#notices.error('edit_shortcut_error');
    }
    this.saving.set(false);
  }

  #put(item: ShortcutItem, at: number): void {
    // Taking the item out first prevents duplicates, and the index counts the list without it:
    // putting A at 2 in A, B, C gives B, C, A.
    this.chosen.update((items) => items.filter((other) => other !== item).toSpliced(at, 0, item));
    this.told.set(
      this.#texts.getTranslation('shortcut_placed', {
        name: this.#nameOf(item),
        place: this.chosen().indexOf(item) + 1,
      }),
    );
  }

  #nameOf({ name }: ShortcutItem): string {
    return this.#texts.getTranslation(`shortcut_${name}`);
  }

  /** Waits until the list is rendered in its new order. */
  #focus({ name }: ShortcutItem): void {
    const focus = (): void => this.#host.querySelector<HTMLElement>(`[data-name="${name}"]`)?.focus();
    // Called from event handlers, outside an injection context, so the injector must be passed.
    afterNextRender(focus, { injector: this.#injector });
  }
}
