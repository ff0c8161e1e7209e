import { settings } from '#platform/settings';

/** Paths of the REST service that answer without a sign-in. */
const PUBLIC = [
  /^\/property-shared/i,
  /^\/signup/i,
  /^\/user\/emailvalid/i,
  /^\/contacts\/profile-image/i,
  /^\/reports\/[\w+.-]*\/view\/[\w+.-]*/i,
];

/** Whose a request is: ours with the user's headers, ours without, or somebody else's. */
export function addresseeOf(url: string): 'signed-in' | 'public' | 'outside' {
  const { pathname, origin } = new URL(url, settings.apiUrl);
  const api = new URL(settings.apiUrl);
  if (origin !== api.origin || !`${pathname}/`.startsWith(`${api.pathname}/`)) return 'outside';
  // Only the path counts: a search for "v1/signup" is still a search.
  const path = pathname.slice(api.pathname.length);
  return PUBLIC.some((pattern) => pattern.test(path)) ? 'public' : 'signed-in';
}
