import { inject, Injectable, Injector, signal } from '@angular/core';
import type { PriceLine } from '#core/money/price-list.component';
import { Navigation } from '#core/navigation/navigation.service';

export interface DialogText {
  /** Translation keys, or plain texts. */
  title: string;
  message?: string;
  /** What the message speaks of, such as the names of files; shown as they are. */
  list?: readonly string[];
  /** What a yes costs. */
  amounts?: readonly PriceLine[];
  /** A style class of the dialog. */
  style?: string;
  params?: object;
  yes?: string;
  no?: string;
  /** What it does can't be undone. */
  danger?: boolean;
}

export interface DialogChoice<T> {
  value: T;
  /** A translation key, or a plain text. */
  name: string;
}

/** Questions that must be answered before anything else goes on, and the sign that something is under way. */
@Injectable({ providedIn: 'root' })
export class Dialogs {
  readonly #injector = inject(Injector);
  readonly #busy = signal<readonly string[]>([]);
  readonly #asked = new Set<string>();
  /** The text of the last thing that is still under way. */
  readonly busy = this.#busy.asReadonly();

  async confirm(text: DialogText): Promise<boolean> {
    return (await this.ask(text)) === true;
  }

  /** Before something goes for good. */
  confirmDeletion(text: DialogText): Promise<boolean> {
    return this.confirm({ yes: 'delete', no: 'cancel', danger: true, ...text });
  }

  /** For a question whose "no" does something, too: nothing when it was closed without an answer. */
  async ask(text: DialogText): Promise<boolean | undefined> {
    const answer = await this.#open({ yes: 'yes', no: 'no', ...text });
    return typeof answer === 'boolean' ? answer : undefined;
  }

  /** One of a few answers, starting at `chosen` if that is one of them. Nothing when the person cancels. */
  async choose<T>(text: DialogText, choices: readonly DialogChoice<T>[], chosen?: T): Promise<T | undefined> {
    const names = choices.map(({ name }) => name);
    const first = choices.findIndex(({ value }) => value === chosen);
    const answer = await this.#open({ yes: 'confirm', no: 'cancel', ...text }, names, first);
    return typeof answer === 'number' ? choices[answer]?.value : undefined;
  }

  /** A text that must be read; there is nothing to decide. */
  async alert(title: string, message?: string, more?: Pick<DialogText, 'list' | 'params' | 'style'>): Promise<void> {
    await this.#open({ title, yes: 'ok', no: '', ...(message && { message }), ...more });
  }

  /** Blocks the screen while the work runs. */
  async during<T>(work: Promise<T>, text = 'wait'): Promise<T> {
    this.#busy.update((texts) => [...texts, text]);
    try {
      return await work;
    } finally {
      this.#busy.update((texts) => texts.toSpliced(texts.lastIndexOf(text), 1));
    }
  }

  /** The second press of a double click asks the same again before the dialog covers the button: it gets no answer. */
  async #open(text: DialogText, choices: string[] = [], first = -1): Promise<boolean | number | undefined> {
    const question = JSON.stringify([text, choices]);
    if (this.#asked.has(question)) return undefined;
    this.#asked.add(question);
    try {
      const { QuestionComponent } = await import('./question.component');
      // Found late, because the navigation's own notices lead here.
      const navigation = this.#injector.get(Navigation);
      return await navigation.openModal(
        QuestionComponent,
        { text, choices, first },
        { style: `modal-question ${text.style ?? ''}`.trim(), role: 'alertdialog', closeOnOutside: false },
      );
    } finally {
      this.#asked.delete(question);
    }
  }
}
