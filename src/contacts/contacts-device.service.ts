import { inject, Injectable } from '@angular/core';
import type { DeviceDatabase } from '#core/offline/device-database';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import { isPending, type OfflineDocument } from '#core/offline/offline-document';
import { type Contact, type ContactSummary, fillContact } from './contact';
import type { ContactKind } from './contact-enums';

/** A contact that the installed app keeps on the device. */
export type StoredContact = Contact & OfflineDocument;

/** The contacts on the device: copies of the server's, and what was written without waiting for it. */
@Injectable({ providedIn: 'root' })
export class ContactsDevice {
  readonly #stores = inject(DeviceDatabases);

  /** Leads have a store of their own. */
  store(kind?: string): DeviceDatabase<StoredContact> {
    return this.#stores.store<StoredContact>(kind === 'lead' ? 'leads' : 'contacts');
  }

  async list(kind?: string): Promise<ContactSummary[]> {
    const stored = await this.store(kind).all();
    return stored.filter((contact) => contact.action !== 'DELETE').map(toRow);
  }

  /** Tags that the form has chosen stay beside the kind's own. */
  insert(contact: Partial<Contact>, kind: ContactKind): Promise<StoredContact> {
    const own = kind === 'lead' ? 'lead' : 'contacts';
    const record = { ...fillContact({ ...contact, type: kind }), tags: [...new Set([own, ...(contact.tags ?? [])])] };
    const { _id: _, ...rest } = record;
    return this.store(kind).insert({ ...rest, db_id: '0', code: '0', action: 'POST', last_updated_at: Date.now() });
  }

  /**
   * Merges the given fields into the stored contact, which may hold more than a partial record says.
   * Nothing comes back for a contact that the device doesn't have.
   */
  async update(contact: Partial<Contact>, kind: ContactKind): Promise<StoredContact | undefined> {
    const store = this.store(kind);
    const id = contact._id ?? (await store.find('db_id', contact.db_id ?? ''))?._id;
    if (!id) return undefined;
    const { _id, _rev, code, db_id, action, last_updated_at, ...changes } = contact;
    return store.change(id, (stored) => ({
      ...stored,
      ...changes,
      type: kind,
      action: stored.db_id === '0' ? 'POST' : 'PUT',
      last_updated_at: Date.now(),
    }));
  }

  /** Marks the contact; it goes once the server has deleted its own. */
  async markDeleted({ _id, code }: Partial<Contact>, kind: ContactKind): Promise<void> {
    const id = _id ?? (await this.store(kind).find('code', code ?? ''))?._id;
    const marked = id && (await this.store(kind).change(id, (stored) => ({ ...stored, action: 'DELETE', last_updated_at: Date.now() })));
    if (!marked) throw new Error('not_found');
  }

  /** The server has deleted the contact, so that its copy here would only come back. */
  async forget({ _id, db_id }: Partial<Contact>, kind: ContactKind): Promise<void> {
    const id = _id ?? (await this.store(kind).find('db_id', db_id ?? ''))?._id;
    if (id) await this.store(kind).remove(id);
  }

  /** Keeps the server's copy, unless the device holds a change that the server hasn't taken. */
  async refresh(contact: Contact, kind: ContactKind): Promise<StoredContact> {
    const store = this.store(kind);
    const known = await store.find('db_id', contact.db_id);
    const fresh = { ...fillContact({ ...contact, type: kind }), last_updated_at: Date.now() };
    if (!known) return store.insert(fresh);
    return (await store.change(known._id, (stored) => (isPending(stored) ? stored : { ...fresh, _id: stored._id, _rev: stored._rev }))) ?? known;
  }

  /** Copies that may make room: what the server has and nobody has looked at for long. */
  async removable(kind: string, changedUpTo: number): Promise<StoredContact[]> {
    const stored = await this.store(kind).all();
    return stored.filter((contact) => !isPending(contact) && (contact.last_updated_at ?? 0) <= changedUpTo);
  }
}

function toRow(contact: StoredContact): ContactSummary {
  const { _id, code, db_id, type, active, favorite, profile_image_url, phone, emails, birthday, tags, fullname, name, private: isPrivate } = contact;
  return { _id, code, db_id, type, active, favorite, private: isPrivate, name: fullname || name, profile_image_url, phone, emails, birthday, tags };
}
