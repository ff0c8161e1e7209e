/**
 * Empty without a mail account. While it is "pending" the user still has to allow the access at the mail
 * provider; when the provider has taken it back, the account is "stopped" and no e-mail comes or goes.
 */
export const MailStatus = { None: '', Pending: 'pending', Active: 'active', Stopped: 'stopped' } as const;
export type MailStatus = (typeof MailStatus)[keyof typeof MailStatus];

/** The mail account that a user's mailbox follows. */
export interface MailConfig {
  email: string;
  /** Whom recipients see as the sender. */
  name: string;
  /** The provider's mail server. */
  host: string;
  status: MailStatus;
  /** Markup. */
  signature: string;
  display_signature: boolean;
}

export function fillMailConfig(given: Partial<MailConfig> = {}): MailConfig {
  return { email: '', name: '', host: '', status: MailStatus.None, signature: '', display_signature: false, ...given };
}
