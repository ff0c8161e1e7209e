import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import {
  type Email,
  type EmailAction,
  type EmailDetails,
  type EmailList,
  fillEmail,
  fillEmailDetails,
  type MailFilterType,
  type MailLabel,
  type OutgoingEmail,
} from './email';

type Changed = Pick<Email, 'user_mail_key'> & Partial<Pick<Email, 'deal'>>;

/** The user's mailbox. The server synchronizes it with the user's mail account. */
@Injectable({ providedIn: 'root' })
export class MailService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Reads a page of a folder, the latest e-mails first. */
  getEmails(label: MailLabel, cursor?: string | null, filter?: MailFilterType | null): Observable<EmailList> {
    return this.#list('/emails', toQueryText({ label, ...(cursor && { cursor }), ...(filter && { filter }) }));
  }

  /** Searches all folders. */
  searchEmail(text: string, cursor?: string | null): Observable<EmailList> {
    return this.#list('/emails/search', toQueryText({ search_text: text, ...(cursor && { cursor }) }));
  }

  /** Reads an e-mail of the user, which marks it as read, or a colleague's by the key in the history of a record. */
  getEmail(user_mail_key: string): Observable<EmailDetails> {
    return this.#get<Partial<EmailDetails>>(one(user_mail_key)).pipe(map(fillEmailDetails));
  }

  updateEmail(
    { user_mail_key, deal }: Changed,
    action: EmailAction,
    contact?: { db_id: string; contact_type: ContactKind },
  ): Observable<unknown> {
    const body = { action, ...(action === 'link_deal' && { deal }), ...(contact && { contact }) };
    return this.#requests.new_post(this.#api.apiUrl() + one(user_mail_key), JSON.stringify({ email: body }));
  }

  /** Moves the e-mail to the trash. */
  deleteEmail(user_mail_key: string): Observable<unknown> {
    return this.#requests.new_delete(this.#api.apiUrl() + one(user_mail_key));
  }

  /** The reply's `message` is a translation key. */
  sendEmail(
    email: Partial<OutgoingEmail>,
    attachments: readonly File[] = [],
  ): Observable<{ message: string; db_key: string }> {
    const form = new FormData();
    // Sent as a file, because a text with pictures can exceed the size limit of form fields.
    form.append('email', new Blob([JSON.stringify(email)], { type: 'application/json' }), 'email.json');
    for (const file of attachments) form.append('uploadFile', file, file.name);
    return this.#requests.new_postForm(`${this.#api.apiUrl()}/emails`, form);
  }

  #list(path: string, query: string): Observable<EmailList> {
    return this.#get<Partial<EmailList>>(path, query).pipe(
      map(({ mails, cursor }) => ({ mails: (mails ?? []).map(fillEmail), cursor: cursor ?? '' })),
    );
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }
}

const one = (key: string): string => `/email/${encodeURIComponent(key)}`;
