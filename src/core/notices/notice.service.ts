import { Injectable, signal } from '@angular/core';

export interface Notice {
  id: number;
  /** A translation key, or a text that the server wrote for people. */
  text: string;
  params?: object;
  kind: 'plain' | 'error';
}

export interface NoticeOptions {
  /** Milliseconds. */
  duration?: number;
  params?: object;
}

let nextId = 1;

/** Short notices at the top of the screen. */
@Injectable({ providedIn: 'root' })
export class NoticeService {
  readonly #notices = signal<readonly Notice[]>([]);
  readonly notices = this.#notices.asReadonly();

  show(text: string, options: NoticeOptions = {}): void {
    this.#add(text, 'plain', options);
  }

  /** Something failed; the text says what the person can do. */
  error(text: string, options: NoticeOptions = {}): void {
    this.#add(text, 'error', options);
  }

  dismiss(id: number): void {
    this.#notices.update((notices) => notices.filter((notice) => notice.id !== id));
  }

  #add(text: string, kind: Notice['kind'], { duration = 3000, params }: NoticeOptions): void {
    const notice: Notice = { id: nextId++, text, kind, ...(params && { params }) };
    // The same words twice tell nothing new.
    this.#notices.update((notices) => [...notices.filter((other) => other.text !== text), notice].slice(-3));
    setTimeout(() => this.dismiss(notice.id), duration);
  }
}
