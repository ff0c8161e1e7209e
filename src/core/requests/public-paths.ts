import { settings } from '#platform/settings';

/** Paths of our REST service that need no sign-in. */
const PUBLIC = [
  /^\/property-shared/i,
  /^\/signup/i,
  /^\/user\/emailvalid/i,
  /^\/contacts\/profile-image/i,
  /^\/reports\/[\w+.-]*\/view\/[\w+.-]*/i,
];

/**
 * Whether the request goes to our service with the user's headers, to our service without them, or to another server.
 */
export function addresseeOf(url: string): 'signed-in' | 'public' | 'outside' {
  const { pathname, origin } = new URL(url, settings.apiUrl);
  const api = new URL(settings.apiUrl);
  // The path of an address without one is "/".
  const base = api.pathname.replace(/\/$/, '');
  if (origin !== api.origin || !`${pathname}/`.startsWith(`${base}/`)) return 'outside';
  // Ignore the query: it may contain such a path.
  const path = pathname.slice(base.length);
  return PUBLIC.some((pattern) => pattern.test(path)) ? 'public' : 'signed-in';
}
