/*
 * Plays both sides of an OAuth sign-in with one stored grant per user. The credentials endpoint
 * creates or reuses the grant and gives out its token, the authorize endpoint stores a fresh code
 * and redirects back, and the last endpoint exchanges token and code for the time of
 * authorization. The last two are public, so they find agency and user through the token alone.
 */
import { randomBytes } from 'node:crypto';
import { HIDDEN_KEY, type OruloDetails } from '#integrations/integration';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { integrationOf } from './entries.ts';

/** A user's authorization at the network of buildings. */
interface Grant extends Stored {
  uid: string;
  /** Identifies the user when the network redirects back. It starts with the agency's key and can be used once. */
  token: string;
  /** The code from the network's page; empty before the user has signed in there. */
  auth_code: string;
  authorized_at: string | null;
}

const grants = openOnce<Grant>({
  name: 'orulo_grant',
  columns: { uid: (grant) => grant.uid, token: (grant) => grant.token },
});

const CLIENT_ID = 'kavori-simulado';
/**
 * 18 bytes give 24 characters without a dot, so the last dot in a token separates the agency's key
 * from the random part.
 */
const random = (): string => randomBytes(18).toString('base64url');

/** Authorizes users at the network of buildings. The network's own sign-in page is simulated and accepts everybody. */
export function registerOrulo(services: Services): void {
  const { api } = services;
  const records = grants(services);
  const byToken = (token: string): { database: string; grant: Grant } => {
    const database = token.slice(0, token.lastIndexOf('.'));
    return { database, grant: records.all(database, { token })[0] ?? refuse(403, 'Invalid token') };
  };

  api.get('/orulo/credentials', {}, ({ database, user: { uid } }): OruloDetails => {
    if (!integrationOf(services, database, 'orulo')?.active) refuse(400, 'orulo_integration_error');
    const grant =
      records.all(database, { uid })[0] ??
      records.insert(database, { uid, token: `${database}.${random()}`, auth_code: '', authorized_at: null });
    return {
      client_id: CLIENT_ID,
      client_secret: HIDDEN_KEY,
      token_params: grant.token,
      authorized_at: grant.authorized_at,
    };
  });

  api.public('GET', '/orulo/oauth/authorize', ({ query, request, reply }) => {
    const back = URL.parse(query['redirect_uri'] ?? '');
    // The code is appended to this address, so both the origin and the exact path must be the
    // server's own.
    const isOurs =
      back?.origin === new URL(`${request.protocol}://${request.host}`).origin && back.pathname === '/v1/orulo/auth';
    if (!back || !isOurs || query['client_id'] !== CLIENT_ID || query['response_type'] !== 'code')
      return refuse(400, 'Invalid request');
    const { database, grant } = byToken(back.searchParams.get('auth_token') ?? '');
    const auth_code = random();
    records.update(database, grant.db_id, { auth_code });
    back.searchParams.set('code', auth_code);
    // Only path and query go into the redirect, which keeps the browser on the host it is already
    // on.
    reply.status(302).header('location', back.pathname + back.search);
    return '';
  });

  api.public('GET', '/orulo/auth', ({ query, reply }) => {
    const { database, grant } = byToken(query['auth_token'] ?? '');
    // The stored code is empty before the sign-in and after use. Without the first check an empty
    // code in the request would match it.
    if (!grant.auth_code || query['code'] !== grant.auth_code) refuse(403, 'Invalid code');
    // The new token and the emptied code make the used link worthless.
    const spent = { token: `${database}.${random()}`, auth_code: '' };
    records.update(database, grant.db_id, { ...spent, authorized_at: new Date().toISOString() });
    reply.type('text/html; charset=utf-8');
    return '<!doctype html><title>Kavori</title><p>Autorizado (simulação). <a href="/">Voltar ao Kavori</a></p>';
  });
}
