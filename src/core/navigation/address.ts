/*
 * Translates between a page's pattern with parameters and the text after "#/" in the browser's
 * address. Formatting fills the pattern from left to right; finding tries the registered patterns
 * against the segments of the hash and keeps the most specific match. Both directions rely on the
 * same markers, so a change to ":", "?" or "*" affects both.
 */
import type { AddressedPage, KnownScreen } from './area';
import type { ScreenParams } from './screen';

const nameIn = (part: string): string => part.replace(/^:|[?*]$/g, '');

/** The part of a page's address after "#/": "contacts/:show?" with {show: "person-12"} gives "contacts/person-12". */
export function formatAddress(pattern: string, params: ScreenParams): string {
  const parts: string[] = [];
  for (const part of pattern.split('/')) {
    if (!part.startsWith(':')) {
      parts.push(part);
      continue;
    }
    const value = params[nameIn(part)];
    // A gap ends the address, because a later value would slide into the wrong position: {tab:
    // "notes"} without deal_id gives just "deal". The number 0 is not a gap.
    if (value === undefined || value === null || (value === '' && !part.endsWith('*'))) break;
    parts.push(encodeURIComponent(String(value)));
  }
  return parts.join('/');
}

/** The pattern up to its first parameter: "contacts" for "contacts/:show?". */
export function fixedPart(pattern: string): string {
  return pattern.replace(/\/?:.*$/, '');
}

/** The page of an address. If several patterns match, the one with the most fixed parts wins. */
export function findAddress(entries: Iterable<KnownScreen>, hash: string): AddressedPage | undefined {
  const [path = '', query] = hash.replace(/^#?\/?/, '').split('?');
  const given = path.split('/').filter(Boolean);
  if (!given.length) return undefined;
  let best: (AddressedPage & { fixed: number }) | undefined;
  for (const entry of entries) {
    const params = entry.address === undefined ? undefined : matchAddress(entry.address.split('/'), given);
    if (!params) continue;
    const fixed = entry.address!.split('/').filter((part) => !part.startsWith(':')).length;
    // On a tie the earlier entry stays. "contacts/new" has two fixed parts and beats
    // "contacts/:show?" with one.
    if (!best || fixed > best.fixed) best = { entry, params, fixed };
  }
  if (!best) return undefined;
  const { entry, params } = best;
  const asked = [...new URLSearchParams(query)].filter(([name]) => entry.query?.includes(name));
  // Path parameters are spread last, so they win over a query parameter of the same name.
  return { entry, params: { ...Object.fromEntries(asked), ...params } };
}

function matchAddress(pattern: string[], given: string[]): ScreenParams | undefined {
  if (given.length > pattern.length) return undefined;
  const params: ScreenParams = {};
  // Walks the pattern, not the given segments, so that a missing required part is noticed.
  for (const [i, part] of pattern.entries()) {
    const value = given[i];
    if (!part.startsWith(':')) {
      if (part !== value) return undefined;
    } else if (value !== undefined) {
      params[nameIn(part)] = decode(value);
    } else if (!/[?*]$/.test(part)) {
      return undefined;
    }
  }
  return params;
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text; // an incomplete "%" escape
  }
}
