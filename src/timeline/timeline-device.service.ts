/*
 * Records writes of notes as rows of the `timelines` store, each with the action that its upload
 * still has to carry out. Updates and deletes first look for the note's existing row and edit it
 * in place, so that successive edits end up in one row. A note without a row gets a new one.
 * Reading the notes of a record also removes uploaded rows that are no longer fresh.
 */
import { inject, Injectable } from '@angular/core';
import type { DeviceDatabase } from '#core/offline/device-database';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import type { OfflineAction } from '#core/offline/offline-document';
import { CurrentUserService } from '#core/user/current-user.service';
import { type DeviceNote, isFresh } from './device-notes';
import type { TimelineItem } from './timeline-item';
import type { NoteChanges, TimelineNote } from './timeline-note';

type NoteKeys = Pick<TimelineItem, 'db_id' | '_id'>;

/** The notes that the installed app stores until they are uploaded. */
@Injectable({ providedIn: 'root' })
export class TimelineDevice {
  readonly #stores = inject(DeviceDatabases);
  readonly #users = inject(CurrentUserService);

  /** The notes of a record, or of one of its deals. Deletes uploaded notes that the server's replies contain by now. */
  async notesOf(parentId: string, dealId = ''): Promise<DeviceNote[]> {
    // Reads the rows of all records, so the cleanup below isn't limited to `parentId`.
    const notes = await this.#store().all();
    const taken = notes.filter((note) => note.action === 'OK' && !isFresh(note, Date.now()));
    await Promise.all(taken.map((note) => this.#store().remove(note._id)));
    // `notes` was read before the removal, so the removed rows must be left out here too.
    return notes.filter(
      (note) =>
        !taken.includes(note) &&
        note.details.parent_id === parentId &&
        (!dealId || note.details.links_timeline.some((link) => link.link_id === dealId)),
    );
  }

  get(id: string): Promise<DeviceNote | undefined> {
    return this.#store().get(id);
  }

  insert(note: TimelineNote): Promise<DeviceNote> {
    return this.#insert(note, 'POST', '0');
  }

  async update({ details, ...keys }: NoteKeys & { details: TimelineNote }, changes: NoteChanges): Promise<void> {
    const changed = await this.#change(keys, (stored) => ({
      ...stored,
      details: { ...stored.details, ...changes },
      // A note that isn't uploaded yet is still uploaded whole.
      ...((stored.told || stored.action === 'OK') && { told: { ...stored.told, ...changes } }),
      action: stored.db_id === '0' ? 'POST' : 'PUT',
      last_updated_at: Date.now(),
    }));
    // Without a row, the whole note is stored for display, while `told` holds just the changes.
    if (!changed) await this.#insert({ ...details, ...changes }, 'PUT', keys.db_id, changes);
  }

  async delete(keys: NoteKeys, note: TimelineNote): Promise<void> {
    const changed = await this.#change(keys, (stored) => ({
      ...stored,
      action: 'DELETE',
      last_updated_at: Date.now(),
    }));
    // The details are needed even for a delete, because `notesOf` finds rows by the `parent_id` in
    // them.
    if (!changed) await this.#insert(note, 'DELETE', keys.db_id);
  }

  async #change({ _id, db_id }: NoteKeys, edit: (stored: DeviceNote) => DeviceNote): Promise<DeviceNote | undefined> {
    const store = this.#store();
    // The `_id` goes first because notes that aren't uploaded yet share the `db_id` "0".
    const known = (_id && (await store.get(_id))) || (await store.find('db_id', db_id));
    // Gives undefined if there is no row, which tells the callers to insert one.
    return known && store.change(known._id, edit);
  }

  #insert(note: TimelineNote, action: OfflineAction, db_id: string, told?: NoteChanges): Promise<DeviceNote> {
    const _id = crypto.randomUUID();
    const author = this.#users.user()?.profile.fullname ?? '';
    const now = Date.now();
    const details = { ...note, _id };
    return this.#store().insert({
      _id,
      details,
      ...(told && { told }),
      author,
      created_at: new Date(now).toISOString(),
      action,
      db_id,
      code: '0',
      last_updated_at: now,
    });
  }

  #store(): DeviceDatabase<DeviceNote> {
    return this.#stores.store<DeviceNote>('timelines');
  }
}
