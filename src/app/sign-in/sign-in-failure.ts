import { IdentityError } from '#platform/identity/identity';

export interface SignInFailure {
  /** The field that the message is about, if any. */
  field?: 'email' | 'password';
  message: string;
}

const MESSAGES: Record<string, string> = {
  'wrong-password': 'wrong_password',
  'user-not-found': 'user_not_registered',
  'no-connection': 'sign_in_no_connection',
};

/** The message for an error of the identity service. */
export function signInFailure(error: unknown): SignInFailure {
  const reason = error instanceof IdentityError ? error.reason : '';
  const field = reason === 'wrong-password' ? 'password' : reason === 'user-not-found' ? 'email' : undefined;
  return { message: MESSAGES[reason] ?? 'sign_in_failed', ...(field && { field }) };
}
