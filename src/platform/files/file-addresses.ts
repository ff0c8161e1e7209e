import { settings } from '../settings';

const PATH = '"/files/';

/**
 * Where files have a host of their own: the start of their addresses as JSON values. Undefined where the page's host
 * serves them.
 */
function prefixOnOtherHost(): string | undefined {
  const { origin } = new URL(settings.filesUrl, location.href);
  return origin === location.origin ? undefined : `"${origin}/files/`;
}

/**
 * Services name stored files by paths such as "/files/1.jpg", which would point to the page's host. Adds the host of
 * the files.
 */
export function withFileHost(json: string): string {
  const prefix = prefixOnOtherHost();
  return prefix ? json.replaceAll(PATH, prefix) : json;
}

/** Takes the host out again, for JSON that goes to the services. */
export function withoutFileHost(json: string): string {
  const prefix = prefixOnOtherHost();
  return prefix ? json.replaceAll(prefix, PATH) : json;
}
