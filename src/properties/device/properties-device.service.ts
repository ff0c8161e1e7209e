import { inject, Injectable } from '@angular/core';
import { foldAccents } from '#core/texts/fold-accents';
import { changedKeys, changedValues, mergedFields, valuesBefore } from '#core/offline/changed-parts';
import type { DeviceDatabase } from '#core/offline/device-database';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import type { OfflineDocument } from '#core/offline/offline-document';
import { isRemovable } from '#core/offline/upkeep';
import { fillProperty, isValidDbId, type Property, type SentProperty } from '../property';
import type { PropertyListResult } from '../property-answers';
import { type MediaChanges, toldMedia, withoutToldMedia } from './told-media';

/** A property stored on the device by the installed app. */
export type LocalPropertyDoc = Property &
  OfflineDocument &
  Pick<SentProperty, 'field_values'> & { told?: MediaChanges };

export interface WrittenProperty {
  code: string;
  _id: string;
}

/** The text that a search in one field compares. Other searches compare all of them. */
const SEARCHED: Record<string, (property: Property) => string> = {
  code: (property) => `${property.code} ${property.alternative_code}`,
  address: (property) => `${property.address} ${property.address_complement}`,
  neighborhood: (property) => `${property.neighborhood} ${property.city}`,
  city: (property) => property.city,
  building: (property) => property.building_name,
  owner: (property) => property.owners.map((owner) => owner.name).join(' '),
};

/** The device's copies of properties: those that were opened, and those with changes to upload. */
@Injectable({ providedIn: 'root' })
export class PropertiesDevice {
  readonly #stores = inject(DeviceDatabases);

  get store(): DeviceDatabase<LocalPropertyDoc> {
    return this.#stores.store<LocalPropertyDoc>('properties');
  }

  /** The stored properties that match the text, or all of them; the latest first. */
  async list(field = '', text = ''): Promise<PropertyListResult> {
    const stored = (await this.store.all()).filter(
      (property) => property.action !== 'DELETE' && isFound(property, field, text),
    );
    const properties = stored.sort((a, b) => b.last_updated_at - a.last_updated_at);
    const { database } = this.#stores.owner();
    return { properties, count: properties.length, cursor: '', database, networks: [], fromDevice: true };
  }

  async get(id: string): Promise<LocalPropertyDoc> {
    return (await this.store.get(id)) ?? Promise.reject(new Error('not_found'));
  }

  find(dbId: string | number): Promise<LocalPropertyDoc | undefined> {
    return this.store.find('db_id', String(dbId));
  }

  /** Links and addresses name properties by their code. */
  findByCode(code: string): Promise<LocalPropertyDoc | undefined> {
    return this.store.find('code', code);
  }

  async insert(property: Partial<Property>): Promise<WrittenProperty & { db_id: string }> {
    const now = Date.now();
    const stored = await this.store.insert({
      ...fillProperty(writtenPart(property)),
      db_id: '0',
      code: '0',
      action: 'POST',
      updated_at: now,
      last_updated_at: now,
    });
    return { _id: stored._id, code: stored.code, db_id: stored.db_id };
  }

  /**
   * Merges the given fields into the stored record. Photos and links must be complete lists; `told` has their changes for
   * the server.
   */
  async update(property: Partial<Property>, told?: MediaChanges): Promise<WrittenProperty> {
    const stored = await this.store.change(property._id ?? '', (before) => ({
      ...withChanges(before, writtenPart(property), told),
      ...(property.refused === null && { refused: null }),
    }));
    return stored ? { code: stored.code, _id: stored._id } : Promise.reject(new Error('not_found'));
  }

  /** Forgets the edits that the server has refused. */
  async discardRefused(id: string): Promise<void> {
    await this.store.change(id, ({ refused: _, ...kept }) => kept, true);
  }

  /** Removes the copy of a property that the server has deleted. */
  async forget(dbId: string): Promise<void> {
    const known = await this.find(dbId);
    if (known) await this.store.remove(known._id);
  }

  /** Deletes copies that haven't been used since the given time, except for those in `spared`. */
  async dropOld(changedUpTo: number, spared: ReadonlySet<string>): Promise<void> {
    const old = (await this.store.all()).filter((copy) => isRemovable(copy, changedUpTo) && !spared.has(copy._id));
    for (const { _id, _rev } of old)
      await this.store.change(_id, (stored) => (stored._rev === _rev ? undefined : stored), true);
  }

  /** Stores a record from the server, but never over a change that still has to be uploaded. */
  async keep(property: Property, replaced?: LocalPropertyDoc): Promise<void> {
    // A partner's property may have the same key as one of the agency's own.
    if (property.network) return;
    const { _id: _, _rev, action: _action, ...record } = property;
    const copy = { ...record, last_updated_at: Date.now() };
    if (replaced)
      await this.store.change(replaced._id, (stored) =>
        stored._rev === replaced._rev ? { ...copy, _id: stored._id, _rev: stored._rev } : stored,
      );
    else if (!(await this.find(property.db_id))) await this.store.insert(copy);
  }
}

/** Removes the keys and the fields that the device adds to its copies. */
function writtenPart(given: Partial<LocalPropertyDoc>): Partial<Property> {
  const {
    _id,
    _rev,
    code,
    db_id,
    action,
    updated_at,
    last_updated_at,
    sent,
    changed,
    told,
    before,
    refusal,
    refused,
    field_values,
    ...written
  } = given;
  return written;
}

function withChanges(
  stored: LocalPropertyDoc,
  written: Partial<Property>,
  mediaChanges?: MediaChanges,
): LocalPropertyDoc {
  const fields = written.fields ? mergedFields(stored.fields, written.fields) : stored.fields;
  const changes = { ...written, fields, ...changedValues(stored, written) };
  const { refusal: _, ...record } = stored;
  const told = mediaChanges && toldMedia(stored, mediaChanges);
  const all = changedKeys(stored, changes);
  const keys = told ? withoutToldMedia(stored, all) : all;
  const now = Date.now();
  return {
    ...record,
    ...changes,
    changed: keys,
    ...valuesBefore(stored, { ...stored, ...changes, changed: keys }),
    ...(told && { told }),
    action: isValidDbId(stored.db_id) ? 'PUT' : 'POST',
    updated_at: now,
    last_updated_at: now,
  };
}

function isFound(property: Property, field: string, text: string): boolean {
  const read =
    SEARCHED[field] ??
    ((one: Property) =>
      Object.values(SEARCHED)
        .map((part) => part(one))
        .join(' '));
  const words = foldAccents(read(property)).split(/[\s,]+/);
  return foldAccents(text)
    .split(/[\s,]+/)
    .every((wanted) => words.some((word) => word.startsWith(wanted)));
}
