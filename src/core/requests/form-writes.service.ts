import type { HttpHeaders, HttpResponse } from '@angular/common/http';
import { type DestroyRef, inject, Injectable } from '@angular/core';
import { defer, type Observable, tap } from 'rxjs';
import { readChoice, textChoice, writeChoice } from '#core/choices/local-choices';
import { NoticeService } from '#core/notices/notice.service';
import { Identity } from '#platform/identity/identity';
import { EDITION_HEADER, KEY_HEADER, SUPPORT_HEADER } from './idempotency';
import { addresseeOf } from './public-paths';

/** A failed write that the server may have stored nevertheless. */
interface Unsettled {
  address: string;
  draft: unknown;
  key: string;
  /** All bodies that were sent with this key. The index of a body is its edition. */
  bodies: string[];
}

export interface FormState {
  isChanged: () => boolean;
  isSaving: () => boolean;
  /**
   * The draft on the screen, for forms with several drafts. A retry counts as the same write only if the draft is the
   * same.
   */
  draft?: (() => unknown) | undefined;
}

interface OpenForm extends FormState {
  unsettled: readonly Unsettled[];
  /** Number of writes without a reply so far. */
  sending: number;
  /** The user who was signed in when the form opened. */
  uid: string | undefined;
}

/** In milliseconds: the form closes at the same time, so the user needs more time to read. */
const LONG = { duration: 15_000 };

/** Stored on the device, so that the first write after a start has a key, too. */
const keySupport = textChoice('idempotency_key_support', 'device');

/**
 * Adds an idempotency key to every write, if the services support this. A retry has the same key, so that the server
 * doesn't create a second record after a lost reply. A write is a retry if it has the same body, or if the same open
 * form sends it to the address that failed.
 */
@Injectable({ providedIn: 'root' })
export class FormWrites {
  readonly #notices = inject(NoticeService);
  readonly #identity = inject(Identity, { optional: true });
  #forms: OpenForm[] = [];
  #last?: Unsettled;
  #keySupport = readChoice(keySupport) ?? '';

  /** Registers an open form. `keepTyped` calls this. */
  follow(state: FormState, life: DestroyRef): void {
    const form: OpenForm = { ...state, unsettled: [], sending: 0, uid: this.#identity?.currentUser?.uid };
    this.#forms.push(form);
    life.onDestroy(() => {
      this.#forms = this.#forms.filter((other) => other !== form);
      // If a write is still running, wait for its result.
      if (!form.sending) this.#tellIfSessionEnded(form);
    });
  }

  /** Whether any open form has unsaved changes. */
  holdsText(): boolean {
    return this.#forms.some((form) => form.isSaving() || form.isChanged());
  }

  /** Learns from the reply to a read whether the services support idempotency keys. */
  learnSupport(address: string, headers: HttpHeaders): void {
    if (addresseeOf(address) !== 'signed-in') return;
    const support = headers.get(SUPPORT_HEADER) ?? '';
    if (support === this.#keySupport) return;
    this.#keySupport = support;
    try {
      writeChoice(keySupport, support);
    } catch {
      // The device is full. The next start learns it from its first read.
    }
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
      return post(this.#keySupport ? { [KEY_HEADER]: write.key, [EDITION_HEADER]: edition } : {}).pipe(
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

  /** The end of the session closes the form, so the notice comes from here. */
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
