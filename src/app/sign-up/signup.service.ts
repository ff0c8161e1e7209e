import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { UserProfile } from '#core/user/user-profile';
import type { InitialConfig } from './signup';

/** The new user in the server's format. */
export interface SignupData {
  email: string;
  profile: Partial<UserProfile>;
  /** The code of an invitation to an agency. */
  token?: string;
}

export interface SignupReply {
  uid: string;
  /** The new account's agency. */
  database: string;
}

export interface Invitation {
  email: string;
  profile: Partial<UserProfile>;
}

/** Creates accounts. Its requests need no signed-in user. */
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

  /** Emits the nickname if it is free, otherwise a similar one. */
  freeNickname(nickname: string): Observable<string> {
    return this.#requests
      .new_get<{ free: string }>(`${this.#address()}/nickname`, toQueryText({ nickname }))
      .pipe(map((reply) => reply.body.free));
  }

  /** The data of the invited user. */
  readInvitation(token: string): Observable<Invitation> {
    return this.#requests.read<Invitation>(`${this.#address()}/invitation`, toQueryText({ token }));
  }

  #address(): string {
    return `${this.#api.apiUrl()}/signup`;
  }
}
