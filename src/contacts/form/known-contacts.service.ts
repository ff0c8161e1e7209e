import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { isEmail } from '#core/validation/validation-rules';
import type { ContactKind } from '../contact-enums';
import { ContactsService } from '../contacts.service';

export type ReachField = 'phone_number' | 'email';

export interface KnownContact {
  db_id: string;
  type: ContactKind;
  /** Missing if the user may not open the contact. */
  name?: string;
  code?: string;
}

/** Shorter texts can't be a whole phone number, so they aren't searched for. */
const SHORTEST_PHONE = 8;

const isComplete = (field: ReachField, value: string): boolean =>
  field === 'email' ? isEmail(value) : value.replace(/\D/g, '').length >= SHORTEST_PHONE;

/**
 * Finds other contacts with the phones and e-mail addresses typed into a form. Answers are stored by question, so late
 * ones do no harm.
 */
@Injectable()
export class KnownContacts {
  readonly #contacts = inject(ContactsService);
  readonly #platform = inject(PlatformService);
  readonly #found = signal<ReadonlyMap<string, KnownContact | undefined>>(new Map());

  async checkIfContactExist(field: ReachField, typed: string, except: string): Promise<void> {
    const value = typed.trim();
    const question = `${field}:${value}`;
    if (!isComplete(field, value) || this.#found().has(question)) return;
    if (!(await firstValueFrom(this.#platform.hasConnection()))) return;
    const { contact } = await firstValueFrom(this.#contacts.contactExists(field, value, except));
    this.#found.update((found) => new Map(found).set(question, contact));
  }

  /** The other contacts with one of the values, without repetition. */
  among(field: ReachField, values: readonly string[]): KnownContact[] {
    const found = values.flatMap((value) => this.#found().get(`${field}:${value.trim()}`) ?? []);
    return found.filter((contact, i) => found.findIndex((other) => other.db_id === contact.db_id) === i);
  }
}
