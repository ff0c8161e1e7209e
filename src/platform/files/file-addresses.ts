import { settings } from '../settings';

const PATH = '"/files/';

/** How a stored file's path begins as a value in JSON where the files lie on another host; nothing where it is the page's own. */
function elsewhere(): string | undefined {
  const { origin } = new URL(settings.filesUrl, location.href);
  return origin === location.origin ? undefined : `"${origin}/files/`;
}

/** The services name stored files by paths of the files' host; the page would look for them beside itself. */
export function withFileHost(json: string): string {
  const address = elsewhere();
  return address ? json.replaceAll(PATH, address) : json;
}

/** As the services know the files: for what goes back to them. */
export function withoutFileHost(json: string): string {
  const address = elsewhere();
  return address ? json.replaceAll(address, PATH) : json;
}
