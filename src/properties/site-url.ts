import { foldAccents } from '#core/texts/fold-accents';

/** The beginning of all property addresses on the agency's site. */
export interface SiteBase {
  domain: string;
  addition: string;
  /** The word "Imóvel" in the language of the user who edits. */
  word: string;
}

/** Turns a text into a part of an address: lower-case letters, digits and dashes. */
export function toSiteUrlText(text: string): string {
  return foldAccents(text.replaceAll('²', '2'))
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
}

export function joinSitePropertyPath({ domain, addition, word }: SiteBase, segments: readonly string[]): string {
  return [domain, ...[addition, toSiteUrlText(word), ...segments].filter(Boolean)].join('/');
}

/** Adds the property's code to the end of its address. For new properties the server does it. */
export function withCode(url: string, code: string): string {
  return !url || !code || code === '0' || url.endsWith(`-code-${code}`) ? url : `${url}-code-${code}`;
}

export function withoutCode(url: string, code: string): string {
  return url.endsWith(`-code-${code}`) ? url.slice(0, -`-code-${code}`.length) : url;
}

/** Adds the agency's addition to an address that was stored before the addition was set. */
export function applySiteUrlAddition(url: string, addition: string): string {
  const [domain = '', ...path] = url.split('/');
  if (!addition || !path.length || path[0] === addition) return url;
  // With more than two parts, the first one is an earlier addition.
  return [domain, addition, ...(path.length > 2 ? path.slice(1) : path)].join('/');
}

/** The part of the address that the user can edit. */
export function removeSiteUrlDomainPath(url: string, addition: string, code: string): string {
  const steps = url.split('/');
  return withoutCode(`/${steps.slice(addition && steps.length > 3 ? 3 : 2).join('/')}`, code);
}

/** The whole address for an edited part; empty if nothing valid remains. Slashes are only allowed with an addition. */
export function typedSiteUrl(typed: string, base: SiteBase, code: string): string {
  const text = withoutCode(typed.trim(), code).replace(/^\//, '');
  const steps = (base.addition ? text.replaceAll('//', '-').split('/') : [text]).map(toSiteUrlText).filter(Boolean);
  return steps.length ? withCode(joinSitePropertyPath(base, steps), code) : '';
}
