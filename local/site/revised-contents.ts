/*
 * Connects the site's pages to the revision store by telling it how a kept state is titled,
 * listed, shown and put back. A restore reads the current record, settles on a free address,
 * writes the merged record and then keeps a revision of that change too, so a restore can itself
 * be undone from the history.
 */
import type { Services } from '#local/services';
import { keepRevision, registerRevisedRecords } from '#local/timeline/revisions';
import { siteContents, type StoredContent } from './site-contents.ts';

/** Administrators can view and restore earlier states of the site's pages. */
export function registerContentRevisions(services: Services): void {
  const records = siteContents(services);
  registerRevisedRecords<StoredContent>(services, 'site_content', {
    title: (content) => content.title,
    columns: ({ code, title, url, publish }) => ({
      code,
      title,
      address: `/${url}`,
      status: publish ? 'revision_page_published' : 'draft',
    }),
    show: (_, { code: _code, ...content }) => content,
    restore: ({ database, user }, state) => {
      const before = records.get(database, state.db_id);
      const isTaken = (url: string): boolean =>
        records.all(database, { url }).some(({ db_id }) => db_id !== state.db_id);
      // If other pages hold "about" and "about-2", a restored "about" becomes "about-3". The
      // page's own record doesn't count as a holder, so it can keep its address.
      let url = state.url;
      // Another page may use the address now.
      for (let turn = 2; isTaken(url); turn++) url = `${state.url}-${turn}`;
      const after = records.putBack(database, {
        ...state,
        url,
        // Menus aren't restored, so the page keeps its current links.
        menu_id: before?.menu_id ?? {},
        linked_menu: before?.linked_menu ?? false,
        updated_at: new Date().toISOString(),
      });
      keepRevision(services, database, { kind: 'site_content', id: after.db_id, before, after, by: user.uid });
      return { type: 'site_content', details: { content_key: String(after.db_id) } };
    },
  });
}
