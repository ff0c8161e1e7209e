/*
 * Passes sign-in and sign-out to the identity service, trimming the address but leaving the
 * password exactly as it was typed.
 */
import { inject, Injectable } from '@angular/core';
import { Identity, type IdentityUser } from '#platform/identity/identity';

@Injectable({ providedIn: 'root' })
export class AuthService {
  readonly #identity = inject(Identity);

  signIn(email: string, password: string): Promise<IdentityUser> {
    return this.#identity.signIn(email.trim(), password);
  }

  logout(): Promise<void> {
    return this.#identity.signOut();
  }
}
