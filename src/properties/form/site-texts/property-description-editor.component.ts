import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import type { Property } from '../../property';
import { AiButtonComponent } from './ai-button.component';
import { AiTexts } from './ai-texts.service';
import { DescriptionFieldComponent } from './description-field.component';

/** The editor for a property's long texts. */
@Component({
  selector: 'property-description-editor',
  imports: [AiButtonComponent, DescriptionFieldComponent, FormFrameComponent, RichEditorComponent, TranslatePipe],
  template: `
    <form-frame [title]="field() | translate" (save)="screen.close(edited())">
      <ai-button toolbar choose [field]="field()" [property]="edited()" (written)="text.set($event)" />
      @if (field() === 'description') {
        <description-field [rows]="25" [(value)]="text" />
      } @else {
        <rich-editor [placeholder]="field() | translate" [value]="text()" (valueChange)="text.set($event ?? '')" />
      }
    </form-frame>
  `,
  styles: `
    :host {
      --editor-height: min(640px, 100dvh - 290px);
    }
  `,
  providers: [AiTexts],
})
export class PropertyDescriptionEditorComponent {
  readonly property = input.required<Property>();
  readonly field = input.required<'description' | 'site_description' | 'house_rules'>();
  readonly screen = inject<Screen<Property>>(Screen);

  /** The text before any edit. Rows of lists have none. */
  readonly #given = computed(() => this.property()[this.field()] ?? '');
  protected readonly text = linkedSignal(this.#given);
  protected readonly edited = computed(() => ({ ...this.property(), [this.field()]: this.text() }));

  constructor() {
    keepTyped({ isChanged: () => this.text() !== this.#given() });
  }
}
