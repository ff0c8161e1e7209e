import { computed, inject, signal, type WritableSignal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { firstValueFrom, type Observable } from 'rxjs';
import { Dialogs, type DialogText } from '#core/dialogs/dialogs.service';
import { NoticeService } from '#core/notices/notice.service';
import { SaveAttempts } from '#widgets/forms/save-attempts';

/** The saving and deleting that the forms of webhooks and of applications share. To be made in a constructor. */
export class SmallForm<T> {
  readonly attempts: SaveAttempts<T>;
  readonly working = signal(false);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #record: WritableSignal<T>;
  readonly #stored = signal('');
  readonly isChanged = computed(() => JSON.stringify(this.#record()) !== this.#stored());

  constructor(fields: FieldTree<T>, formId: string) {
    this.#record = fields().value as WritableSignal<T>;
    this.attempts = new SaveAttempts(fields, formId);
  }

  /** The record as the server has it. */
  start(record: T): void {
    this.#record.set(record);
    this.#stored.set(JSON.stringify(record));
  }

  /** The server's answer; nothing when a field is wrong or the server refuses, which the form then shows. */
  async save<R>(write: () => Observable<R>, failure: string): Promise<R | undefined> {
    return this.attempts.check() ? this.#send(write, () => this.attempts.refuse(failure)) : undefined;
  }

  async delete<R>(question: DialogText, write: () => Observable<R>, failure: string): Promise<R | undefined> {
    if (!(await this.#dialogs.confirm({ yes: 'delete', no: 'cancel', danger: true, ...question }))) return undefined;
    return this.#send(write, () => this.#notices.error(failure));
  }

  async #send<R>(write: () => Observable<R>, failed: () => void): Promise<R | undefined> {
    if (this.working()) return undefined;
    this.working.set(true);
    try {
      return await firstValueFrom(write());
    } catch {
      failed();
      return undefined;
    } finally {
      this.working.set(false);
    }
  }
}
