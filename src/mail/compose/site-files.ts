import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';
import { escapeHtml } from '#core/markup/escape-html';
import type { SiteFile } from '#site/files/site-file';

/** The site's files are listed only to those who build it. */
export function maySeeSiteFiles(): boolean {
  const rules = readChoice(userRules);
  return !!rules?.admin || Object.values(rules?.site ?? {}).includes('read_write_delete');
}

/** A picture as itself, any other file as a link. */
export function fileAsMarkup({ url, name, type, metadata }: SiteFile): string {
  const [address, title] = [escapeHtml(url), escapeHtml(metadata.title || name)];
  return type.startsWith('image')
    ? `<img src="${address}" alt="${title}" style="max-width: 100%">`
    : `<a href="${address}">${title}</a>`;
}
