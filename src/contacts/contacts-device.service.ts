import { inject, Injectable } from '@angular/core';
import { findField } from '#core/fields/custom-field';
import {
  changedKeys,
  changedValues,
  keptBeside,
  mergedFields,
  sentPart,
  valuesBefore,
} from '#core/offline/changed-parts';
import type { DeviceDatabase } from '#core/offline/device-database';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import { isPending, isWaiting, type OfflineDocument } from '#core/offline/offline-document';
import { isRemovable } from '#core/offline/upkeep';
import type { PhoneEntry } from '#core/user/user-profile';
import { type Contact, type ContactSummary, fillContact } from './contact';
import type { ContactKind } from './contact-enums';
import { changedEntries } from './contact-fields';
import { toRow } from './list/contact-key';

/** A contact that the installed app keeps on the device. */
export type LocalContactDoc = Contact & OfflineDocument;

type Keys = Partial<Pick<Contact, '_id' | 'code' | 'db_id'>>;

/** The device's store of contacts: copies of the server's, and changes that wait for their upload. */
@Injectable({ providedIn: 'root' })
export class ContactsDevice {
  readonly #stores = inject(DeviceDatabases);

  /** Leads have a store of their own. */
  store(kind?: string): DeviceDatabase<LocalContactDoc> {
    return this.#stores.store<LocalContactDoc>(kind === 'lead' ? 'leads' : 'contacts');
  }

  async list(kind?: string, fits: (contact: LocalContactDoc) => boolean = () => true): Promise<ContactSummary[]> {
    const stored = await this.store(kind).all();
    return stored
      .filter((contact) => contact.action !== 'DELETE' && fits(contact))
      .map((contact) => ({
        ...toRow(contact),
        phones: contact.phone,
        properties: contact.properties,
        // The server tells the birthday on that day only; a copy may be older.
        birthday: null,
      }));
  }

  /**
   * Looks for the device's key, then the code, then the server's key. The address of a contact without a code has the
   * device's key in its place, so `code` may be one.
   */
  async find({ _id = '', code = '', db_id = '' }: Keys, kind: ContactKind): Promise<LocalContactDoc | undefined> {
    const store = this.store(kind);
    const isOfKind = ({ type }: LocalContactDoc): boolean => (type === 'organization') === (kind === 'organization');
    const own = (_id || code) && (await store.get(_id || code));
    return own || (await store.find('code', code, isOfKind)) || (await store.find('db_id', db_id, isOfKind));
  }

  /** Adds the kind's own tag to those chosen in the form. */
  insert(contact: Partial<Contact>, kind: ContactKind): Promise<LocalContactDoc> {
    const own = kind === 'lead' ? 'lead' : 'contacts';
    const record = { ...fillContact({ ...contact, type: kind }), tags: [...new Set([own, ...(contact.tags ?? [])])] };
    const { _id: _, ...rest } = withSummary(record);
    return this.store(kind).insert({ ...rest, db_id: '0', code: '0', action: 'POST', last_updated_at: Date.now() });
  }

  /**
   * Merges the given fields into the stored contact, and returns it before and after that. Resolves with undefined if the
   * device doesn't have it.
   */
  async update(
    contact: Partial<Contact>,
    kind: ContactKind,
  ): Promise<{ before: LocalContactDoc; updated: LocalContactDoc } | undefined> {
    let before = await this.find(contact, kind);
    if (!before) return undefined;
    const updated = await this.store(kind).change(before._id, (stored) => {
      before = stored;
      return withChanges(stored, contact, kind);
    });
    return updated && { before, updated };
  }

  /** The changes made on this device that the server hasn't accepted yet. */
  async unsent(contact: Keys, kind: ContactKind): Promise<Partial<Contact>> {
    const stored = await this.find(contact, kind);
    return {
      ...(stored?.refused && sentPart(stored.refused)),
      ...(stored && isPending(stored) && sentPart(stored)),
    };
  }

  /** Forgets the edits that the server has refused. */
  async discardRefused({ _id = '' }: Keys, kind: ContactKind): Promise<void> {
    await this.store(kind).change(_id, ({ refused: _, ...kept }) => kept, true);
  }

  /** Contacts that only this device has: they wait for their upload, or the server has refused them. */
  async unknownToServer(kind?: string): Promise<ContactSummary[]> {
    return this.list(kind, ({ db_id }) => db_id === '0');
  }

  /** Marks the contact as deleted. The upload removes it after the server has deleted its own. */
  async markDeleted(contact: Keys, kind: ContactKind): Promise<void> {
    const known = await this.find(contact, kind);
    const marked =
      known &&
      (await this.store(kind).change(
        known._id,
        (stored) => ({ ...stored, action: 'DELETE', last_updated_at: Date.now() }),
        true,
      ));
    if (!marked) throw new Error('not_found');
  }

  /** Removes the copy of a contact that the server has deleted. An upload would create it again. */
  async forget(contact: Keys, kind: ContactKind): Promise<void> {
    const known = await this.find(contact, kind);
    if (known) await this.store(kind).remove(known._id);
  }

  /**
   * Keeps the server's copy, unless the device holds a change that waits for its upload. Edits that the server has refused
   * are kept beside the copy.
   */
  async refresh(contact: Contact, kind: ContactKind): Promise<LocalContactDoc> {
    const store = this.store(kind);
    const known = await this.find({ db_id: contact.db_id }, kind);
    const fresh = { ...fillContact({ ...contact, type: kind }), last_updated_at: Date.now() };
    if (!known) return store.insert(fresh);
    return (
      (await store.change(known._id, (stored) => {
        if (isWaiting(stored)) return stored;
        return { ...fresh, _id: stored._id, _rev: stored._rev, ...keptBeside(stored) };
      })) ?? known
    );
  }

  /** Old copies that can be deleted to free space: the server has them, and nobody has opened them for long. */
  async removable(kind: string, changedUpTo: number): Promise<LocalContactDoc[]> {
    const stored = await this.store(kind).all();
    return stored.filter((contact) => isRemovable(contact, changedUpTo));
  }

  /** Removes a copy, unless it has changed since it was read. */
  async drop({ _id, _rev, type }: LocalContactDoc): Promise<void> {
    await this.store(type).change(_id, (stored) => (stored._rev === _rev ? undefined : stored), true);
  }
}

function withChanges(stored: LocalContactDoc, given: Partial<LocalContactDoc>, type: ContactKind): LocalContactDoc {
  const {
    _id,
    _rev,
    code,
    db_id,
    action: _action,
    last_updated_at,
    sent,
    changed,
    told: _told,
    before: _before,
    refusal,
    refused,
    managers_shared: shares,
    ...fields
  } = given;
  // A form may send a single share. Keep the others that still wait for their upload.
  const kept = stored.managers_shared.filter(({ id }) => !shares?.some((share) => share.id === id));
  const changes: Partial<Contact> = {
    ...fields,
    ...(fields.fields && { fields: mergedFields(stored.fields, fields.fields) }),
    ...(shares && { managers_shared: [...kept, ...shares] }),
    ...changedValues(stored, fields),
  };
  const { refusal: _refusal, ...record } = stored;
  const action = stored.db_id === '0' ? 'POST' : 'PUT';
  const keys = changedKeys(stored, changes);
  const told = Object.entries(changedEntries({ ...record, ...changes })).filter(([key]) => keys.includes(key));
  return withSummary({
    ...record,
    ...changes,
    type,
    changed: keys,
    ...valuesBefore(stored, { ...stored, ...changes, changed: keys }),
    ...(told.length && { told: Object.fromEntries(told) }),
    ...(refused === null && { refused }),
    action,
    last_updated_at: Date.now(),
  });
}

/** Fills the summary fields of lists and details (name, phones, e-mails). For other records the server does this. */
function withSummary<T extends Contact>(contact: T): T {
  const { type, firstname, lastname, fullname } = contact;
  const phones = listIn<PhoneEntry>(contact, 'phone');
  const emails = listIn<string>(contact, 'email');
  return {
    ...contact,
    ...(type !== 'organization' && { fullname: `${firstname} ${lastname}`.trim() || fullname }),
    ...(phones && {
      phone: phones[0] ?? null,
      cellphone: phones.find((phone) => phone.type === 'cellphone') ?? null,
    }),
    ...(emails && { emails, email: emails[0] ?? '' }),
  };
}

function listIn<V>({ fields }: Contact, id: string): V[] | undefined {
  const field = findField(fields, id);
  const values = field && (field.value ?? []);
  return Array.isArray(values) ? (values as V[]) : undefined;
}
