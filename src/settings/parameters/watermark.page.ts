/*
 * Edits the watermark group in a draft that `change` updates a few members at a time. A difference
 * from the stored group makes the screen ask before the edits are lost. Reading and storing are
 * inherited from the base class.
 */
import { Component, computed, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { WatermarkParameters } from '#core/agency/agency-parameters';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { ParametersEditor } from './parameters-editor';

/** In rows, as they are placed on the photo. */
const POSITIONS = ['TOP_LEFT', 'TOP', 'TOP_RIGHT', 'LEFT', 'CENTER', 'RIGHT', 'BOTTOM_LEFT', 'BOTTOM', 'BOTTOM_RIGHT'];

/** The position and size of the agency's watermark on photos of properties. */
@Component({
  selector: 'page-watermark',
  imports: [FormFrameComponent, FormSectionComponent, ReadingNoteComponent, SwitchFieldComponent, TranslatePipe],
  templateUrl: './watermark.page.html',
  styleUrls: ['../inputs/field-grid.css', './watermark.page.css'],
})
export class WatermarkPage extends ParametersEditor {
  readonly #original = computed(() => this.filled().watermark);
  protected readonly watermark = linkedSignal(this.#original);
  protected readonly positions = POSITIONS;

  constructor() {
    super();
    this.keep(this.watermark, this.#original);
  }

  protected nameOf(position: string): string {
    // "TOP_LEFT" gives the key "watermark_top_left", and a value outside the list gives "none".
    return POSITIONS.includes(position) ? `watermark_${position.toLowerCase()}` : 'none';
  }

  protected change(changes: Partial<WatermarkParameters>): void {
    // Makes a new object, because the draft is the same object as `#original` until the first
    // edit. Changing it in place would alter both and hide the difference.
    this.watermark.update((watermark) => ({ ...watermark, ...changes }));
  }
}
