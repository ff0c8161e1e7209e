import { inject, Injectable, Injector, signal } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';

export interface DialogText {
  /** Translation keys, or plain texts. */
  title: string;
  message?: string;
  params?: object;
  yes?: string;
  no?: string;
  /** What it does can't be undone. */
  danger?: boolean;
}

/** Questions that must be answered before anything else goes on, and the sign that something is under way. */
@Injectable({ providedIn: 'root' })
export class Dialogs {
  readonly #injector = inject(Injector);
  readonly #busy = signal<readonly string[]>([]);
  /** The text of the last thing that is still under way. */
  readonly busy = this.#busy.asReadonly();

  async confirm(text: DialogText): Promise<boolean> {
    return (await this.#open({ yes: 'yes', no: 'no', ...text })) === true;
  }

  /** A text that must be read; there is nothing to decide. */
  async alert(title: string, message?: string): Promise<void> {
    await this.#open({ title, yes: 'ok', no: '', ...(message && { message }) });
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

  async #open(text: DialogText): Promise<boolean | undefined> {
    const { QuestionComponent } = await import('./question.component');
    // Found late, because the navigation's own notices lead here.
    const navigation = this.#injector.get(Navigation);
    return navigation.openModal(
      QuestionComponent,
      { text },
      { style: 'modal-question', role: 'alertdialog', closeOnOutside: false },
    );
  }
}
