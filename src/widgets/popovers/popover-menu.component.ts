/*
 * Offers actions in a ChoiceListComponent, whose chosen event goes to choose(). Depending on the
 * type, that method closes the screen with the entry, copies a text and closes without a result,
 * or opens the file chooser. In the last case the menu stays open until selectedFile() closes it
 * with the files.
 */
import { Component, computed, type ElementRef, inject, input, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { copyToClipboard } from '#core/utils/app-utils';
import { ChoiceListComponent, type ChoiceState } from './choice-list.component';

import type { PopoverMenuItem } from './popover-item';

/** A menu of actions. Closes with the chosen entry or the chosen files. */
@Component({
  selector: 'popover-menu',
  imports: [ChoiceListComponent, TranslatePipe],
  template: `
    <h2 class="visually-hidden">{{ 'actions' | translate }}</h2>
    <choice-list
      role="menu"
      [items]="items()"
      [stateOf]="stateOf"
      [lines]="showLines()"
      [attr.aria-label]="'actions' | translate"
      (chosen)="choose($event)"
      (keydown.tab)="onTab($event)"
    >
      <ng-template let-item>
        @if (showImage() || item.type === 'image') {
          <img [src]="item.icon" [alt]="showImage() ? '' : (item.name | translate)" />
        } @else if (item.type === 'image_text' && item.icon) {
          <img class="icon" [src]="item.icon" alt="" />
        } @else if (iconOf(item); as icon) {
          <i class="icon" [class]="item.type" aria-hidden="true">{{ icon }}</i>
        }
        @if (showImage() || item.type !== 'image') {
          <span class="text">
            {{ item.name | translate }}
            @if (item.description) {
              <small>{{ item.description | translate }}</small>
            }
          </span>
        }
      </ng-template>
    </choice-list>
    @if (takesFiles()) {
      <input #files type="file" id="popover-menu-files" multiple hidden (change)="selectedFile($event)" />
    }
  `,
  styleUrl: './popover-menu.component.css',
})
export class PopoverMenuComponent {
  readonly items = input<readonly PopoverMenuItem[]>([]);
  readonly showLines = input(false);
  /** Shows the entries as picture buttons. */
  readonly showImage = input(false);
  readonly screen = inject<Screen<PopoverMenuItem | FileList | null>>(Screen);
  readonly #texts = inject(TranslateUtils);
  /**
   * Undefined unless takesFiles is true, because the input is drawn only then.
   */
  protected readonly files = viewChild<ElementRef<HTMLInputElement>>('files');

  protected readonly takesFiles = computed(
    () => !this.showImage() && this.items().some((item) => item.type === 'input'),
  );
  /**
   * Outside picture mode an entry that leaves out enabled is disabled, since only exactly true
   * passes. In picture mode the flag is ignored.
   */
  protected readonly stateOf = (item: PopoverMenuItem): ChoiceState => ({
    name: this.#texts.getTranslation(item.name),
    disabled: !this.showImage() && item.enabled !== true,
    css: item.cssSelector ?? (item.description ? 'explained' : ''),
  });

  returnItem(item: PopoverMenuItem): void {
    this.screen.close(item);
  }

  selectedFile(event: Event): void {
    this.screen.close((event.target as HTMLInputElement).files);
  }

  copyText(text: string): void {
    // Not awaited: the menu closes without waiting for the clipboard.
    void copyToClipboard(text);
    this.screen.close();
  }

  /** Keeps the focus in the menu until the user chooses or closes it. */
  onTab(event: Event): void {
    // ChoiceListComponent does not handle Tab, so without this the browser would move the focus
    // on.
    event.preventDefault();
  }

  protected choose(item: PopoverMenuItem): void {
    // Tested first, so in picture mode an input or copy entry is returned like the others.
    if (this.showImage()) this.returnItem(item);
    else if (item.type === 'input') this.#chooseFiles(item.accept ?? '*');
    else if (item.type === 'copy') this.copyText(String(item.value ?? ''));
    else this.returnItem(item);
  }

  /**
   * The template draws an image_text entry that has an icon as a picture before it gets here, so
   * chat appears only for one without.
   */
  protected iconOf({ type, icon }: PopoverMenuItem): string | undefined {
    if (type === 'offer_letter') return 'description';
    return type === 'image_text' ? 'chat' : icon;
  }

  #chooseFiles(accept: string): void {
    // Present whenever choose() comes here: an input entry outside picture mode is what makes
    // takesFiles true.
    const input = this.files()!.nativeElement;
    // All input entries share one element, so accept is set anew before each click.
    input.accept = accept;
    input.click();
  }
}
