import { escapeHtml } from './escape-html';

const TOP_LEVEL = [
  'aero|arpa|asia|a[cdefgilmnoqrstuwxz]|biz|b[abdefghijmnorstvwyz]|cat|com|coop|c[acdfghiklmnoruvxyz]|d[ejkmoz]|edu|e[cegrstu]',
  'f[ijkmor]|gov|g[abdefghilmnpqrstuwy]|h[kmnrtu]|info|int|i[delmnoqrst]|jobs|j[emop]|k[eghimnrwyz]|l[abcikrstuvy]',
  'mil|mobi|museum|m[acdghklmnopqrstuvwxyz]|name|net|n[acefgilopruz]|org|om|pro|p[aefghklmnrstwy]|qa|r[eouw]|s[abcdeghijklmnortuvyz]',
  'tel|travel|t[cdfghjklmnoprtvwz]|u[agkmsyz]|v[aceginu]|w[fs]|y[etu]|z[amw]',
].join('|');
const USER_SIGN = String.raw`(?:[a-z0-9$\-_.+!*'(),;?&=]|%[0-9a-f]{2})`;
const SCHEME = `(?:https?|rtsp)://(?:${USER_SIGN}{1,64}(?::${USER_SIGN}{1,25})?@)?`;
const DOMAIN = String.raw`(?:[\p{L}\p{N}][\p{L}\p{N}\-]{0,64}\.){1,30}(?:${TOP_LEVEL})`;
const BYTE = String.raw`(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)`;
const PATH = String.raw`/(?:[\p{L}\p{N};/?:@&=#~\-.+!*'(),_]|%[0-9a-f]{2})*`;
const WORD_END = String.raw`(?<=[\p{L}\p{N}_])(?![\p{L}\p{N}_])`;
const ADDRESS = String.raw`(?:${SCHEME})?(?:${DOMAIN}|${BYTE}(?:\.${BYTE}){3})(?::\d{1,5})?(?:${PATH})?(?:${WORD_END}|(?<![.,;:!?'()])$)`;
const MAIL_ADDRESS = String.raw`[\p{L}\p{N}_.+\-]{1,64}@[\p{L}\p{N}.\-]+`;

// The first group matches tags and e-mail addresses, so that the hosts in them don't become links.
const inMarkup = new RegExp(`(</?[a-z!][^<>]*>|${MAIL_ADDRESS})|${ADDRESS}`, 'giu');
const inPlainText = new RegExp(`(${MAIL_ADDRESS})|${ADDRESS}`, 'giu');

const link = (address: string, target = address): string =>
  `<a href="${target}" target="_blank" rel="noopener">${address}</a>`;

/**
 * Turns the web addresses in markup into links. Existing links stay as they are. The result is not safe yet: pass it to
 * `cleanMarkup`, which also adds a missing "https://".
 */
export function linkifyText<T extends string | null | undefined>(markup: T): T extends string ? string : T;
export function linkifyText(markup: string | null | undefined): string | null | undefined {
  let inLink = false;
  return (
    markup &&
    markup.replace(inMarkup, (found: string, passedOver?: string) => {
      if (!passedOver) return inLink ? found : link(found);
      if (/^<\/?a\b/i.test(found)) inLink = found[1] !== '/';
      return found;
    })
  );
}

/**
 * The same for a plain text, which is escaped. Adds a missing "http://" itself, so that `safeHtml` can show the links
 * without loading `cleanMarkup`.
 */
export function linkifyPlainText(text: string): string {
  let end = 0;
  let markup = '';
  for (const match of text.matchAll(inPlainText)) {
    const found = escapeHtml(match[0]);
    const target = /^\w+:\/\//.test(found) ? found : `http://${found}`;
    markup += escapeHtml(text.slice(end, match.index)) + (match[1] ? found : link(found, target));
    end = match.index + match[0].length;
  }
  return markup + escapeHtml(text.slice(end));
}
