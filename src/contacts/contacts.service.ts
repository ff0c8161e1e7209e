import { inject, Injectable, Injector } from '@angular/core';
import { catchError, from, map, type Observable, of, switchMap, throwError } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { answerInTime } from '#core/offline/answer-in-time';
import { isWaiting } from '#core/offline/offline-document';
import { SyncService } from '#core/offline/sync.service';
import { isConnected, whileConnected } from '#core/offline/while-connected';
import { inSameAgency } from '#core/requests/keep-agency';
import { failureKey, failWith, isUnanswered, RequestError } from '#core/requests/request-error';
import type {
  BankAccountEntry,
  Contact,
  ContactCursor,
  ContactFilters,
  ContactList,
  ContactSearchType,
  ContactSummary,
} from './contact';
import type { ContactKind } from './contact-enums';
import { ContactsDevice, type LocalContactDoc } from './contacts-device.service';
import {
  ContactsServer,
  deleteErrorKey,
  type FoundContacts,
  type ContactReply,
  updateErrorKey,
} from './contacts-server.service';
import { ContactChanges } from './list/contact-changes.service';

const EVERYTHING = 'read_write_delete';
const REASONS = ['not_permitted', 'contact_not_found'];

/**
 * Reads and saves persons, organizations and leads. In a browser every call goes to the server. The installed app saves
 * to the device and uploads later; it reads from the server while it is connected. Searches need a connection. Errors are translation keys, except
 * those of `getContactWs` and the server's refusals in `getContact`.
 */
@Injectable({ providedIn: 'root' })
export class ContactsService {
  readonly #server = inject(ContactsServer);
  readonly #device = inject(ContactsDevice);
  readonly #platform = inject(PlatformService);
  readonly #sync = inject(SyncService);
  readonly #changes = inject(ContactChanges);
  readonly #injector = inject(Injector);

  getContactsFromSearch(
    searchType: ContactSearchType,
    searchText: string,
    cursor?: ContactCursor,
    contactType?: string,
    tags?: string | string[],
    inactive?: boolean,
  ): Observable<FoundContacts> {
    return this.#server
      .search(searchType, searchText, cursor, contactType, tags, inactive)
      .pipe(failWith('contact_search_error'));
  }

  /** Contacts and the agency's users together. */
  getRealtorsFromSearch(
    searchType: string,
    searchText: string,
    cursor: ContactCursor = {},
    contactType?: string,
  ): Observable<FoundContacts> {
    return this.#server.realtors(searchType, searchText, cursor, contactType).pipe(failWith('realtors_get_error'));
  }

  getContacts(order: string, cursor: ContactCursor | null = {}, filters?: ContactFilters): Observable<ContactList> {
    return whileConnected(
      this.#platform,
      () => this.#server.list(order, cursor, filters),
      () => this.getContactsLocal(filters?.contact_type).pipe(map(asList)),
      !!cursor?.cursor,
    ).pipe(failWith('contact_get_error'));
  }

  getContactsLocal(type?: string): Observable<ContactSummary[]> {
    return from(this.#device.list(type));
  }

  /** Contacts that only this device has: they wait for their upload, or the server has refused them. */
  getContactsUnknownToServer(type?: string): Observable<ContactSummary[]> {
    return this.#platform.isInstalledApp ? from(this.#device.unknownToServer(type)) : of([]);
  }

  getContact(
    _id: string,
    code: string,
    db_id: string,
    type: ContactKind,
    database = '',
    property_id = '',
    deal_id = '',
    handleErrors = true,
  ): Observable<ContactReply> {
    // The device has no contacts of other agencies, and their codes may be the same.
    if (!this.#platform.isInstalledApp || database)
      return this.getContactWs(code, db_id, type, database, property_id, deal_id, handleErrors);
    return from(this.#stored({ _id, code, db_id }, type)).pipe(
      failWith('contact_get_error'),
      switchMap((stored) => {
        if (stored) return this.getContactRefreshed(stored, type);
        return this.getContactWs(code, db_id, type, '', property_id, deal_id, handleErrors).pipe(
          switchMap((opened) => this.#keep(opened, type)),
        );
      }),
    );
  }

  /** Fails with the `RequestError`, so that callers can recognize "Not Permitted!". */
  getContactWs(
    code: string,
    db_id: string,
    type: ContactKind,
    database = '',
    property_id = '',
    deal_id = '',
    handleErrors = true,
  ): Observable<ContactReply> {
    return this.#server.read(code, db_id, type, database, property_id, deal_id, handleErrors);
  }

  /**
   * Reads the contact from the server if possible. Local changes that wait for their upload win. Edits that the server has
   * refused are then in `refused`.
   */
  getContactRefreshed(document: LocalContactDoc, type: ContactKind): Observable<ContactReply> {
    const asStored = asOpened(document, type);
    if (isWaiting(document) || document.db_id === '0') return of(asStored);
    return whileConnected(
      this.#platform,
      () =>
        this.getContactWs(document.code, document.db_id, type).pipe(
          switchMap((opened) => this.#keep(opened, type)),
          catchError(async (error: unknown) => {
            if (error instanceof RequestError && error.status === 404)
              await this.#device.drop(document).catch(() => undefined);
            throw error;
          }),
          answerInTime(),
        ),
      () => of(asStored),
    ).pipe(
      // Keep the status of a refusal: details show 403 and 404 differently from other errors.
      catchError((error: unknown) =>
        throwError(() => (isRefusal(error) ? error : failureKey(error, 'contact_get_error'))),
      ),
    );
  }

  insertContact(
    contact: Partial<Contact>,
    type: ContactKind,
  ): Observable<{ code: string | number; db_id?: string; _id?: string }> {
    return this.#platform.isInstalledApp ? this.insertContactLocal(contact, type) : this.insertContactWS(contact, type);
  }

  insertContactWS(contact: Partial<Contact>, type: ContactKind): Observable<{ db_id: string; code: string }> {
    return this.#server
      .insert(contact, type)
      .pipe(catchError((error: object) => throwError(() => this.#notInserted(error, type))));
  }

  insertContactLocal(contact: Partial<Contact>, type: ContactKind): Observable<{ code: 0; _id: string }> {
    return from(this.#device.insert(contact, type)).pipe(
      failWith('contact_insert_error'),
      switchMap(({ _id }) =>
        from(this.#sync.uploadNow(_id)).pipe(
          map(() => ({ code: 0 as const, _id })),
          catchError((error: object) => throwError(() => this.#notInserted(error, type))),
        ),
      ),
    );
  }

  updateContact(contact: Partial<Contact>, type: ContactKind): Observable<unknown> {
    return this.#platform.isInstalledApp ? this.updateContactLocal(contact, type) : this.updateContactWS(contact, type);
  }

  updateContactWS(contact: Partial<Contact>, type: ContactKind): Observable<unknown> {
    return this.#server.update(contact, type).pipe(catchError((key: string) => this.#notUpdated(key, contact, type)));
  }

  updateContactLocal(contact: Partial<Contact>, type: ContactKind): Observable<unknown> {
    return from(this.#device.update(contact, type)).pipe(
      inSameAgency,
      failWith(updateErrorKey({}, type)),
      // Without a copy on the device, the server merges the partial record.
      switchMap((change) =>
        change
          ? from(this.#sync.uploadNow(change.updated._id, change.before)).pipe(
              map(() => change.updated),
              catchError((error: object) => this.#notUpdated(updateErrorKey(error, type), contact, type)),
            )
          : this.updateContactWS(contact, type),
      ),
    );
  }

  /** Forgets the edits that the server has refused. */
  discardRefused(contact: Contact): Observable<void> {
    return from(this.#device.discardRefused(contact, contact.type)).pipe(failWith(updateErrorKey({}, contact.type)));
  }

  deleteContact(contact: Contact, type: ContactKind): Observable<unknown> {
    if (contact._id && contact.db_id === '0') return this.deleteContactLocal(contact, type);
    return isConnected(this.#platform).pipe(
      switchMap((connected) => {
        if (!connected) return this.deleteContactLocal(contact, type);
        return this.deleteContactWS(contact, type).pipe(
          catchError((error: object) =>
            this.#platform.isInstalledApp && isUnanswered(error)
              ? this.deleteContactLocal(contact, type)
              : throwError(() => this.deleteErrorHandler(error)),
          ),
        );
      }),
    );
  }

  deleteContactWS(contact: Contact, type: ContactKind): Observable<unknown> {
    const deleted = this.#server.delete(contact, type);
    if (!this.#platform.isInstalledApp) return deleted;
    return deleted.pipe(switchMap(() => this.#device.forget(contact, type)));
  }

  deleteContactLocal(contact: Partial<Contact>, type: ContactKind): Observable<'contact_deleted'> {
    return from(this.#device.markDeleted(contact, type)).pipe(
      map(() => {
        this.#sync.dataSync();
        return 'contact_deleted' as const;
      }),
      failWith('contact_delete_error'),
    );
  }

  deleteErrorHandler(error: object): string {
    return deleteErrorKey(error);
  }

  /** Old copies that the device can delete, because the server has them. */
  getContactsToDelete(type: ContactKind, changedUpTo: number): Observable<LocalContactDoc[]> {
    return from(this.#device.removable(type, changedUpTo));
  }

  /** The device's copy. Its `db_id` is "0" until the server has created the contact. */
  getContactLocal(_id: string, type: ContactKind): Observable<LocalContactDoc | undefined> {
    return from(this.#device.store(type).get(_id));
  }

  getContactBankData(contactId: string, contactType: string): Observable<{ bank_data: BankAccountEntry[] }> {
    return this.#server.bankData(contactId, contactType);
  }

  getProfilePicture(email: string): Observable<string | null> {
    return this.#server.picture(email);
  }

  /** Another contact that already has this phone or e-mail address. `except` is the contact being edited. */
  contactExists(field: string, value: string, except?: string): ReturnType<ContactsServer['exists']> {
    return this.#server.exists(field, value, except);
  }

  /** The keys that every update needs. The caller adds the changed fields. */
  getOnlyPersonRequiredFields({ _id, db_id, code }: Contact): Partial<Contact> {
    return { ...(_id && { _id }), db_id, code };
  }

  async #stored(
    keys: Pick<Contact, 'code' | 'db_id'> & { _id: string },
    type: ContactKind,
  ): Promise<LocalContactDoc | undefined> {
    const stored = await this.#device.find(keys, type);
    const isKnownElsewhere = [keys.code, keys.db_id].some((key) => key && key !== '0');
    return stored || isKnownElsewhere ? stored : Promise.reject(new Error('not_found'));
  }

  #keep(opened: ContactReply, type: ContactKind): Observable<ContactReply> {
    return from(this.#device.refresh(opened.contact, type)).pipe(
      // The user may have edited the copy during the request: keep the edit.
      map((stored) =>
        isWaiting(stored)
          ? asOpened(stored, type)
          : {
              ...opened,
              contact: {
                ...opened.contact,
                _id: stored._id,
                _rev: stored._rev,
                ...(stored.refused && { refused: stored.refused }),
              },
            },
      ),
      // If the device is full, only the copy is missing.
      catchError(() => of(opened)),
    );
  }

  #notUpdated(key: string, contact: Partial<Contact>, type: ContactKind): Observable<never> {
    // Another user has deleted the contact: remove it from lists and details.
    if (key === 'contact_not_found') this.#changes.deleted({ ...contact, type } as Contact);
    return throwError(() => this.#withReason(key, updateErrorKey({}, type)));
  }

  #notInserted(error: object, type: ContactKind): string {
    const [key, failed] = [error, {}].map((one) => updateErrorKey(one, type).replace('_update_error', '_insert_error'));
    return this.#withReason(key!, failed!);
  }

  /** Says first what failed, if the key tells only why. */
  #withReason(key: string, failed: string): string {
    if (!REASONS.includes(key)) return key;
    const texts = this.#injector.get(TranslateUtils);
    return `${texts.getTranslation(failed)} ${texts.getTranslation(key)}`;
  }
}

function isRefusal(error: unknown): boolean {
  return error instanceof RequestError && error.status > 0;
}

function asOpened(document: LocalContactDoc, type: ContactKind): ContactReply {
  return { contact: { ...document, type }, access_level: EVERYTHING };
}

/** The device has no pages. */
function asList(contacts: ContactSummary[]): ContactList {
  return { contacts, cursor: '', count: contacts.length };
}
