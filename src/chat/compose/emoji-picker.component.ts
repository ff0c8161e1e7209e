import { Component, ElementRef, inject, output } from '@angular/core';
import { Dates } from '#core/dates/dates.service';
import { NoticeService } from '#core/notices/notice.service';

/** The emoji, fetched when they are first asked for. It only tells which one was chosen, and keeps no text. */
@Component({
  selector: 'chat-emoji-picker',
  template: '',
  styles: ':host { display: block; block-size: min(300px, 40dvh); }',
})
export class EmojiPickerComponent {
  readonly chosen = output<string>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    const notices = inject(NoticeService);
    this.#draw(inject(Dates).style().language.startsWith('pt') ? 'pt' : 'en').catch(() =>
      notices.error('chat_load_error'),
    );
  }

  async #draw(locale: 'pt' | 'en'): Promise<void> {
    const [{ Picker }, words] = await Promise.all([
      import('emoji-picker-element'),
      import('emoji-picker-element/i18n/pt_BR'),
    ]);
    const picker = new Picker({
      locale,
      dataSource: `assets/emoji/${locale}/cldr/data.json`,
      ...(locale === 'pt' && { i18n: words.default }),
    });
    picker.className = 'light';
    picker.style.cssText = 'width: 100%; height: 100%; --border-size: 0';
    picker.addEventListener('emoji-click', ({ detail }) => this.chosen.emit(detail.unicode ?? ''));
    this.#host.append(picker);
  }
}
