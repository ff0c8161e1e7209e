import { inject, Injectable } from '@angular/core';
import { foldAccents } from '#core/texts/fold-accents';
import type { DeviceDatabase } from '#core/offline/device-database';
import { DeviceDatabases } from '#core/offline/device-databases.service';
import type { OfflineDocument } from '#core/offline/offline-document';
import { fillProperty, isValidDbId, type Property } from './property';
import type { PropertyListResult } from './property-answers';

/** A property that the installed app keeps on the device. */
export type LocalPropertyDoc = Property & OfflineDocument;

export interface WrittenProperty {
  code: string;
  _id: string;
}

/** The fields that each text search looks into; any other looks into all of them. */
const SEARCHED: Record<string, (property: Property) => string> = {
  code: (property) => `${property.code} ${property.alternative_code}`,
  address: (property) => `${property.address} ${property.address_complement}`,
  neighborhood: (property) => `${property.neighborhood} ${property.city}`,
  city: (property) => property.city,
  building: (property) => property.building_name,
  owner: (property) => property.owners.map((owner) => owner.name).join(' '),
};

/** The properties on the device: those that were opened, and what was written without waiting for the server. */
@Injectable({ providedIn: 'root' })
export class PropertiesDevice {
  readonly #stores = inject(DeviceDatabases);

  get store(): DeviceDatabase<LocalPropertyDoc> {
    return this.#stores.store<LocalPropertyDoc>('properties');
  }

  /** Without a text, everything; the latest first. */
  async list(field = '', text = ''): Promise<PropertyListResult> {
    const stored = (await this.store.all()).filter(
      (property) => property.action !== 'DELETE' && isFound(property, field, text),
    );
    const properties = stored.sort((a, b) => b.last_updated_at - a.last_updated_at);
    return { properties, count: properties.length, cursor: '', database: this.#stores.owner().database, networks: [] };
  }

  async get(id: string): Promise<LocalPropertyDoc> {
    return (await this.store.get(id)) ?? Promise.reject(new Error('not_found'));
  }

  find(dbId: string | number): Promise<LocalPropertyDoc | undefined> {
    return this.store.find('db_id', String(dbId));
  }

  async insert(property: Partial<Property>): Promise<WrittenProperty & { db_id: string }> {
    const { _id: _, _rev, ...record } = fillProperty(property);
    const now = Date.now();
    const stored = await this.store.insert({
      ...record,
      db_id: '0',
      code: '0',
      action: 'POST',
      updated_at: now,
      last_updated_at: now,
    });
    return { _id: stored._id, code: stored.code, db_id: stored.db_id };
  }

  /** Writes the given fields over the stored ones, which may be more than a partial record says. */
  async update({
    _id = '',
    _rev,
    code: _code,
    db_id: _dbId,
    action: _action,
    ...changes
  }: Partial<Property>): Promise<WrittenProperty> {
    const now = Date.now();
    const stored = await this.store.change(_id, (before) => {
      const after = { ...before, ...changes, updated_at: now, last_updated_at: now };
      if (!isValidDbId(before.code)) return { ...after, action: 'POST' };
      // New photos leave the status to the server.
      const { status: _status, ...others } = after;
      return {
        ...(changes.photos?.['photos']?.[0]?.action === 'POST' ? (others as LocalPropertyDoc) : after),
        action: 'PUT',
      };
    });
    return stored ? { code: stored.code, _id: stored._id } : Promise.reject(new Error('not_found'));
  }

  /** Keeps what the server has sent; a change that was written meanwhile stays. */
  async keep(property: Property, replaced?: LocalPropertyDoc): Promise<void> {
    const { _id: _, _rev, action: _action, ...record } = property;
    const copy = { ...record, last_updated_at: Date.now() };
    if (replaced)
      await this.store.change(replaced._id, (stored) =>
        stored._rev === replaced._rev ? { ...copy, _id: stored._id, _rev: stored._rev } : stored,
      );
    else if (!(await this.find(property.db_id))) await this.store.insert(copy);
  }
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
