import { Injectable, signal } from '@angular/core';
import { keepTyped } from '#widgets/forms/keep-typed';
import type { MailDraft } from '../compose/mail-draft';

/** The answers that have been begun on a screen, each under the key of its e-mail. */
@Injectable()
export class AnswerDrafts {
  /** The view that shows an answer tells. */
  isSending = (): boolean => false;
  readonly #drafts = signal<Readonly<Record<string, MailDraft | undefined>>>({});

  constructor() {
    keepTyped({
      isChanged: () => Object.values(this.#drafts()).some((draft) => draft?.isChanged()),
      isSaving: () => this.isSending(),
    });
  }

  of(key: string): MailDraft | undefined {
    return this.#drafts()[key];
  }

  set(key: string, draft: MailDraft | undefined): void {
    this.#drafts.update((drafts) => ({ ...drafts, [key]: draft }));
  }
}
