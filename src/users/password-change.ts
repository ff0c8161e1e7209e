export interface PasswordChange {
  /** The present one. */
  password: string;
  newPassword: string;
}
