export interface PasswordChange {
  /** The current password. */
  password: string;
  newPassword: string;
}
