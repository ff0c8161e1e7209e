import { Pipe, type PipeTransform } from '@angular/core';
import { escapeHtml } from '#core/markup/escape-html';

const ADDRESS = String.raw`\b(?:https?|ftp):\/\/[-\p{L}\p{N}+&@#/%?=~_|!:,.;]*[-\p{L}\p{N}+&@#/%=~_|]`;
const BARE_HOST = String.raw`(?<!\/)www\.[^\s<>"]+(?:(?<=[\p{L}\p{N}_])|(?<=/)$)`;
const MAIL_ADDRESS = String.raw`[\p{L}\p{N}_.-]+@[\p{L}\p{N}_-]+(?:\.[a-z]{2,6})+`;
/** Matches existing links and other tags first, so that the addresses in them are skipped. */
const FOUND = new RegExp(`<a\\b[^]*?</a>|<[a-z/!][^<>]*>|(${ADDRESS})|(${BARE_HOST})|(${MAIL_ADDRESS})`, 'gimu');
const FOUND_IN_PLAIN = new RegExp(`(${ADDRESS})|(${BARE_HOST})|(${MAIL_ADDRESS})|[&<>"']`, 'gimu');

const link = (address: string, text: string): string =>
  `<a href="${address}" target="_blank" rel="noopener">${text}</a>`;

/** Turns web and e-mail addresses into links. The text may contain markup: show the result with `safeHtml`. */
export function linkify<T>(text: T): T | string {
  if (typeof text !== 'string') return text;
  return text.replace(FOUND, toLink);
}

/** The same for a plain text, which is escaped. */
export function linkifyPlain(text: string): string {
  return text.replace(FOUND_IN_PLAIN, (found: string, ...groups: (string | undefined)[]) => {
    const [address, host, mail] = groups.slice(0, 3).map((group) => group && escapeHtml(group));
    return toLink(escapeHtml(found), address, host, mail);
  });
}

function toLink(found: string, address?: string, host?: string, mail?: string): string {
  if (address) return link(address, address);
  if (host) return link(`http://${host}`, host);
  return mail ? `<a href="mailto:${mail}">${mail}</a>` : found;
}

@Pipe({ name: 'linkify' })
export class LinkifyPipe implements PipeTransform {
  transform<T>(text: T): T | string {
    return linkify(text);
  }
}
