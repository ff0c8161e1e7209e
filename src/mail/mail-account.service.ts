import { DOCUMENT, inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, throwError } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { failWith, type RequestError } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import { fillMailConfig, type MailConfig } from './mail-config';

/** The user's own mail account. Requests fail with a translation key. */
@Injectable({ providedIn: 'root' })
export class MailAccountService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #window = inject(DOCUMENT).defaultView;

  getMailConfig(): Observable<MailConfig> {
    return this.#requests.new_get<MailConfig>(this.#address()).pipe(
      map(({ body }) => fillMailConfig(body)),
      failWith('error_get_settings_email'),
    );
  }

  /** Returns the saved configuration, or the provider's address where the user has to allow the access first. */
  saveMailConfig(mail_config: MailConfig): Observable<MailConfig | string> {
    return this.#requests
      .new_post<{ mail_config: MailConfig; authentication?: string }>(this.#address(), JSON.stringify({ mail_config }))
      .pipe(
        map((saved) => saved.authentication ?? fillMailConfig(saved.mail_config)),
        catchError(asKey),
      );
  }

  removeMailAccount(email: string): Observable<unknown> {
    return this.#requests.new_delete(this.#address(), toQueryText({ email })).pipe(catchError(asKey));
  }

  /** Takes the user to the mail provider, which leads back to the mail page. */
  redirectUserToMailAuthenticationPage(address: string): void {
    if (/^https?:/i.test(address)) this.#window?.location.assign(address);
  }

  #address(): string {
    return `${this.#api.apiUrl()}/user/mail-config`;
  }
}

/** The server sends translation keys as messages. */
const asKey = ({ message }: RequestError): Observable<never> => throwError(() => message);
