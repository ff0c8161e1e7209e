/*
 * Edits one long text of a property and closes the screen with a copy of the property that
 * contains the new text. The text signal is the single working copy: the plain field, the rich
 * editor and the AI answer all write to it, and saving reads it through edited(). The property
 * passed in is never changed here, so the caller has to take the text from the result.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import type { Property } from '../../property';
import { AiTexts } from './ai-texts.service';
import { DescriptionFieldComponent } from './description-field.component';

/** The editor for a property's long texts. */
@Component({
  selector: 'property-description-editor',
  imports: [DescriptionFieldComponent, FormFrameComponent, RichEditorComponent, TranslatePipe],
  template: `
    <form-frame [title]="field() | translate" (save)="screen.close(edited())">
      @let name = 'openai_tooltip_message' | translate;
      <button
        toolbar
        type="button"
        class="icon-button"
        [title]="name"
        [attr.aria-label]="name"
        [attr.aria-busy]="showLoading()"
        (click)="showOpenAITextTemplates()"
      >
        @if (showLoading()) {
          <i class="icon turning" aria-hidden="true">autorenew</i>
        } @else {
          <img src="assets/images/openai-white.svg" alt="" width="22" height="22" />
        }
      </button>
      @if (field() === 'description') {
        <description-field [rows]="25" [(value)]="text" />
      } @else {
        <rich-editor [placeholder]="field() | translate" [value]="text()" (valueChange)="text.set($event ?? '')" />
      }
    </form-frame>
  `,
  styles: `
    :host {
      --editor-height: calc(100dvh - 290px);
    }
    button {
      background: var(--brand);
      color: var(--on-brand);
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
  /**
   * Can be written by the editors, but goes back to the given text, dropping edits, when the
   * inputs deliver a different one.
   */
  protected readonly text = linkedSignal(this.#given);
  /**
   * Also goes into the AI request, which therefore gets the text as it stands in the editor,
   * before saving.
   */
  protected readonly edited = computed(() => ({ ...this.property(), [this.field()]: this.text() }));

  /**
   * Comes from this component's own providers, so the integrations are read anew for each editor
   * that opens.
   */
  readonly #ai = inject(AiTexts);
  protected readonly showLoading = signal(false);

  constructor() {
    // Compares the texts instead of noting that something was typed, so an edit that was taken
    // back counts as unchanged.
    keepTyped({ isChanged: () => this.text() !== this.#given() });
  }

  /** Lets the AI service write the text with a template that the user chooses. */
  protected async showOpenAITextTemplates(): Promise<void> {
    if (this.showLoading()) return;
    this.showLoading.set(true);
    // The last argument opens the choice of templates even where the agency has a usual one.
    const written = await this.#ai.writeOne(this.edited(), this.field(), true);
    this.showLoading.set(false);
    // An answer replaces the whole text but reaches the caller only on saving; an empty one keeps
    // the user's text.
    if (written) this.text.set(written);
  }
}
