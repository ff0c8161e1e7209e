/*
 * Registers the HTTP routes for accounts and for the e-mails that password resets leave behind.
 * Handlers take fields from the body with `text` and pass them to `accounts`, which does the work.
 * A reset request writes a row to `mails`, whose link opens the GET page, and that page's form
 * posts the code and password back to the same path.
 */
import type { FastifyInstance } from 'fastify';
import { refuse } from '#local/refusal';
import { shapeOf } from '#local/rest/shapes';
import type { Database } from '#local/store/database';
import type { Accounts } from './accounts.ts';
import { type Mail, mailsPage, newPasswordPage, wordsFor } from './identity-pages.ts';

/**
 * Compared with a lower-cased name without its port, so entries must be lower case. The IPv6
 * address keeps its brackets.
 */
const OWN_NAMES = ['localhost', '127.0.0.1', '[::1]'];

const sent = shapeOf<Partial<Record<'email' | 'password' | 'refreshToken' | 'code', string>>>('identity');
/**
 * A body of the wrong shape is refused, while a missing field becomes an empty string for
 * `accounts` to judge.
 */
const text = (body: unknown, field: keyof ReturnType<typeof sent.check>): string => sent.check(body)[field] ?? '';

/** Sign-in, renewal, sign-out and password reset. E-mails are only stored; see the route that shows them. */
export async function identityRoutes(app: FastifyInstance, accounts: Accounts, db: Database): Promise<void> {
  // Runs at each registration, so it must leave an existing table alone.
  db.exec('CREATE TABLE IF NOT EXISTS mails (id INTEGER PRIMARY KEY, data TEXT)');

  app.post('/sign-in', ({ body }) => accounts.signIn(text(body, 'email'), text(body, 'password')));
  app.post('/renew', ({ body }) => accounts.renew(text(body, 'refreshToken')));
  app.post('/sign-out', ({ body }) => {
    accounts.signOut(text(body, 'refreshToken'));
    return {};
  });
  app.post('/password-reset', ({ body, headers, protocol, host }) => {
    const words = wordsFor(headers['accept-language']);
    // One transaction, so that a mail that can't be stored also undoes what the reset has written
    // to this database.
    return db.transaction(() => {
      const { account, code } = accounts.startPasswordReset(text(body, 'email'));
      const mail: Mail = {
        to: account.email,
        subject: words.subject,
        text: words.mail,
        link: `${protocol}://${host}/identity/new-password?code=${code}`,
        sent_at: new Date().toISOString(),
      };
      db.run('INSERT INTO mails (data) VALUES (?)', JSON.stringify(mail));
      return {};
    });
  });
  app.get('/new-password', ({ headers }, reply) =>
    reply.type('text/html').send(newPasswordPage(wordsFor(headers['accept-language']))),
  );
  app.post('/new-password', ({ body }) => {
    accounts.resetPassword(text(body, 'code'), text(body, 'password'));
    return {};
  });
  app.get('/mails', ({ headers, hostname }, reply) => {
    // Only the user of this machine may read its e-mails. Refuse other origins, and foreign host names that point here.
    if (!OWN_NAMES.includes(hostname.toLowerCase())) refuse(403, 'no-permission');
    // Browsers send `none` when the user opens the address directly. Clients that don't send the
    // header, such as the tests, pass on the host name alone.
    if (headers['sec-fetch-site'] && !['same-origin', 'none'].includes(String(headers['sec-fetch-site'])))
      refuse(403, 'no-permission');
    // Newest first, and no more than 50 of them.
    const mails = db
      .all<{ data: string }>('SELECT data FROM mails ORDER BY id DESC LIMIT 50')
      .map((row) => JSON.parse(row.data) as Mail);
    return reply.type('text/html').send(mailsPage(mails));
  });
}
