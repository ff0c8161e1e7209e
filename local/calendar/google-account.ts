/*
 * Simulates the link between a user and Google Calendar by storing a state for the user in a
 * record that is written on first need. authorizeUrl hands out the address of a public page; its
 * GET shows a text and button that fit the state, and its POST moves the state to linked or lost.
 * After a loss, requireGoogleAccount refuses a save and puts the state back to none. The page and
 * the DELETE route exist only once registerGoogleAccounts has run.
 */
import { randomUUID } from 'node:crypto';
import { refuse } from '#local/refusal';
import type { Call, PublicCall } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

/** A user's simulated Google Calendar account. */
interface GoogleAccount extends Stored {
  uid: string;
  /** A secret in the address of the account's page, so that only this user can open it. */
  key: string;
  /** "lost" when the user has ended Kavori's access at Google. */
  state: 'none' | 'linked' | 'lost';
}

const accounts = openOnce<GoogleAccount>({
  name: 'google_account',
  columns: { uid: (account) => account.uid, key: (account) => account.key },
  orders: [['uid'], ['key']],
});

type Caller = Pick<Call, 'database' | 'user'>;

function accountOf(services: Services, { database, user }: Caller): GoogleAccount {
  const [known] = accounts(services).all(database, { uid: user.uid });
  // The key is made once, with the record. Later updates change only the state, so the page keeps
  // its address when access is withdrawn and given again.
  return known ?? accounts(services).insert(database, { uid: user.uid, key: randomUUID(), state: 'none' });
}

/** The address of the consent page; an empty object when an account is linked. */
export function authorizeUrl(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'request'>,
): { google_authorize_url?: string } {
  const { key, state } = accountOf(services, call);
  // Both "none" and "lost" go on to get an address, so a user can link again right after
  // withdrawing.
  if (state === 'linked') return {};
  const { protocol, host } = call.request;
  return { google_authorize_url: `${protocol}://${host}/v1/google-calendar/${call.database}/${key}` };
}

/** Refuses one save when Google has ended Kavori's access. The next save works without the Google Calendar. */
export function requireGoogleAccount(services: Services, call: Caller): void {
  // Reads without accountOf, so a save writes no record for a user who has never asked to link. A
  // missing account passes like "none".
  const [account] = accounts(services).all(call.database, { uid: call.user.uid });
  if (account?.state !== 'lost') return;
  refuse(403, 'Google association lost', () =>
    accounts(services).update(call.database, account.db_id, { state: 'none' }),
  );
}

export function registerGoogleAccounts(services: Services): void {
  const { api } = services;
  const records = accounts(services);
  // Ending the link from within the app leads to "none", not "lost", so the next save is not
  // refused.
  api.delete('/google-calendar', {}, (call) => {
    records.update(call.database, accountOf(services, call).db_id, { state: 'none' });
    return {};
  });

  const found = ({ params }: Pick<PublicCall, 'params'>): GoogleAccount =>
    records.all(params['database']!, { key: params['key']! })[0] ?? refuse(404, 'Not found');
  api.public('GET', '/google-calendar/:database/:key', (call) => {
    const linked = found(call).state === 'linked';
    // The page reloads itself after a withdrawal. A stored copy would still show the old text and
    // button.
    void call.reply.type('text/html; charset=utf-8').header('cache-control', 'no-store');
    return page(linked);
  });
  api.public<{ linked?: boolean }>('POST', '/google-calendar/:database/:key', (call) => {
    const account = found(call);
    // A body without "linked" counts as a withdrawal, just like false.
    records.update(call.params['database']!, account.db_id, { state: call.body.linked ? 'linked' : 'lost' });
    return {};
  });
}

function page(linked: boolean): string {
  const [text, button] = linked
    ? [
        'O Kavori mantém esta agenda em dia. Kavori keeps this calendar up to date.',
        'Retirar o acesso · Withdraw access',
      ]
    : ['O Kavori pede acesso à sua agenda. Kavori asks for access to your calendar.', 'Permitir · Allow'];
  // The button posts the opposite of the state shown: a linked page sends {"linked":false} and
  // reloads, while the consent page sends {"linked":true} and goes to the calendar.
  return `<!doctype html><html lang="pt-BR"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>Google Agenda (simulado)</title>
<style>body{font:16px/1.5 system-ui;max-width:416px;margin:48px auto;padding:0 24px;color:#17242e}a{color:#1f6aa5}
button{font:inherit;font-weight:600;min-height:48px;width:100%;border:0;border-radius:8px;background:#23425a;color:#fff}</style>
<h1>Google Agenda (simulado)</h1><p>${text}</p><button>${button}</button><p><a href="/#/calendar">Kavori</a></p>
<script>document.querySelector('button').onclick = async () => {
  await fetch(location.href, { method: 'POST', headers: { 'content-type': 'application/json' }, body: '{"linked":${!linked}}' });
  ${linked ? 'location.reload()' : "location.href = '/#/calendar'"};
};</script></html>`;
}
