import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';
import { fillMailConfig, type MailConfig, MailStatus } from '#mail/mail-config';

/** The part of a mail account that users can't write, because it decides the sender's address. */
export type MailAccount = Pick<MailConfig, 'email' | 'name' | 'host' | 'status'> & {
  uid: string;
  /** The access was allowed at least once, so there is a mailbox to show. */
  linked: boolean;
  /** The digest of the code for a pending visit to the provider's page. */
  visit?: string;
};
type WithConfig = UserProfile & { mail_config?: Partial<MailConfig> };

const ADDRESS = /^[^\s@,;<>"]+@[^\s@,;<>"]+\.[^\s@,;<>".]+$/;
export const plainAddress = (address: unknown): string =>
  String(address ?? '')
    .trim()
    .toLowerCase();

export const isAddress = (text: string): boolean => ADDRESS.test(text);

export function mailAccount({ documents }: Pick<Services, 'documents'>, uid: string): MailAccount | undefined {
  return documents.get<MailAccount>('mailAccount', uid);
}

export const hasMailbox = (services: Pick<Services, 'documents'>, uid: string): boolean =>
  mailAccount(services, uid)?.linked === true;

/** Finds the user with this address, first among mail accounts and then among sign-ins. */
export function ownerOf(
  { documents, accounts }: Pick<Services, 'documents' | 'accounts'>,
  address: string,
): string | undefined {
  return (
    documents.find<MailAccount>('mailAccount', { email: plainAddress(address) })[0]?.id ??
    accounts.byEmail(address)?.uid
  );
}

export function mailConfigOf(services: Pick<Services, 'documents'>, uid: string): MailConfig {
  const { signature = '', display_signature = false } =
    services.documents.get<WithConfig>('usersProfile', uid)?.mail_config ?? {};
  const { email = '', name = '', host = '', status = '' } = mailAccount(services, uid) ?? {};
  return fillMailConfig({ email, name, host, status, signature, display_signature });
}

/** Removes the access to the mailbox, and keeps the signature. */
export function disconnectMailbox(services: Pick<Services, 'documents'>, uid: string): void {
  if (mailAccount(services, uid))
    keepMailConfig(services, uid, { ...mailConfigOf(services, uid), email: '', host: '', status: MailStatus.None });
}

/** Stores the configuration with a copy in the profile, where clients read the signature. */
export function keepMailConfig(
  services: Pick<Services, 'documents'>,
  uid: string,
  { signature, display_signature, ...account }: MailConfig,
  visit?: string,
): void {
  const linked =
    account.status === MailStatus.Active || (account.status !== MailStatus.None && hasMailbox(services, uid));
  services.documents.set('mailAccount', uid, {
    ...account,
    uid,
    linked,
    ...(visit && { visit }),
  } satisfies MailAccount);
  services.documents.update('usersProfile', uid, { mail_config: { ...account, signature, display_signature } });
}
