/*
 * Holds what the tile and the row of a file have in common: the file, its checked state and a
 * table of actions. No work is done here, as the actions and the selection only emit outputs,
 * which the parent must handle.
 */
import { Directive, input, output } from '@angular/core';
import type { SiteFile } from './site-file';

/** The base of a file's tile and its row. */
@Directive({ host: { '[class.checked]': 'checked()' } })
export abstract class FileEntry {
  readonly file = input.required<SiteFile>();
  readonly checked = input(false);
  readonly onSelectSingle = output<{ event: Event; file: SiteFile }>();
  readonly showRenameFileBox = output<{ file: SiteFile; file_title: string }>();
  readonly copyToClipboard = output<string>();
  readonly changeFile = output<SiteFile>();
  readonly viewFile = output<SiteFile>();

  /**
   * Each `run` reads `file()` when it's called, so this table is built once and still acts on the
   * current file after the input changes.
   */
  protected readonly actions = [
    { name: 'view', icon: 'visibility', run: (): void => this.viewFile.emit(this.file()) },
    { name: 'site_file_copy', icon: 'link', run: (): void => this.copyToClipboard.emit(this.file().url) },
    {
      name: 'site_file_rename',
      icon: 'edit',
      run: (): void => this.showRenameFileBox.emit({ file: this.file(), file_title: this.file().metadata.title }),
    },
    { name: 'site_file_replace', icon: 'swap_horiz', run: (): void => this.changeFile.emit(this.file()) },
  ];

  protected selectSingle(event: Event): void {
    this.onSelectSingle.emit({ event, file: this.file() });
  }
}
