import { withFileHost } from '#platform/files/file-addresses';
import { RequestError } from './request-error';

/**
 * Reads a reply, which may be empty. Fails if it can't come from the services, whatever its status: if it isn't JSON, or
 * if it lacks `key`, such as the `db_id` of a new record. Proxies answer with pages of their own, also with status 200.
 */
export function parseReply<T>(text: string | null, key?: string): T {
  const reply = parsed(text || '{}') as Record<string, unknown> | null | undefined;
  if (reply === undefined || (key && !reply?.[key])) throw new RequestError(502, '500');
  return reply as T;
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(withFileHost(text));
  } catch {
    return undefined;
  }
}
