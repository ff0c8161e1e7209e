import { inject, Injectable } from '@angular/core';
import { firstValueFrom, of, timeout } from 'rxjs';
import { changedPart } from '#core/offline/changed-parts';
import { SyncService } from '#core/offline/sync.service';
import { AddressService } from '#core/places/address.service';
import { failureKey, type RequestError } from '#core/requests/request-error';
import { HomeHolders } from '../inputs/home-holders.service';
import { PropertiesService } from '../properties.service';
import type { Property } from '../property';
import { updateErrorKey } from '../property-refusals';
import { buildPropertyToSave } from './property-changes';

/** Saves without a position if looking it up takes longer. */
const PATIENCE = 3000;

/** Saves the form's property and returns the stored record. Fails with a translation key. */
@Injectable({ providedIn: 'root' })
export class PropertySaver {
  readonly #properties = inject(PropertiesService);
  readonly #addresses = inject(AddressService);
  readonly #holders = inject(HomeHolders);
  readonly #sync = inject(SyncService);

  async insertProperty(edited: Property): Promise<Property> {
    const property = buildPropertyToSave(await this.#placed(edited));
    const keys = await firstValueFrom(this.#properties.insertProperty(property));
    return this.#kept({ ...property, ...keys });
  }

  async updateProperty(edited: Property, before: Property): Promise<Property> {
    const property = buildPropertyToSave(await this.#placed(edited));
    const { _id, db_id, code } = before;
    const changes = { ...changedPart(property, before), db_id, code, ...(_id && { _id }) };
    const keys = await firstValueFrom(this.#properties.updateProperty(changes)).catch((error: Partial<RequestError>) =>
      Promise.reject(this.#holders.tell(error) ?? failureKey(error, updateErrorKey(error.message))),
    );
    return this.#kept({ ...property, ...keys });
  }

  async #placed(property: Property): Promise<Property> {
    if ((property.latitude && property.longitude) || property.withheld?.address) return property;
    const found = this.#addresses.getGeolocation(property).pipe(timeout({ first: PATIENCE, with: () => of(null) }));
    const position = await firstValueFrom(found);
    return position ? { ...property, latitude: position.latitude, longitude: position.longitude } : property;
  }

  /** Reads the record again, because the server adds the building, the listing broker and the keys of copied photos. */
  async #kept(saved: Property): Promise<Property> {
    const { _id, code, db_id, member_database } = saved;
    const kept = await firstValueFrom(this.#properties.getProperty(_id, code, db_id, '', member_database ?? '')).then(
      ({ property }) => property,
      () => saved,
    );
    this.#sync.dataSync();
    return kept;
  }
}
