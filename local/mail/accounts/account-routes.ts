/*
 * Lets users connect a mailbox to their account, change its settings and disconnect it. Saving a
 * new address or host leaves the account pending and returns a link with a one-time code. The
 * public page behind that link finds the account by the code's digest, and its answer sets the
 * final status. Unseen mail is counted again whenever access is answered or removed.
 */
import { randomBytes } from 'node:crypto';
import type { UserProfile } from '#core/user/user-profile';
import { digest } from '#local/identity/accounts';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { logUser } from '#local/timeline/user-logs';
import { type MailConfig, MailStatus } from '#mail/mail-config';
import {
  disconnectMailbox,
  isAddress,
  keepMailConfig,
  type MailAccount,
  mailConfigOf,
  ownerOf,
  plainAddress as plain,
} from './mail-accounts.ts';
import { countUnseen } from '../mail-records.ts';
import { providerPage, wordsFor } from './provider-page.ts';

const HOST = /^[a-z\d-]+(\.[a-z\d-]+)+$/i;

export function registerMailAccounts(services: Services): void {
  const { api, documents } = services;
  const countAll = (uid: string): void => {
    for (const database of documents.get<UserProfile>('usersProfile', uid)?.databases ?? [])
      countUnseen(services, database, uid);
  };

  api.get('/user/mail-config', {}, ({ user }) => mailConfigOf(services, user.uid));

  api.post<{ mail_config?: Partial<MailConfig> }>(
    '/user/mail-config',
    {},
    ({ user: { uid }, database, body, request }) => {
      const before = mailConfigOf(services, uid);
      // Fields that the body leaves out keep their stored values.
      const { email, name, host, signature, display_signature } = { ...before, ...body.mail_config };
      const next = {
        email: plain(email),
        name: String(name).trim(),
        host: plain(host),
        signature: String(signature),
        display_signature: display_signature === true,
      };
      if (!isAddress(next.email) || !next.name || !HOST.test(next.host)) refuse(400, 'mailAccountInvalid');
      // An address without an owner counts as the user's own, and so does the one already in use.
      if ((ownerOf(services, next.email) ?? uid) !== uid) refuse(409, 'mailAccountTaken');
      // Access holds for one address at one host, so a new name or signature keeps it, while a
      // change of either asks again.
      const allowed = before.status === MailStatus.Active && before.email === next.email && before.host === next.host;
      // Only the digest is stored; the code itself leaves the server just once, in the link below.
      const visit = allowed ? undefined : randomBytes(24).toString('base64url');
      const mail_config = { ...next, status: allowed ? MailStatus.Active : MailStatus.Pending };
      keepMailConfig(services, uid, mail_config, visit && digest(visit));
      logUser(services, database, uid, {
        log_type: 'mail_config',
        action: before.email ? 'update' : 'create',
        details: { title: next.email },
      });
      return {
        mail_config,
        ...(visit && { authentication: `${request.protocol}://${request.host}/v1/mail-provider/${visit}` }),
      };
    },
  );

  api.delete('/user/mail-config', {}, ({ user: { uid }, database, query }) => {
    const { email } = mailConfigOf(services, uid);
    // The client must name the connected address; spaces around it and capitals don't matter.
    if (plain(query['email'] ?? '') !== email) refuse(404, 'mailAccountNotFound');
    disconnectMailbox(services, uid);
    countAll(uid);
    logUser(services, database, uid, { log_type: 'mail_config', action: 'delete', details: { title: email } });
    return {};
  });

  // Simulates the mail provider's page, which asks the user to allow the access.
  const visited = (code: string): MailAccount | undefined =>
    documents.find<MailAccount>('mailAccount', { visit: digest(code) })[0]?.data;
  api.public('GET', '/mail-provider/:code', ({ params, request, reply }) => {
    reply.type('text/html');
    return providerPage(wordsFor(request.headers['accept-language']), visited(params['code']!)?.email);
  });
  // Saving without a `visit` leaves the code out of the record, so a second answer gets 410. The
  // GET above only reads and doesn't use the code up.
  api.public<{ allowed?: boolean }>('POST', '/mail-provider/:code', ({ params, body }) => {
    const { uid, linked } = visited(params['code']!) ?? refuse(410, 'expired');
    // A mailbox that was allowed before becomes stopped, for example when the user changes its
    // host and then refuses; one never allowed stays pending.
    const refused = linked ? MailStatus.Stopped : MailStatus.Pending;
    keepMailConfig(services, uid, {
      ...mailConfigOf(services, uid),
      status: body.allowed === true ? MailStatus.Active : refused,
    });
    countAll(uid);
    return {};
  });
}
