import type { HttpResponse } from '@angular/common/http';
import { type DestroyRef, inject, Injectable } from '@angular/core';
import { defer, type Observable, tap } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { Identity } from '#platform/identity/identity';
import { EDITION_HEADER, KEY_HEADER } from './idempotency';

/** A write that has failed, though the server may have taken it. */
interface Unsettled {
  address: string;
  draft: unknown;
  key: string;
  /** What has been sent under the key; the place of a body among them is its edition. */
  bodies: string[];
}

export interface FormState {
  isChanged: () => boolean;
  isSaving: () => boolean;
  /** Which one is on the screen, where a form keeps several: only its own later tries are the same write. */
  draft?: (() => unknown) | undefined;
}

interface OpenForm extends FormState {
  unsettled: readonly Unsettled[];
  /** How many of its writes are on their way. */
  sending: number;
  /** Who was signed in when it opened. */
  uid: string | undefined;
}

/** Milliseconds: these notices come as the form goes, and must be read. */
const LONG = { duration: 15_000 };

/**
 * Gives every write an idempotency key, and the same one to another try, so that a lost reply never makes a second
 * record. Another try is the same write once more, or whatever the open form sends to the address that failed it.
 */
@Injectable({ providedIn: 'root' })
export class FormWrites {
  readonly #notices = inject(NoticeService);
  readonly #identity = inject(Identity, { optional: true });
  #forms: OpenForm[] = [];
  #last?: Unsettled;

  /** Tells of a form for as long as it is open; `keepTyped` does so. */
  follow(state: FormState, life: DestroyRef): void {
    const form: OpenForm = { ...state, unsettled: [], sending: 0, uid: this.#identity?.currentUser?.uid };
    this.#forms.push(form);
    life.onDestroy(() => {
      this.#forms = this.#forms.filter((other) => other !== form);
      // What is on its way may still arrive.
      if (!form.sending) this.#tellIfSessionEnded(form);
    });
  }

  /** Whether an open form holds what isn't saved yet. */
  holdsText(): boolean {
    return this.isSaving() || this.#forms.some((form) => form.isChanged());
  }

  isSaving(): boolean {
    return this.#forms.some((form) => form.isSaving());
  }

  send<T>(
    address: string,
    body: string | FormData,
    post: (headers: Record<string, string>) => Observable<HttpResponse<T>>,
  ): Observable<HttpResponse<T>> {
    return defer(() => {
      const form = this.#forms.at(-1);
      const text = typeof body === 'string' ? body : describe(body);
      const write = this.#take(form, address, text);
      if (!write.bodies.includes(text)) write.bodies.push(text);
      const edition = String(write.bodies.indexOf(text));
      if (form) form.sending++;
      return post({ [KEY_HEADER]: write.key, [EDITION_HEADER]: edition }).pipe(
        tap({
          next: ({ headers }) => {
            if ((headers.get(EDITION_HEADER) ?? edition) !== edition) this.#notices.error('saved_at_first_try', LONG);
          },
          error: () => this.#failed(form, write),
          finalize: () => form && form.sending--,
        }),
      );
    });
  }

  #take(form: OpenForm | undefined, address: string, body: string): Unsettled {
    const last = this.#last?.address === address && this.#last.bodies.includes(body) ? this.#last : undefined;
    const draft = form?.draft?.();
    const own = form?.unsettled.find((write) => write.address === address && write.draft === draft);
    if (form) form.unsettled = form.unsettled.filter((write) => write !== own);
    this.#last = undefined;
    return { ...(own ?? last ?? { address, key: crypto.randomUUID(), bodies: [] }), draft };
  }

  #failed(form: OpenForm | undefined, write: Unsettled): void {
    this.#last = write;
    if (!form) return;
    if (form.isSaving()) form.unsettled = [...form.unsettled, write];
    this.#tellIfSessionEnded(form);
  }

  /** A form goes with the session, so it can't tell by itself. */
  #tellIfSessionEnded(form: OpenForm): void {
    const ended = form.uid !== this.#identity?.currentUser?.uid;
    if (ended && (form.isSaving() || form.isChanged())) this.#notices.error('not_saved_session_ended', LONG);
  }
}

function describe(form: FormData): string {
  const parts: unknown[] = [];
  form.forEach((value, name) => parts.push(name, typeof value === 'string' ? value : [value.name, value.size]));
  return JSON.stringify(parts);
}
