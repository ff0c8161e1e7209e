import { escapeHtml } from '#core/markup/escape-html';
import type { UserRules } from '#core/user/user-rules';
import type { SiteFile } from '#site/files/site-file';

/** The server lists the site's files only to users who may edit the site. */
export function maySeeSiteFiles({ admin, site }: UserRules): boolean {
  return !!admin || Object.values(site ?? {}).includes('read_write_delete');
}

/** Pictures become an image, other files a link. */
export function fileAsMarkup({ url, name, type, metadata }: SiteFile): string {
  const [address, title] = [escapeHtml(url), escapeHtml(metadata.title || name)];
  return type.startsWith('image')
    ? `<img src="${address}" alt="${title}" style="max-width: 100%">`
    : `<a href="${address}">${title}</a>`;
}
