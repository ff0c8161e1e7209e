import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { UserProfile } from '#core/user/user-profile';
import type { InitialConfig } from './signup';

/** The new user as the server takes them. */
export interface SignupData {
  email: string;
  profile: Partial<UserProfile>;
  /** The code of an invitation, for somebody who joins an agency. */
  token?: string;
}

export interface SignupReply {
  uid: string;
  /** The agency that the account belongs to. */
  database: string;
}

export interface Invitation {
  email: string;
  profile: Partial<UserProfile>;
}

/** Makes new accounts. Nobody needs to be signed in for it. */
@Injectable({ providedIn: 'root' })
export class SignupService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  createAccount(
    signup: SignupData,
    credentials: { password: string },
    userAlreadyHasAccount = false,
    initialConfig?: InitialConfig,
  ): Observable<SignupReply> {
    const body = {
      signup: { ...signup, password: credentials.password, ...(userAlreadyHasAccount && { userAlreadyHasAccount }) },
      ...(initialConfig && { initial_config: initialConfig }),
    };
    return this.#requests.new_post<SignupReply>(this.#address(), JSON.stringify(body));
  }

  /** The nickname itself, or one like it where somebody has it already. */
  freeNickname(nickname: string): Observable<string> {
    return this.#requests
      .new_get<{ free: string }>(`${this.#address()}/nickname`, toQueryText({ nickname }))
      .pipe(map((reply) => reply.body.free));
  }

  /** Whom the invitation is for. */
  readInvitation(token: string): Observable<Invitation> {
    return this.#requests.read<Invitation>(`${this.#address()}/invitation`, toQueryText({ token }));
  }

  #address(): string {
    return `${this.#api.apiUrl()}/signup`;
  }
}
