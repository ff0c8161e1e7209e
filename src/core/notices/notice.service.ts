import { Injectable, signal } from '@angular/core';

export interface Notice {
  id: number;
  /** A translation key, or the server's text for the user. */
  text: string;
  params?: object;
  kind: 'plain' | 'error';
}

export interface NoticeOptions {
  /** In milliseconds. */
  duration?: number;
  params?: object;
}

let nextId = 1;

/** Short messages at the top of the screen. */
@Injectable({ providedIn: 'root' })
export class NoticeService {
  readonly #notices = signal<readonly Notice[]>([]);
  readonly notices = this.#notices.asReadonly();

  show(text: string, options: NoticeOptions = {}): void {
    this.#add(text, 'plain', options);
  }

  /** Reports a failure. The text says what the user can do. */
  error(text: string, options: NoticeOptions = {}): void {
    this.#add(text, 'error', options);
  }

  dismiss(id: number): void {
    this.#notices.update((notices) => notices.filter((notice) => notice.id !== id));
  }

  #add(text: string, kind: Notice['kind'], { duration = 3000, params }: NoticeOptions): void {
    const notice: Notice = { id: nextId++, text, kind, ...(params && { params }) };
    // Replace a notice with the same text instead of repeating it.
    this.#notices.update((notices) => [...notices.filter((other) => other.text !== text), notice].slice(-3));
    setTimeout(() => this.dismiss(notice.id), duration);
  }
}
