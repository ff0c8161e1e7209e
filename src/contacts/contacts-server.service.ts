/*
 * Turns calls about contacts into REST requests, and the replies into the shapes that the rest of
 * the program uses. Queries are lists of parts in which a missing one is falsy; these are dropped
 * before the parts are joined. Keys go out as encoded path segments and come back as text, because
 * the server may send numbers. Saved records travel as JSON under the name of their kind. The
 * class keeps no data between calls. Errors pass through as they are, except that update turns
 * them into translation keys and exists treats them as no match.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of, throwError } from 'rxjs';
import { MasksService } from '#core/masks/masks.service';
import type { ApiResponse } from '#core/requests/api-response';
import { ApiUrlService } from '#core/requests/api-url.service';
import { findRefusal } from '#core/requests/find-refusal';
import { queryPair, type QueryValue } from '#core/requests/query-text';
import type { RequestError } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import { fill } from '#core/utils/fill';
import type {
  BankAccountEntry,
  Contact,
  ContactCursor,
  ContactFilters,
  ContactList,
  ContactSearchType,
  ContactSummary,
} from './contact';
import { changedEntries, prepareFields } from './contact-fields';
import type { ContactKind } from './contact-enums';
import { contactRefusals } from './server-refusals';

export interface FoundContacts {
  contacts: ContactSummary[];
  cursor: string;
  count: number;
}

export interface ContactReply {
  contact: Contact;
  /**
   * Comes beside the reply's body, not in it; empty if the reply has none.
   */
  access_level: string;
}

/** The server names the key and the kind differently in rows. */
type Row = ContactSummary & { contact_id?: string | number; contact_type?: ContactSummary['type'] };

/**
 * Insertions use these keys too: ContactsService replaces "_update_error" with "_insert_error", so
 * a missing gender gives contact_insert_error_gender_required. Keys without that part stay as they
 * are.
 */
const UPDATE_REFUSALS = {
  genderMissing: 'contact_update_error_gender_required',
  firstnameInvalid: 'contact_firstname_with_simbols',
  lastnameInvalid: 'contact_lastname_with_simbols',
  fullnameInvalid: 'contact_fullname_with_simbols',
  phoneTaken: 'contact_phone_taken',
  emailTaken: 'contact_email_taken',
  notPermitted: 'not_permitted',
  contactNotFound: 'contact_not_found',
  leadIsContact: 'contact_delete_error_taken_over',
};

/**
 * The same refusal can need another text here: a missing permission has a key of its own for
 * deletions, while updates give not_permitted, which ContactsService puts after a text that says
 * what failed.
 */
const DELETE_REFUSALS = {
  contactHasLease: 'contact_delete_error_lease',
  contactHasProperty: 'contact_delete_error_property',
  contactHasDeal: 'contact_delete_error_deal',
  contactHasReserve: 'contact_delete_error_reserve',
  contactHasVisit: 'contact_delete_error_visit',
  contactHasContract: 'contact_delete_error_contract',
  contactHasInvoices: 'contact_delete_error_invoices',
  contactHasBalance: 'contact_delete_error_balance',
  leadIsContact: 'contact_delete_error_taken_over',
  notPermitted: 'contact_delete_error_permission',
};

/** The text for a known refusal, else the general one of the kind. */
export function updateErrorKey({ message }: Partial<RequestError>, kind: string): string {
  // A lead gets the general key, a person gets person_update_error. Keep the suffix, since
  // insertions replace it.
  const otherwise = kind === 'person' || kind === 'organization' ? `${kind}_update_error` : 'contact_update_error';
  // Callers pass an empty object as the error to get the general key.
  return findRefusal(message, contactRefusals, UPDATE_REFUSALS) ?? otherwise;
}

export function deleteErrorKey({ message }: Partial<RequestError>): string {
  return findRefusal(message, contactRefusals, DELETE_REFUSALS) ?? 'contact_delete_error';
}

/** The REST requests for contacts. */
@Injectable({ providedIn: 'root' })
export class ContactsServer {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #masks = inject(MasksService);

  search(
    type: ContactSearchType,
    text: string,
    cursor?: ContactCursor,
    contactType?: string,
    tags?: string | string[],
    inactive?: boolean,
  ): Observable<FoundContacts> {
    // False and undefined for inactive make the same request, since the parameter is sent only
    // when true.
    const query = [
      queryPair('search_text', text),
      queryPair('search_type', type),
      contactType && queryPair('contact_type', contactType),
      tags && queryPair('tags', tags),
      ...(cursor ? cursorPairs(cursor) : []),
      inactive && queryPair('inactive', true),
    ];
    return this.#get<FoundContacts>('/contacts/search', query).pipe(
      map(({ body }) => ({ ...body, contacts: body.contacts.map(toSummary) })),
    );
  }

  /**
   * Unlike in search, the cursor must be an object, because its parts are read in every case. An
   * empty one will do.
   */
  realtors(type: string, text: string, cursor: ContactCursor, contactType?: string): Observable<FoundContacts> {
    const query = [
      queryPair('search_text', text),
      queryPair('search_type', type),
      contactType && queryPair('contact_type', contactType),
      ...cursorPairs(cursor),
    ];
    return this.#get<FoundContacts>('/realtors', query).pipe(
      map(({ body }) => ({ ...body, contacts: body.contacts.map(toSummary) })),
    );
  }

  list(order: string, cursor: ContactCursor | null, filters: ContactFilters = {}): Observable<ContactList> {
    // The order has its own argument, so the one in the filters is skipped, as are empty values: {
    // order: 'desc', contact_type: 'lead' } leaves only contact_type.
    const chosen = Object.entries(filters).filter(([key, value]) => key !== 'order' && value) as [string, QueryValue][];
    const query = [
      order !== 'asc' && queryPair('order', order),
      ...(cursor ? cursorPairs(cursor) : []),
      ...chosen.map(([key, value]) => queryPair(key, value)),
    ];
    // Access level and rules are added only if present; otherwise undefined would overwrite values
    // of the body.
    return this.#get<ContactList>('/contacts', query).pipe(
      map(({ body, accessLevel, rules }) => ({
        ...body,
        contacts: body.contacts.map(toSummary),
        ...(accessLevel && { access_level: accessLevel }),
        ...(rules && { rules }),
      })),
    );
  }

  read(
    code: string,
    dbId: string,
    kind: ContactKind,
    database = '',
    propertyId = '',
    dealId = '',
    handleErrors = true,
  ): Observable<ContactReply> {
    const query = [
      database && queryPair('database', database),
      propertyId && queryPair('property_id', propertyId),
      dealId && queryPair('deal_id', dealId),
    ];
    // The server's key wins over the code: code 7 with key 42 reads /person/42, and code 7 with an
    // empty key reads /person/code/7. The text "0" counts as a key here.
    const path = dbId ? `/${kind}/${encodeURIComponent(dbId)}` : `/${kind}/code/${encodeURIComponent(code)}`;
    // Calls the request service directly, because #get can't pass handleErrors on. The requested
    // kind replaces the body's type, and a db_id of 42 becomes "42", since other code compares
    // keys as text.
    return this.#requests
      .new_get<Contact>(this.#api.apiUrl() + path, query.filter(Boolean).join('&'), false, handleErrors)
      .pipe(
        map(({ body, accessLevel = '' }) => ({
          contact: { ...body, type: kind, db_id: String(body.db_id) },
          access_level: accessLevel,
        })),
      );
  }

  /**
   * Fails with the untranslated error; ContactsService makes the key from it.
   */
  insert(contact: Partial<Contact>, kind: ContactKind): Observable<{ db_id: string; code: string }> {
    return this.#requests
      .new_record<{ db_id: string | number; code: string }>(
        `${this.#api.apiUrl()}/${kind}s`,
        this.#body(contact, kind),
        'db_id',
      )
      .pipe(map(({ db_id, code }) => ({ db_id: String(db_id), code: String(code) })));
  }

  /**
   * Fails with a translation key instead of the error. ContactsService compares that key with
   * contact_not_found to remove the contact from lists.
   */
  update(contact: Partial<Contact>, kind: ContactKind): Observable<unknown> {
    // The changed entries come last, so they win over the same fields of the contact. The db_id is
    // required, as it ends the path.
    return this.#requests
      .new_post(
        `${this.#api.apiUrl()}/${kind}/${encodeURIComponent(contact.db_id ?? '')}`,
        this.#body({ ...contact, ...changedEntries(contact) }, kind),
      )
      .pipe(catchError((error: RequestError) => throwError(() => updateErrorKey(error, kind))));
  }

  /**
   * The error must stay as it is: ContactsService checks whether the request went unanswered, and
   * then marks the device's copy as deleted instead.
   */
  delete({ db_id }: Pick<Contact, 'db_id'>, kind: ContactKind): Observable<unknown> {
    return this.#requests.new_delete(`${this.#api.apiUrl()}/${kind}/${encodeURIComponent(db_id)}`);
  }

  bankData(contactId: string, kind: string): Observable<{ bank_data: BankAccountEntry[] }> {
    return this.#requests.read<{ bank_data: BankAccountEntry[] }>(
      `${this.#api.apiUrl()}/${kind}/${encodeURIComponent(contactId)}/bank-data`,
    );
  }

  /** The picture that belongs to an e-mail address, or null. */
  picture(email: string): Observable<string | null> {
    return this.#get<{ profile_image_url: string | null }>('/contacts/profile-image', [queryPair('email', email)]).pipe(
      map(({ body }) => body.profile_image_url),
    );
  }

  /** Another contact that already has this phone or e-mail address. `except` is the contact being edited. */
  exists(
    field: string,
    value: string,
    except = '',
  ): Observable<{ contact?: Pick<Contact, 'db_id' | 'type'> & { name?: string; code?: string } }> {
    const query = [queryPair('field', field), queryPair('value', value), except && queryPair('except', except)];
    // A failed check gives an empty object, the same as no match, so callers need no error
    // handling.
    return this.#get<{ contact?: Pick<Contact, 'db_id' | 'type'> }>('/contacts/exists', query).pipe(
      map(({ body }) => body),
      catchError(() => of({})),
    );
  }

  /** Only whole records have `fields`; partial ones are sent as they are. */
  #body(contact: Partial<Contact>, kind: ContactKind): string {
    const record = contact.fields ? prepareFields(contact, (text) => this.#masks.unmaskCurrency(text)) : contact;
    // The kind names the wrapper, not the record's type: a lead that becomes a contact is sent as
    // "lead" with the type "person" inside.
    return JSON.stringify({ [kind]: record });
  }

  #get<T>(path: string, query: readonly (string | false | undefined)[]): Observable<ApiResponse<T>> {
    return this.#requests.new_get<T>(this.#api.apiUrl() + path, query.filter(Boolean).join('&'));
  }
}

function cursorPairs({ cursor, cursor_current_page }: ContactCursor): string[] {
  return [queryPair('cursor', cursor), queryPair('cursor_current_page', cursor_current_page)];
}

/** Without nulls, so that readers can use default values. */
function toSummary({ contact_id, contact_type, db_id, type, ...row }: Row): ContactSummary {
  // A row with contact_id 42 gets the db_id "42"; one without it keeps its own db_id. Both server
  // names are taken out of the row, so they don't reach the summary.
  const keys = { db_id: String(contact_id ?? db_id), type: contact_type ?? type, code: row.code };
  return fill<ContactSummary>(keys, row);
}
