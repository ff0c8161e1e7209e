/*
 * Draws a file as a row with a checkbox, a preview and its texts, and a button that opens the
 * details below. The actions inherited from `FileEntry` become buttons there, and a click calls
 * the action's `run`, which emits to the parent. Selecting goes the same way through
 * `selectSingle`, and the new state comes back through the `checked` input. The row itself only
 * keeps whether its details are open.
 */
import { Component, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { FileEntry } from './file-entry';
import { FilePreviewComponent } from './file-preview.component';

/** A file as a row, which expands to show details and actions. */
@Component({
  selector: 'file-mobile',
  imports: [FilePreviewComponent, ListTextComponent, LocalizedDatePipe, TranslatePipe],
  template: `
    <label>
      <input type="checkbox" [checked]="checked()" [attr.aria-label]="file().name" (click)="selectSingle($event)" />
      <file-preview [url]="file().url" [type]="file().type" />
      <list-text [main]="file().name" [more]="file().metadata.title" />
    </label>
    <button
      type="button"
      class="icon-button"
      [attr.aria-expanded]="showInformation()"
      [attr.aria-label]="('site_file_information' | translate) + ': ' + file().name"
      (click)="switchShowInformation()"
    >
      <i class="icon" aria-hidden="true">{{ showInformation() ? 'expand_less' : 'expand_more' }}</i>
    </button>
    @if (showInformation()) {
      <div class="information">
        <p>{{ file().name }} · {{ file().date | localizedDate }}</p>
        @for (action of actions; track action.name) {
          <button type="button" class="button" (click)="action.run()">
            <i class="icon" aria-hidden="true">{{ action.icon }}</i>{{ action.name | translate }}
          </button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: 1;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: center;
    }
    label {
      display: flex;
      align-items: center;
      gap: 12px;
    }
    file-preview {
      flex: none;
      inline-size: 68px;
      block-size: 52px;
      border-radius: 6px;
    }
    .icon-button {
      margin-inline-end: -8px;
    }
    .information {
      display: grid;
      grid-column: 1 / -1;
      grid-template-columns: 1fr 1fr;
      gap: 8px;
      padding-block: 8px;
      font-size: 14px;
    }
    p {
      grid-column: 1 / -1;
      margin: 0;
      color: var(--ink-second);
      overflow-wrap: anywhere;
    }
  `,
})
export class FileMobileComponent extends FileEntry {
  /**
   * Each row has its own signal, so several can be open at once. The details are in the DOM only
   * while it's true, and the button's icon and `aria-expanded` follow it.
   */
  protected readonly showInformation = signal(false);

  /**
   * Doesn't touch the selection, because the button stands outside the label with the checkbox.
   */
  protected switchShowInformation(): void {
    this.showInformation.update((shown) => !shown);
  }
}
