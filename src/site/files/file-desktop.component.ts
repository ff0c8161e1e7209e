/*
 * Draws one file as a tile with a preview, a checkbox and a button for its actions. The file, its
 * checked state, the selecting and the actions themselves are inherited from `FileEntry`, so this
 * class adds only the look and the menu. The label encloses the preview and the texts, so a click
 * on them reaches the checkbox and its handler. The button lies outside the label, because opening
 * the menu would otherwise tick the file as well.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { FileEntry } from './file-entry';
import { FilePreviewComponent } from './file-preview.component';

/** A file as a tile. */
@Component({
  selector: 'file-desktop',
  imports: [FilePreviewComponent, ListTextComponent, LocalizedDatePipe, TranslatePipe],
  template: `
    <label [title]="file().name">
      <file-preview [url]="file().url" [type]="file().type" />
      <input type="checkbox" [checked]="checked()" [attr.aria-label]="file().name" (click)="selectSingle($event)" />
      <list-text [main]="file().name" [more]="file().metadata.title || (file().date | localizedDate)" />
    </label>
    <button
      type="button"
      class="icon-button"
      aria-haspopup="menu"
      [attr.aria-label]="('actions' | translate) + ': ' + file().name"
      (click)="showActions($event)"
    >
      <i class="icon" aria-hidden="true">more_vert</i>
    </button>
  `,
  styles: `
    :host {
      position: relative;
      overflow: hidden;
      border: 1px solid var(--line);
      border-radius: var(--corner-card);
      background: var(--card);
    }
    :host(:hover) {
      border-color: var(--brand-third);
    }
    :host(.checked) {
      border-color: var(--brand);
      background: var(--field);
      box-shadow: 0 0 0 1px var(--brand);
    }
    label {
      display: block;
      cursor: pointer;
    }
    file-preview {
      aspect-ratio: 3 / 2;
    }
    input {
      position: absolute;
      inset: 10px auto auto 10px;
    }
    list-text {
      display: block;
      padding: 8px 36px 8px 12px;
      font-size: 13px;
    }
    button {
      position: absolute;
      inset: auto 2px 9px auto;
    }
  `,
})
export class FileDesktopComponent extends FileEntry {
  readonly #navigation = inject(Navigation);

  protected async showActions(event: Event): Promise<void> {
    // The menu needs `enabled` on its items, as in the list of pages. Copying the actions leaves
    // the inherited objects unchanged.
    const items = this.actions.map((action) => ({ ...action, enabled: true }));
    // The chosen item still carries the `run` of its action, so no comparison of names is needed.
    // Without a choice there is no item and nothing runs.
    (await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event }))?.run();
  }
}
