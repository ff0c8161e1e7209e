/*
 * Asks AiTexts for the text of one field and emits the result, leaving it to the parent to store
 * it. The button shows a turning icon while a request runs, and the second button hands over to
 * the service's own dialogs.
 */
import { Component, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Property } from '../../property';
import { AiTexts } from './ai-texts.service';

/** Lets the AI service write one text. If the service is off, a second button offers to enable it. */
@Component({
  selector: 'ai-button',
  imports: [TranslatePipe],
  template: `
    @let name = 'openai_tooltip_message' | translate;
    <button
      type="button"
      class="icon-button"
      [title]="name"
      [attr.aria-label]="name"
      [attr.aria-busy]="showLoading()"
      [disabled]="disabled()"
      (click)="write()"
    >
      <i class="icon" aria-hidden="true" [class.turning]="showLoading()">{{
        showLoading() ? 'autorenew' : 'auto_awesome'
      }}</i>
    </button>
    @if (ai.mayEnable()) {
      @let offer = 'openai_enable' | translate;
      <button
        type="button"
        class="icon-button"
        [title]="offer"
        [attr.aria-label]="offer"
        (click)="ai.enableIntegrationChatGPT()"
      >
        <i class="icon" aria-hidden="true">auto_fix_off</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    button:disabled {
      opacity: 0.4;
    }
  `,
})
export class AiButtonComponent {
  readonly property = input.required<Property>();
  readonly field = input.required<string>();
  readonly disabled = input(false);
  readonly written = output<string>();
  /**
   * Neither this component nor the service's decorator provides AiTexts, so a surrounding injector
   * has to.
   */
  protected readonly ai = inject(AiTexts);
  protected readonly showLoading = signal(false);

  protected async write(): Promise<void> {
    // Loading doesn't disable the button, so this check is what stops a second request in
    // parallel.
    if (this.showLoading()) return;
    this.showLoading.set(true);
    const text = await this.ai.writeOne(this.property(), this.field());
    this.showLoading.set(false);
    // An empty text means a failure or no template; emitting it could wipe what the parent has.
    if (text) this.written.emit(text);
  }
}
