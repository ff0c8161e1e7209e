/**
 * Empty without a mail account. "pending" until the user has allowed the access at the mail provider. "stopped" after
 * the provider has withdrawn the access: no e-mails are sent or received.
 */
export const MailStatus = { None: '', Pending: 'pending', Active: 'active', Stopped: 'stopped' } as const;
export type MailStatus = (typeof MailStatus)[keyof typeof MailStatus];

export interface MailConfig {
  email: string;
  /** The sender's name. */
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
