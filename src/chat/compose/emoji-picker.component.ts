/*
 * Draws the emoji library's element into an empty div and turns its clicks, and those on the erase
 * button, into edits of a text. Both go through #change, which applies the edit to the current
 * text and cursor, stores the text in the content model and then emits the new cursor. The parent
 * must feed that position back through positionCursor, or the next emoji would land at the old
 * place.
 */
import { afterNextRender, Component, type ElementRef, inject, input, model, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { NoticeService } from '#core/notices/notice.service';
import { type TextEdit, eraseAt, insertAt } from './compose-rules';

/**
 * Inserts emoji into a text. The emoji library loads when the picker first opens. Its own element is called
 * "emoji-picker", so this selector needs another name.
 */
@Component({
  selector: 'chat-emoji-picker',
  imports: [TranslatePipe],
  template: `
    <div #room></div>
    @if (isMobile()) {
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'chat_emoji_erase' | translate"
        (click)="backspace()"
      >
        <i class="icon" aria-hidden="true">backspace</i>
      </button>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
    }
    div {
      block-size: min(300px, 40dvh);
    }
    div ::ng-deep emoji-picker {
      --border-size: 0;
      --background: var(--card);
      --indicator-color: var(--brand);
      --outline-color: var(--brand-second);
      --input-border-color: var(--line);
      --input-border-radius: var(--corner);
      --input-font-size: var(--text);
      --input-padding: 6px 12px;
      --button-hover-background: var(--chip);
      inline-size: 100%;
      block-size: 100%;
    }
    button {
      position: absolute;
      inset: auto 4px 52px auto;
      z-index: 1;
      background: var(--card);
      box-shadow: var(--shadow);
    }
  `,
})
export class EmojiPickerComponent {
  readonly content = model('');
  /** On phones it replaces the keyboard, so it needs a delete key. */
  readonly isMobile = input(false);
  readonly positionCursor = input(0);
  /** Emits the new position of the cursor after a change. */
  readonly keepFocus = output<number>();

  private readonly room = viewChild.required<ElementRef<HTMLElement>>('room');

  constructor() {
    // Injected here, because the callback below runs outside the injection context.
    const [notices, { language }] = [inject(NoticeService), inject(Dates).style()];
    // Waits for the first render, because #draw needs the div. A language such as 'pt-BR' gives
    // 'pt', and 'es' gives 'en'.
    afterNextRender(
      () => void this.#draw(language.startsWith('pt') ? 'pt' : 'en').catch(() => notices.error('chat_load_error')),
    );
  }

  protected backspace(): void {
    this.#change(eraseAt);
  }

  #change(edit: (now: TextEdit) => TextEdit): void {
    const { content, cursor } = edit({ content: this.content(), cursor: this.positionCursor() });
    // The text is set first, so that a parent placing the cursor on keepFocus already has the new
    // text.
    this.content.set(content);
    this.keepFocus.emit(cursor);
  }

  async #draw(locale: 'pt' | 'en'): Promise<void> {
    // Dynamic imports keep the library out of the initial download, and both parts load side by
    // side.
    const [{ Picker }, words] = await Promise.all([
      import('emoji-picker-element'),
      import('emoji-picker-element/i18n/pt_BR'),
    ]);
    const picker = new Picker({
      locale,
      dataSource: `assets/emoji/${locale}/cldr/data.json`,
      ...(locale === 'pt' && { i18n: words.default }),
    });
    // This class keeps the library's light theme even if the system prefers a dark one.
    picker.className = 'light';
    // An emoji without a unicode form inserts an empty text and so changes nothing.
    picker.addEventListener('emoji-click', ({ detail }) => this.#change((now) => insertAt(now, detail.unicode ?? '')));
    this.room().nativeElement.append(picker);
  }
}
