/*
 * Decides for each operation on properties whether it goes to the server, through the methods
 * inherited from PropertiesServer, or to the copies in PropertiesDevice. Reads hand both sources
 * to `whileConnected`. A property that is opened from the device passes through a refresh, then
 * gets the queued photos and an access level. An edit in the installed app is written to the
 * device first, and `updateProperty` then hands it to SyncService together with the record from
 * before. Refreshing and opening share the map of access levels, so the refresh must have emitted
 * before the level is read.
 */
import { inject, Injectable, Injector } from '@angular/core';
import { catchError, forkJoin, from, map, type Observable, of, switchMap, throwError } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { NO_PICTURE } from '#core/files/picture-size';
import { answerInTime } from '#core/offline/answer-in-time';
import { isWaiting } from '#core/offline/offline-document';
import { keptBeside } from '#core/offline/changed-parts';
import { SyncService } from '#core/offline/sync.service';
import { whileConnected } from '#core/offline/while-connected';
import { inSameAgency } from '#core/requests/keep-agency';
import type { QueryValue } from '#core/requests/query-text';
import { RequestError } from '#core/requests/request-error';
import type { AccessLevel } from '#core/user/user-rules';
import {
  isValidDbId,
  type NewProperty,
  type Property,
  type PropertyMultimedia,
  type QueuedPropertyPhoto,
} from './property';
import type { PropertyCursor, PropertyListResult } from './property-answers';
import { PropertyPhotosService } from './property-photos.service';
import { deleteErrorKey, insertErrorKey } from './property-refusals';
import type { PropertySearch, SentPropertySearch } from './property-search';
import { prepareFeaturesSelectedForSearch, prepareFlexibleFields } from './property-wire';
import { type LocalPropertyDoc, PropertiesDevice, type WrittenProperty } from './device/properties-device.service';
import { type PropertyReply, PropertiesServer, type SavedProperty } from './properties-server.service';
import { withLiveAddresses, withQueuedPhotos } from './device/queued-photos';
import type { MediaChanges } from './device/told-media';

/**
 * The access level for a copy about which the server has told none: a property without a valid
 * `db_id`, or one that couldn't be refreshed since the app started.
 */
const EVERYTHING = 'read_write_delete';

/**
 * Reads and writes the agency's properties. In a browser every operation is a request. The installed app keeps copies of
 * opened properties and writes changes to the device, and `SyncService.dataSync` uploads them. Its lists and searches come
 * from the server while it is online.
 */
@Injectable({ providedIn: 'root' })
export class PropertiesService extends PropertiesServer {
  readonly #device = inject(PropertiesDevice);
  readonly #photos = inject(PropertyPhotosService);
  readonly #platform = inject(PlatformService);
  /**
   * SyncService is looked up through this at the moment of an upload, so creating this service
   * doesn't create it.
   */
  readonly #injector = inject(Injector);
  /** The user's access level on properties that the device stores, by the device's key. */
  readonly #levels = new Map<string, AccessLevel | ''>();

  /**
   * The last argument is true for a further page: `{ cursor: 'abc' }` gives true and `{}` gives
   * false. The fallback takes no `params`, so they don't filter the device's list.
   */
  getProperties(params: Record<string, QueryValue> = {}): Observable<PropertyListResult> {
    return whileConnected(
      this.#platform,
      () => this.list(params),
      () => this.getPropertiesLocal(),
      !!params['cursor'],
    );
  }

  /**
   * The fallback gets only `search_field` and `search_value`. The search's other conditions and
   * `queryText` apply to the request alone.
   */
  getPropertiesFromSearch(
    search: PropertySearch,
    paging: PropertyCursor | null = {},
    queryText = '',
  ): Observable<PropertyListResult> {
    // The default of a parameter replaces undefined but not null, so null needs the `??`. Both end
    // as an empty cursor and page 0.
    const { cursor = '', cursor_current_page = 0 } = paging ?? {};
    return whileConnected(
      this.#platform,
      () =>
        this.getPropertiesFromSearchWs(
          { search: this.prepareFeaturesSelectedForSearch(search), cursor, cursor_current_page },
          search.database,
          queryText,
        ),
      () => this.searchPropertiesLocal(search.search_field, search.search_value),
      !!cursor,
    );
  }

  getPropertiesLocal(): Observable<PropertyListResult> {
    return this.searchPropertiesLocal();
  }

  searchPropertiesLocal(field = '', value = ''): Observable<PropertyListResult> {
    // The queue's photos are dropped from the result, but the read must finish first: it creates
    // the object URLs that `addressOf` then looks up. If either read fails, the list fails too.
    return forkJoin([this.#device.list(field, value), this.#photos.getPropertyPhotosToSync()]).pipe(
      map(([found]) => ({
        ...found,
        properties: found.properties.map((property) => withLiveAddresses(property, this.#photos.addressOf)),
      })),
    );
  }

  /**
   * The keys are tried in the order `localId`, a valid `dbId`, `code`. With a `localId` the copy
   * is opened without comparing its agency with `namespace`.
   */
  getProperty(
    localId?: string | null,
    code = '0',
    dbId?: string | number | null,
    namespace = '',
    memberDatabase = '',
  ): Observable<PropertyReply> {
    // A function, so that a request is built only in the branches that need one.
    const fromServer = (): Observable<PropertyReply> =>
      this.getPropertyWs(code, dbId ?? '', namespace, false, memberDatabase);
    if (!this.#platform.isInstalledApp) return fromServer();
    if (localId) return from(this.#device.get(localId)).pipe(switchMap((document) => this.#open(document)));
    // An invalid `dbId` makes the code the key. If code "12" finds a copy whose refreshed record
    // now has code "15", the server is asked for "12" instead.
    const byKey = isValidDbId(dbId);
    return from(byKey ? this.#device.find(dbId!) : this.#device.findByCode(code)).pipe(
      switchMap((document) => {
        // Properties of different agencies may have the same key or code.
        if (document && (!namespace || document.database === namespace))
          return this.#open(document).pipe(
            // By now another property may have this code.
            switchMap((opened) => (byKey || opened.property.code === code ? of(opened) : fromServer())),
          );
        return fromServer().pipe(
          map((opened) => {
            // Not awaited, and a failure is ignored: the property opens even if the device can't
            // store it.
            this.#device.keep(opened.property).catch(() => undefined);
            return opened;
          }),
        );
      }),
    );
  }

  /** The device's copy, read again from the server unless it has changes to upload or the server doesn't reply. */
  getPropertyRefreshed(document: LocalPropertyDoc): Observable<LocalPropertyDoc> {
    // Photos may still be queued after the property was uploaded.
    const withPhotos = (property: LocalPropertyDoc): Observable<LocalPropertyDoc> =>
      this.#waiting(document).pipe(map((photos) => withQueuedPhotos(property, photos, this.#photos.addressOf)));
    if (isWaiting(document)) return withPhotos(document);
    // The time limit applies to the refresh alone. Queued photos are added after either source, so
    // the copy shows them with or without a connection.
    return whileConnected(
      this.#platform,
      () => this.refreshCopy(document).pipe(answerInTime()),
      () => of(document),
    ).pipe(switchMap(withPhotos));
  }

  /** Replaces the device's copy with the server's record, which has only what the user may see now. */
  refreshCopy(document: LocalPropertyDoc): Observable<LocalPropertyDoc> {
    return this.getPropertyWs(document.code, document.db_id, document.database).pipe(
      map(({ property, accessLevel }) => {
        // The returned document doesn't carry the access level, so it is left here under the
        // device's key, before the document is emitted, for `#open` to read.
        this.#levels.set(document._id, accessLevel);
        const fresh = refreshed(document, property);
        // The fresh record is emitted without waiting for the device, and a failed write doesn't
        // fail the refresh.
        this.#device.keep(fresh, document).catch(() => undefined);
        return fresh;
      }),
    );
  }

  /**
   * `forceOnline` skips the device even in the installed app. The reply's `_id` is optional
   * because only the insertion on the device promises one.
   */
  insertProperty(property: NewProperty, forceOnline = false): Observable<SavedProperty & { _id?: string }> {
    return this.#platform.isInstalledApp && !forceOnline
      ? this.insertPropertyLocal(property as Partial<Property>)
      : this.insertPropertyWs(property);
  }

  /**
   * Emits the saved record after `#uploadNow` has resolved, not as soon as the device has it. A
   * RequestError reaches the subscriber as a translation key, and other errors arrive unchanged,
   * so handlers must expect both.
   */
  insertPropertyLocal(property: Partial<Property>): Observable<SavedProperty & { _id: string }> {
    return from(this.#device.insert(property)).pipe(
      switchMap((saved) => from(this.#uploadNow(saved._id)).pipe(map(() => saved))),
      catchError((error: unknown) =>
        throwError(() => (error instanceof RequestError ? insertErrorKey(error.message) : error)),
      ),
    );
  }

  /** The device needs complete lists of photos and links, so their single changes are passed separately in `told`. */
  updateProperty(property: Partial<Property>, told?: MediaChanges): Observable<SavedProperty | WrittenProperty> {
    if (!this.#platform.isInstalledApp) return this.updatePropertyWs(property);
    if (property._id) return this.#updateNow(property._id, property, told);
    // These identify the property when there is no copy. With `told`, the request then has these
    // two fields and the single changes, not the complete lists.
    const { db_id, code } = property;
    return from(this.#device.find(property.db_id ?? '')).pipe(
      inSameAgency,
      // Without a copy on the device, only the server can merge a partial record.
      switchMap((document) =>
        document
          ? this.#updateNow(document._id, { ...property, _id: document._id }, told)
          : this.updatePropertyWs(told ? { db_id, code, ...told } : property),
      ),
    );
  }

  /**
   * In the installed app this needs the device's key in `_id`, writes just the photo fields and
   * starts no upload itself. With `photos` and `photos_count` given but no `cover_photo`, the
   * cover is left out of the change.
   */
  updatePropertyPhotos(property: Partial<Property>, told?: MediaChanges): Observable<SavedProperty | WrittenProperty> {
    if (!this.#platform.isInstalledApp) return this.updatePropertyWs(property);
    const { _id, photos, photos_count, cover_photo, cover_photo_private } = property;
    return this.updatePropertyLocal(defined({ _id, photos, photos_count, cover_photo, cover_photo_private }), told);
  }

  /**
   * A list passed as `multimidias` takes precedence over the one in `property`. The browser sends
   * the whole property with it, while the device gets the key and the list.
   */
  updatePropertyMultimidias(
    property: Partial<Property>,
    multimidias = property.multimidias,
    told?: MediaChanges,
  ): Observable<SavedProperty | WrittenProperty> {
    if (!this.#platform.isInstalledApp) return this.updatePropertyWs(defined({ ...property, multimidias }));
    return this.updatePropertyLocal(
      defined<{ _id?: string; multimidias?: PropertyMultimedia[] }>({ _id: property._id, multimidias }),
      told,
    );
  }

  /**
   * Writes to the device without starting an upload. `#updateNow` adds that step.
   */
  updatePropertyLocal(property: Partial<Property>, told?: MediaChanges): Observable<WrittenProperty> {
    return from(this.#device.update(property, told));
  }

  /** Forgets the edits that the server has refused. */
  discardRefused(id: string): Observable<void> {
    return from(this.#device.discardRefused(id));
  }

  /** Emits the translation key of the success message, or fails with that of the reason. */
  deleteProperty(
    property: Pick<Property, 'db_id'> & Partial<Property>,
  ): Observable<'building_deleted' | 'property_deleted'> {
    // The copy is forgotten after the server has deleted the property, so a refusal leaves it on
    // the device. `catchError` comes after both steps and also covers a failure to forget the
    // copy. Without a connection the deletion isn't queued but fails.
    return whileConnected(
      this.#platform,
      () =>
        this.delete(property).pipe(
          switchMap(() => (this.#platform.isInstalledApp ? this.#device.forget(property.db_id) : of(undefined))),
          map(() => (property.building ? ('building_deleted' as const) : ('property_deleted' as const))),
          catchError((error: Partial<RequestError>) => throwError(() => deleteErrorKey(error.message))),
        ),
      () => throwError(() => 'error_on_delete'),
    );
  }

  /** The building's record, whose data a unit copies. */
  getBuildingData(dbId: string): Observable<Property> {
    // The record serves as the start of a unit. With `building: true` copied along, the unit would
    // count as a building itself.
    return whileConnected(
      this.#platform,
      () => this.getPropertyWs('', dbId).pipe(map(({ property }) => ({ ...property, building: false }))),
      () => throwError(() => 'without_connection'),
    );
  }

  /**
   * The order of the last two steps matters: a failure first becomes an empty text, and the empty
   * text then becomes the placeholder picture. A missing `localKey` without a connection ends the
   * same way, so screens get a picture in each case.
   */
  getPropertyImageUrl(dbId: string | number, localKey?: string): Observable<string> {
    return whileConnected(
      this.#platform,
      () => this.getPropertyImageWs(dbId),
      () => (localKey ? this.getPropertyImageLocal(localKey) : of('')),
    ).pipe(
      catchError(() => of('')),
      map((url) => url || `./${NO_PICTURE}`),
    );
  }

  /**
   * The cover may be a queued photo, whose stored object URL ended with the run that created it,
   * so the addresses are renewed before the URL is read.
   */
  getPropertyImageLocal(localKey: string): Observable<string> {
    return from(this.#device.get(localKey)).pipe(
      switchMap((document) => this.#withLiveAddresses(document)),
      map((document) => document.cover_photo?.url ?? ''),
    );
  }

  /**
   * A missing copy becomes the error `not_found`, so subscribers, and `getLocalPropertyIdByDbId`,
   * needn't handle undefined. The device is read when the method is called, not on subscription.
   */
  getLocalPropertyByDbId(dbId: string | number): Observable<LocalPropertyDoc> {
    return from(this.#device.find(dbId).then((document) => document ?? Promise.reject(new Error('not_found')))).pipe(
      switchMap((document) => this.#withLiveAddresses(document)),
    );
  }

  getLocalPropertyIdByDbId(dbId: string | number): Observable<string> {
    return this.getLocalPropertyByDbId(dbId).pipe(map((document) => document._id));
  }

  prepareFlexibleFields(property: Partial<Property>): ReturnType<typeof prepareFlexibleFields> {
    return prepareFlexibleFields(property);
  }

  prepareFeaturesSelectedForSearch(search: PropertySearch): SentPropertySearch {
    return prepareFeaturesSelectedForSearch(search);
  }

  errorHandlerProperty(message: string): string {
    return insertErrorKey(message);
  }

  /** Changes the device's copy, and takes the change back if the server refuses it at once. */
  #updateNow(id: string, property: Partial<Property>, told?: MediaChanges): Observable<WrittenProperty> {
    // The copy must be read before the write, since afterwards it would already contain the change
    // that `before` is there to undo. The written record is emitted once the upload call has
    // resolved.
    return from(this.#device.get(id)).pipe(
      inSameAgency,
      switchMap((before) =>
        this.updatePropertyLocal(property, told).pipe(
          switchMap((written) => from(this.#uploadNow(id, before)).pipe(map(() => written))),
        ),
      ),
    );
  }

  /** Only the installed app needs the upload. */
  #uploadNow(id: string, before?: LocalPropertyDoc): Promise<void> {
    return this.#injector.get(SyncService).uploadNow(id, before);
  }

  /**
   * Without a valid `db_id` there is no key with which to ask the server, so the copy is opened as
   * it is stored.
   */
  #open(document: LocalPropertyDoc): Observable<PropertyReply> {
    if (!isValidDbId(document.db_id))
      return this.#withLiveAddresses(document).pipe(map((property) => ({ property, accessLevel: EVERYTHING })));
    // The level is read after the refresh has emitted, because `refreshCopy` sets it on the way.
    // If a later refresh gets no reply, the level from an earlier one in the same run still
    // applies.
    return this.getPropertyRefreshed(document).pipe(
      map((property) => ({
        property,
        accessLevel: this.#levels.get(property._id) || EVERYTHING,
        _id: property._id,
        code: property.code,
      })),
    );
  }

  /** Sets the object URLs of queued photos. They exist only after the queue has been read. */
  #withLiveAddresses(document: LocalPropertyDoc): Observable<LocalPropertyDoc> {
    return this.#waiting(document).pipe(map(() => withLiveAddresses(document, this.#photos.addressOf)));
  }

  /**
   * Joins the categories into one list: two photos in one and one in another give three. Reading
   * the queue also creates their object URLs, on which `#withLiveAddresses` depends.
   */
  #waiting({ _id }: LocalPropertyDoc): Observable<QueuedPropertyPhoto[]> {
    return this.#photos.getQueuedPhotosOfProperty(_id).pipe(map((groups) => Object.values(groups).flat()));
  }
}

/** The server's record with the device's keys. Photos that aren't uploaded yet are kept. */
function refreshed(document: LocalPropertyDoc, property: Property): LocalPropertyDoc {
  // Later spreads win in the result: the server's fields come first, then the device's keys and
  // the time of this refresh, then what `keptBeside` returns, and the device's own cover and
  // photos last.
  const { _id, _rev, cover_photo, photos, photos_count } = document;
  const ownCover = !property.cover_photo?.url && !!cover_photo?.url;
  // With 0 photos on the server and 3 on the device, the device's list and its count of 3 stay.
  // With 2 on the server, the server's list replaces the device's.
  const ownPhotos = !property.photos_count && !!photos_count;
  return {
    ...property,
    _id,
    _rev,
    last_updated_at: Date.now(),
    ...keptBeside(document),
    ...(ownCover && { cover_photo }),
    ...(ownPhotos && { photos, photos_count }),
  };
}

/** Removes undefined fields, which would overwrite the stored ones. */
function defined<T extends object>(record: { [K in keyof T]: T[K] | undefined }): T {
  // Null, 0, false and empty texts stay, so a field can still be cleared: `{ a: undefined, b: null
  // }` becomes `{ b: null }`.
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== undefined)) as T;
}
