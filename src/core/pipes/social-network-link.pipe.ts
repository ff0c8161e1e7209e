/*
 * Builds the link as a string of markup, so the name and the address are escaped before they are
 * put into it.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { escapeHtml } from '#core/markup/escape-html';
import { settings } from '#platform/settings';

/** The network's icon, linked to the account. Show it with `safeHtml`. */
@Pipe({ name: 'socialNetworkLink' })
export class SocialNetworkLinkPipe implements PipeTransform {
  transform(entry: { name?: string | null; account?: string | null } | null | undefined): string {
    const { name, account } = entry ?? {};
    if (!name || !account) return '';
    // `hasOwn` keeps a name such as "constructor" from finding an inherited property instead of a
    // pattern.
    const page = Object.hasOwn(settings.socialNetworks, name) ? settings.socialNetworks[name] : undefined;
    // Accounts are stored with and without "@".
    const found = page?.replace('*', () => account).replace('/@@', '/@');
    const address = /https?:\/\//.test(account) ? account : (found ?? account);
    const title = escapeHtml(name);
    return `<a href="${escapeHtml(address)}" title="${title}" target="_blank" rel="noopener"><img src="assets/images/${title.toLowerCase()}.svg" alt="${title}"></a>`;
  }
}
