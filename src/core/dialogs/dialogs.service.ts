import { inject, Injectable, Injector, signal } from '@angular/core';
import type { PriceLine } from '#core/money/price-list.component';
import { Navigation } from '#core/navigation/navigation.service';

export interface DialogText {
  /** A translation key or plain text, like `message`. */
  title: string;
  message?: string;
  /** Shown below the message without translation, such as names of files. */
  list?: readonly string[];
  /** What the user will pay after confirming. */
  amounts?: readonly PriceLine[];
  /** CSS classes of the dialog. */
  style?: string;
  params?: object;
  yes?: string;
  no?: string;
  /** Puts "yes" before "no". */
  yesFirst?: boolean;
  /** Marks an action that can't be undone. */
  danger?: boolean;
}

export interface DialogChoice<T> {
  value: T;
  /** A translation key or plain text. */
  name: string;
}

/** Covers the screen while work is running. */
interface Cover {
  text: string;
  /** A tap removes it, and the work goes on. */
  closes: boolean;
}

/** Confirmations, alerts, choices, and the overlay that shows that work is running. */
@Injectable({ providedIn: 'root' })
export class Dialogs {
  readonly #injector = inject(Injector);
  readonly #busy = signal<readonly Cover[]>([]);
  readonly #asked = new Set<string>();
  /** One for each running work, the latest last. */
  readonly busy = this.#busy.asReadonly();

  async confirm(text: DialogText): Promise<boolean> {
    return (await this.#open({ yes: 'yes', no: 'no', ...text })) === true;
  }

  /** Ask this before deleting something for good. */
  confirmDeletion(text: DialogText): Promise<boolean> {
    return this.confirm({ yes: 'delete', no: 'cancel', danger: true, ...text });
  }

  /**
   * For questions where "no" also does something, so the dialog has a button to close it. Undefined if the user closes it
   * without an answer.
   */
  async ask(text: DialogText): Promise<boolean | undefined> {
    const answer = await this.#open({ yes: 'yes', no: 'no', ...text }, { closes: true });
    return typeof answer === 'boolean' ? answer : undefined;
  }

  /** Lets the user choose one of a few answers. `chosen` is selected at first. Undefined if the user cancels. */
  async choose<T>(text: DialogText, choices: readonly DialogChoice<T>[], chosen?: T): Promise<T | undefined> {
    const names = choices.map(({ name }) => name);
    const first = choices.flatMap(({ value }, index) => (value === chosen ? [index] : []));
    const answer = await this.#open({ yes: 'confirm', no: 'cancel', ...text }, { choices: names, first });
    return Array.isArray(answer) ? choices[answer[0]!]?.value : undefined;
  }

  /** Lets the user check any number of answers. Undefined if the user cancels. */
  async chooseSeveral<T>(
    text: DialogText,
    choices: readonly DialogChoice<T>[],
    chosen: readonly T[],
  ): Promise<T[] | undefined> {
    const names = choices.map(({ name }) => name);
    const first = choices.flatMap(({ value }, index) => (chosen.includes(value) ? [index] : []));
    const more = { choices: names, first, several: true };
    const answer = await this.#open({ yes: 'ok', no: 'cancel', ...text }, more);
    return Array.isArray(answer) ? answer.map((index) => choices[index]!.value) : undefined;
  }

  /** Shows a text with only an "OK" button. */
  async alert(title: string, message?: string, more?: Pick<DialogText, 'list' | 'params' | 'style'>): Promise<void> {
    await this.#open({ title, yes: 'ok', no: '', ...(message && { message }), ...more });
  }

  /** Blocks the screen until the work has ended, or with `closes` until the user taps it. */
  async during<T>(work: Promise<T>, text = 'wait', closes = false): Promise<T> {
    const cover = { text, closes };
    this.#busy.update((covers) => [...covers, cover]);
    try {
      return await work;
    } finally {
      this.uncover(cover);
    }
  }

  uncover(cover: Cover): void {
    this.#busy.update((covers) => covers.filter((one) => one !== cover));
  }

  /**
   * A double click can ask the same question twice before the dialog covers the button. The second one gets undefined.
   */
  async #open(
    text: DialogText,
    more: { choices?: string[]; first?: number[]; several?: boolean; closes?: boolean } = {},
  ): Promise<boolean | readonly number[] | undefined> {
    const question = JSON.stringify([text, more]);
    if (this.#asked.has(question)) return undefined;
    this.#asked.add(question);
    try {
      const { QuestionComponent } = await import('./question.component');
      // Injecting it above would be a circle: Navigation uses this service for its own notices.
      const navigation = this.#injector.get(Navigation);
      return await navigation.openModal(
        QuestionComponent,
        { text, ...more },
        { style: `modal-question ${text.style ?? ''}`.trim(), role: 'alertdialog', closeOnOutside: false },
      );
    } finally {
      this.#asked.delete(question);
    }
  }
}
