import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { Email, EmailAction, EmailDetails, EmailList, MailFilterType, MailLabel, OutgoingEmail } from './email';

/** What names an e-mail, and the deal that it is linked to. */
type Changed = Pick<Email, 'user_mail_key'> & Partial<Pick<Email, 'deal'>>;

/** The user's mailbox, as the server keeps it in step with the user's own mail account. */
@Injectable({ providedIn: 'root' })
export class MailService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** A page of a folder, the latest first. */
  getEmails(label: MailLabel, cursor?: string | null, filter?: MailFilterType | null): Observable<EmailList> {
    return this.#get('/emails', toQueryText({ label, ...(cursor && { cursor }), ...(filter && { filter }) }));
  }

  /** From all folders. */
  searchEmail(text: string, cursor?: string | null): Observable<EmailList> {
    return this.#get('/emails/search', toQueryText({ search_text: text, ...(cursor && { cursor }) }));
  }

  /** Also of an e-mail that the history of a record tells of, by the key that stands there. The user's own is read from then on. */
  getEmail(user_mail_key: string): Observable<EmailDetails> {
    return this.#get(one(user_mail_key));
  }

  updateEmail(
    { user_mail_key, deal }: Changed,
    action: EmailAction,
    contact?: { db_id: string; contact_type: ContactKind },
  ): Observable<unknown> {
    const body = { action, ...(action === 'link_deal' && { deal }), ...(contact && { contact }) };
    return this.#requests.new_post(this.#api.apiUrl() + one(user_mail_key), JSON.stringify({ email: body }));
  }

  /** Into the trash. */
  deleteEmail(user_mail_key: string): Observable<unknown> {
    return this.#requests.new_delete(this.#api.apiUrl() + one(user_mail_key));
  }

  /** The answer's message is the key of a text. */
  sendEmail(email: OutgoingEmail, attachments: readonly File[] = []): Observable<{ message: string; db_key: string }> {
    const form = new FormData();
    // As a file: a text with pictures in it is larger than a form's plain fields may be.
    form.append('email', new Blob([JSON.stringify(email)], { type: 'application/json' }), 'email.json');
    for (const file of attachments) form.append('uploadFile', file, file.name);
    return this.#requests.new_postForm(`${this.#api.apiUrl()}/emails`, form);
  }

  #get<T>(path: string, query = ''): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, query);
  }
}

const one = (key: string): string => `/email/${encodeURIComponent(key)}`;
