/*
 * Turns the edited record into a request and returns the record as it is stored. Both ways first
 * settle the map position and remove empty rows. An insert sends the whole record, whereas an
 * update sends the changed parts and merges them with what a colleague may have saved since the
 * form was opened. After a successful save the device's data is synchronized.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, firstValueFrom, map, type Observable, of, throwError, timeout } from 'rxjs';
import { mergedEdits } from '#core/fields/merged-edits';
import { Merging } from '#core/notices/merging.service';
import { changedPart } from '#core/offline/changed-parts';
import { SyncService } from '#core/offline/sync.service';
import { AddressService } from '#core/places/address.service';
import { failureKey, RequestError } from '#core/requests/request-error';
import { differ } from '#core/utils/differ';
import type { Clash } from '#core/utils/merged-lines';
import type { Position } from '#platform/maps/maps';
import { HomeHolders } from '../inputs/home-holders.service';
import { PropertiesService } from '../properties.service';
import { ownersPercentageIsValid } from '../owner-shares';
import { fillProperty, type Property } from '../property';
import { updateErrorKey } from '../property-refusals';
import { buildPropertyToSave } from './property-changes';
import type { PricedField } from './site-texts/automatic-texts';
import { SiteWords } from './site-texts/site-words.service';

/** Saves without a position if looking it up takes longer. */
const PATIENCE = 3000;

/**
 * These two pick just the fields to compare, so that `differ` ignores all others.
 */
const streetOf = ({ address, city }: Property): object => ({ address, city });
const positionOf = ({ latitude, longitude }: Position): Position => ({ latitude, longitude });

/** Whether photos or videos of a building are copied. */
const isCopying = ({ photos, multimidias }: Property): boolean =>
  [...Object.values(photos).flat(), ...multimidias].some(({ action }) => action);

/** Saves the form's property and returns the stored record. Fails with a translation key. */
@Injectable({ providedIn: 'root' })
export class PropertySaver {
  readonly #properties = inject(PropertiesService);
  readonly #addresses = inject(AddressService);
  readonly #holders = inject(HomeHolders);
  readonly #sync = inject(SyncService);
  readonly #merging = inject(Merging);
  readonly #siteWords = inject(SiteWords);

  async insertProperty(edited: Property, before: Property): Promise<Property> {
    const property = buildPropertyToSave(await this.#placed(edited, before));
    const keys = await firstValueFrom(this.#properties.insertProperty(property));
    // The keys from the answer replace those of the form, as the new record can only be found by
    // them.
    return this.#readAgain({ ...property, ...keys });
  }

  async updateProperty(edited: Property, before: Property): Promise<Property> {
    const property = buildPropertyToSave(await this.#placed(edited, before));
    // The keys of the record as opened. `write` puts them last, so they name the stored property
    // whatever `changes` contains.
    const { _id, db_id, code } = before;
    const own = changedPart(property, before);
    const write = (changes: Partial<Property>): ReturnType<PropertiesService['updateProperty']> => {
      // Owners that differ from the user's own come from merging, and the shares may no longer fit
      // together: 50 and 50 plus a colleague's new owner with 20 make 120. Such a write fails
      // before a request is sent.
      if (differ(changes.owners, own.owners) && !ownersPercentageIsValid(changes.owners!))
        return throwError(() => new RequestError(0, 'owners_changed_meanwhile'));
      return this.#properties.updateProperty({ ...changes, db_id, code, ...(_id && { _id }) });
    };
    // A message from `#holders` goes first; without one, the key is derived from the error.
    const keys = await this.#merging
      .saveEdits(own, before, () => this.#latest(before), write, this.#merged)
      .catch((error: Partial<RequestError>) =>
        Promise.reject(this.#holders.tell(error) ?? failureKey(error, updateErrorKey(error.message))),
      );
    const saved = { ...property, ...keys };
    // Copied media get their keys from the server, so the record must be read again. Otherwise the
    // local record with the returned keys is enough and spares a request.
    if (isCopying(property)) return this.#readAgain(saved);
    this.#sync.dataSync();
    return saved;
  }

  /** Texts that only follow the price do so as a colleague may have changed them meanwhile. */
  readonly #merged = (
    edits: Partial<Property>,
    before: Property,
    now: Property,
    clashes: Clash[],
  ): Partial<Property> => {
    // Applies the price rule to the user's edits on the old record. An edit equal to the result
    // was made by the rule, not typed, and is left out of `typed`. The rule then runs again on the
    // colleague's record, and the typed edits are spread last so that they win.
    const followed = this.#siteWords.followPrice(before, { ...before, ...edits });
    const typed = Object.entries(edits).filter(([field, value]) => followed[field as PricedField] !== value);
    return {
      ...this.#siteWords.followPrice(now, { ...now, ...edits }),
      ...mergedEdits<Partial<Property>>(Object.fromEntries(typed), before, now, clashes),
    };
  };

  /** Without a connection the device saves the changes. */
  #latest(before: Property): Observable<Property> {
    // The fetched record is cleaned like the user's, so that mere differences in form don't look
    // like a colleague's changes. If the request fails, `before` stands in and the merge finds
    // nothing new.
    const { _id, code, db_id, member_database } = before;
    return this.#properties.getProperty(_id, code, db_id, '', member_database ?? '').pipe(
      map(({ property }) => buildPropertyToSave(fillProperty(property))),
      catchError(() => of(before)),
    );
  }

  /** Looks up the position if it is missing, or if only the address has been changed. */
  async #placed(property: Property, before: Property): Promise<Property> {
    // True if the street or city was edited but the position wasn't. A position changed along with
    // the address is kept.
    const moves = differ(streetOf(property), streetOf(before)) && !differ(positionOf(property), positionOf(before));
    // A coordinate of 0 counts as missing, so a property saved with 0, 0 is looked up again at its
    // next save.
    if ((property.latitude && property.longitude && !moves) || property.withheld?.address) return property;
    // Too late an answer becomes null and then 0, 0. The former position isn't kept, since it
    // belongs to the former address.
    const found = this.#addresses.getGeolocation(property).pipe(timeout({ first: PATIENCE, with: () => of(null) }));
    return { ...property, ...positionOf((await firstValueFrom(found)) ?? { latitude: 0, longitude: 0 }) };
  }

  /** The server adds the building, the listing broker and the keys of copied photos and videos, which later edits need. */
  async #readAgain(saved: Property): Promise<Property> {
    // The save has already succeeded at this point, so a failed read must not fail it: the local
    // record is returned instead, and the synchronization starts either way.
    const { _id, code, db_id, member_database } = saved;
    const stored = await firstValueFrom(this.#properties.getProperty(_id, code, db_id, '', member_database ?? '')).then(
      ({ property }) => property,
      () => saved,
    );
    this.#sync.dataSync();
    return stored;
  }
}
