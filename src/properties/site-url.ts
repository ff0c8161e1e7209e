import { foldAccents } from '#core/texts/fold-accents';

/** What stands in front of a property's own part of its address on the agency's site. */
export interface SiteBase {
  domain: string;
  addition: string;
  /** "Imóvel", in the language of whoever edits. */
  word: string;
}

/** A text as it stands in an address: small letters, digits and dashes. */
export function toSiteUrlText(text: string): string {
  return foldAccents(text.replaceAll('²', '2'))
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
}

export function joinSitePropertyPath({ domain, addition, word }: SiteBase, segments: readonly string[]): string {
  return [domain, ...[addition, toSiteUrlText(word), ...segments].filter(Boolean)].join('/');
}

/** The address ends in the property's code, once; a record that has none yet gets it from the server. */
export function withCode(url: string, code: string): string {
  return !url || !code || code === '0' || url.endsWith(`-code-${code}`) ? url : `${url}-code-${code}`;
}

export function withoutCode(url: string, code: string): string {
  return url.endsWith(`-code-${code}`) ? url.slice(0, -`-code-${code}`.length) : url;
}

/** A stored address that is older than the agency's addition gets it. */
export function applySiteUrlAddition(url: string, addition: string): string {
  const [domain = '', ...path] = url.split('/');
  if (!addition || !path.length || path[0] === addition) return url;
  // With more than the word and the name, what stands first was an earlier addition.
  return [domain, addition, ...(path.length > 2 ? path.slice(1) : path)].join('/');
}

/** The part of the address that people may edit. */
export function removeSiteUrlDomainPath(url: string, addition: string, code: string): string {
  const steps = url.split('/');
  return withoutCode(`/${steps.slice(addition && steps.length > 3 ? 3 : 2).join('/')}`, code);
}

/** The whole address for an edited part; empty where nothing of it is left. Only with an addition may it have several steps. */
export function typedSiteUrl(typed: string, base: SiteBase, code: string): string {
  const text = withoutCode(typed.trim(), code).replace(/^\//, '');
  const steps = (base.addition ? text.replaceAll('//', '-').split('/') : [text]).map(toSiteUrlText).filter(Boolean);
  return steps.length ? withCode(joinSitePropertyPath(base, steps), code) : '';
}
