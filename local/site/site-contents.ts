/*
 * Serves the site's pages over the API and keeps a revision of each insert, change and removal
 * made here. Both write routes pass through `checked`, which merges the request with the stored
 * page, normalizes the address and refuses one that another page holds. Users with only the menu
 * right can use the update route too, but just the link fields of their request count. A page
 * can't be removed while a menu or the home page's button refers to it.
 */
import { foldAccents } from '#core/texts/fold-accents';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { keepRevision } from '#local/timeline/revisions';
import { fillSiteContent, type SiteContent, type SiteContentList } from '#site/contents/site-content';
import { siteMenuEntries } from './menu-entries.ts';
import { siteOf } from './site-records.ts';
import { buildsSite, requireSite } from './site-rights.ts';

export type StoredContent = Stored & Omit<SiteContent, 'db_id' | 'updated_at'> & { updated_at: string };

/**
 * The time is negated so that an ascending order begins with the page that was changed last.
 */
export const siteContents = openOnce<StoredContent>({
  name: 'site_content',
  columns: { url: (content) => content.url, touched: (content) => -Date.parse(content.updated_at) },
  orders: [['touched'], ['url']],
});

const PAGE = 20;
/** The fields that the menu builder changes on a linked page. */
const LINK_FIELDS = ['publish', 'menu_id', 'linked_menu'] as const;

/** Turns a title into a part of an address: "Sobre nós" becomes "sobre-nos". */
function addressPart(text: string): string {
  // The last step cuts hyphens that signs leave at the ends, so "¡Sobre nós!" also becomes
  // "sobre-nos". A text of signs alone becomes empty, which `checked` refuses.
  return foldAccents(text)
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-+|-+$/g, '');
}

export function registerSiteContents(services: Services): void {
  const { api } = services;
  const records = siteContents(services);
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredContent =>
    records.get(database, params['id'] ?? '') ?? refuse(404, 'Not found');
  const shown = ({ code: _, ...content }: StoredContent): SiteContent => content;
  // At least one state must be given: only `after` for a new page, only `before` for a removed
  // one, and both for a change.
  const keep = (
    { database, user }: Pick<Call, 'database' | 'user'>,
    before?: StoredContent,
    after?: StoredContent,
  ): void =>
    keepRevision(services, database, {
      kind: 'site_content',
      id: (after ?? before)!.db_id,
      before,
      after,
      by: user.uid,
    });
  const checked = (
    { database, body }: Call<Partial<SiteContent>>,
    before?: StoredContent,
  ): Omit<StoredContent, keyof Stored> => {
    // Fields that the body leaves out keep their stored values, because the body is spread last. A
    // key in the body is dropped, so the record to change is decided by the route alone.
    const { db_id: _, ...content } = fillSiteContent({ ...before, ...body });
    const [title, url] = [content.title.trim(), addressPart(content.url)];
    if (!title || !url) refuse(400, 'Invalid request');
    // On an update the page's own record is passed over, or it couldn't be saved without a new
    // address. For a new page `before` is undefined, so a record with this address is always
    // another page.
    if (records.all(database, { url }).some((other) => other.db_id !== before?.db_id))
      refuse(409, 'site_content_url_exists');
    return { ...content, title, url, updated_at: new Date().toISOString() };
  };

  api.get('/site-contents', {}, (call): SiteContentList => {
    requireSite(call, 'contents', 'menus', 'pages');
    const { rows, cursor } = records.page(call.database, {
      order: ['touched'],
      limit: PAGE,
      cursor: call.query['cursor'] ?? '',
    });
    return { contents: rows.map(shown), cursor };
  });
  api.get('/site-content/:id', {}, (call) => {
    requireSite(call, 'contents', 'menus', 'pages');
    return shown(found(call));
  });
  api.post<Partial<SiteContent>>('/site-contents', {}, (call) => {
    requireSite(call, 'contents');
    const after = records.insert(call.database, checked(call));
    keep(call, undefined, after);
    return { db_id: after.db_id };
  });
  api.post<Partial<SiteContent>>('/site-content/:id', {}, (call) => {
    requireSite(call, 'contents', 'menus');
    const before = found(call);
    // Absent fields must stay out of this object. As undefined properties they would replace the
    // stored values when `checked` spreads the body over the page.
    const linking = Object.fromEntries(
      LINK_FIELDS.filter((field) => field in call.body).map((field) => [field, call.body[field]]),
    );
    // Without the right to edit pages, a body with a new `title` and `publish` changes only
    // `publish`.
    const after = records.update(
      call.database,
      before.db_id,
      checked(buildsSite(call, 'contents') ? call : { ...call, body: linking }, before),
    );
    keep(call, before, after);
    return { db_id: before.db_id };
  });
  api.delete('/site-content/:id', {}, (call) => {
    requireSite(call, 'contents');
    const content = found(call);
    // The client marks the page after storing the menu entry. That request may have failed, so check the menus too.
    const isLinked = content.linked_menu || siteMenuEntries(services).count(call.database, { content: content.db_id });
    if (isLinked) refuse(400, 'site_content_linked');
    if (siteOf(services, call.database).home.home_button?.link?.content_id === content.db_id)
      refuse(400, 'site_content_in_button');
    records.remove(call.database, content.db_id);
    keep(call, content);
    return {};
  });
}
