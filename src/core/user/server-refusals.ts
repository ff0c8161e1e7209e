/** Messages of the identity service. */
export const accountRefusals = {
  nicknameTaken: 'nickname-exists',
  accountExists: 'email-exists',
  wrongPassword: 'wrong-password',
  weakPassword: 'weak-password',
  resetExpired: 'reset-expired',
} as const;
