import { Injectable, signal } from '@angular/core';
import { keepTyped } from '#widgets/forms/keep-typed';
import type { MailDraft } from '../compose/mail-draft';
import type { MailWriterComponent } from '../compose/mail-writer.component';

/** The unsent answers of a screen, by the key of their e-mail. */
@Injectable()
export class AnswerDrafts {
  /** The editor of the open answer. Set by the view. */
  writer = (): Pick<MailWriterComponent, 'draft' | 'sending'> | undefined => undefined;
  readonly #drafts = signal<Readonly<Record<string, MailDraft | undefined>>>({});

  constructor() {
    keepTyped({
      isChanged: () => Object.values(this.#drafts()).some((draft) => draft?.isChanged()),
      isSaving: () => this.isSending(),
      draft: () => this.writer()?.draft(),
    });
  }

  isSending(): boolean {
    return !!this.writer()?.sending();
  }

  of(key: string): MailDraft | undefined {
    return this.#drafts()[key];
  }

  set(key: string, draft: MailDraft | undefined): void {
    this.#drafts.update((drafts) => ({ ...drafts, [key]: draft }));
  }
}
