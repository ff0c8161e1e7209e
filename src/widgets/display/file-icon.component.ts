/*
 * Shows one glyph of an icon font for a MIME type, sized through the host's font size, which the
 * glyph inherits.
 */
import { Component, computed, input } from '@angular/core';

const GLYPHS: Record<string, string> = {
  'application/pdf': 'picture_as_pdf',
  'image/png': 'image',
  'image/jpeg': 'photo',
};

@Component({
  selector: 'file-icon',
  template: `<i class="icon" aria-hidden="true">{{ glyph() }}</i>`,
  styles: `
    :host {
      display: inline-flex;
    }
    .icon {
      font-size: inherit;
    }
  `,
  host: { '[style.font-size.px]': 'fontSize()' },
})
export class FileIconComponent {
  /** A MIME type. */
  readonly fileType = input<string | null>();
  /** In pixels. */
  readonly fontSize = input(24);

  /**
   * Keys must match exactly. An absent type, or one outside the table such as 'image/gif', gets
   * the general file glyph.
   */
  protected readonly glyph = computed(() => GLYPHS[this.fileType() ?? ''] ?? 'insert_drive_file');
}
