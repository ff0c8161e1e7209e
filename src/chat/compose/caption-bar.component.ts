/*
 * Emits the caption when the user presses Enter or the button, and leaves the sending of the file
 * to the parent. The parent's own content is projected in front of the field. Text is read from
 * the input only at that moment, so an empty field emits an empty string.
 */
import { afterNextRender, Component, type ElementRef, inject, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { LONGEST_MESSAGE } from '../chat-message';

/** A text field for the caption of a file, and the button that sends both. */
@Component({
  selector: 'caption-bar',
  imports: [TranslatePipe],
  template: `
    <ng-content />
    <input
      #field
      [attr.aria-label]="'description' | translate"
      [placeholder]="'chat_caption' | translate"
      [maxLength]="longest"
      (keydown.enter)="handleSubmit($event, field.value)"
    />
    <button type="button" class="button main" (click)="sent.emit(field.value)">{{ 'send' | translate }}</button>
  `,
  styles: `
    :host {
      display: flex;
      gap: 8px;
    }
    input {
      flex: 1;
      min-inline-size: 0;
      padding-inline: 12px;
      border: 0;
      border-radius: var(--corner);
      background: var(--field);
      font: inherit;
    }
  `,
})
export class CaptionBarComponent {
  readonly sent = output<string>();
  protected readonly longest = LONGEST_MESSAGE;

  /**
   * Can be read only once the view exists; in the constructor it would throw, which is why the
   * focus waits for the next render.
   */
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  constructor() {
    // Only on desktops: on a phone, the keyboard would cover the picture.
    if (inject(PlatformService).name === 'core') afterNextRender(() => this.field().nativeElement.focus());
  }

  /**
   * Keeps Enter from submitting a surrounding form or reaching key handlers further up.
   */
  protected handleSubmit(event: Event, description: string): void {
    event.preventDefault();
    event.stopPropagation();
    this.sent.emit(description);
  }
}
