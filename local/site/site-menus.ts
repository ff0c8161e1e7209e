import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import {
  fillSiteMenuEntry,
  type SiteMenuEntry,
  type SiteMenuKind,
  siteMenuKinds,
  type SiteMenus,
} from '#site/menus/site-menu';
import { siteMenuEntries, type StoredMenuEntry } from './menu-entries.ts';
import { siteContents } from './site-contents.ts';
import { requireSite } from './site-rights.ts';

const isMenu = (menu: unknown): menu is SiteMenuKind => siteMenuKinds.includes(menu as SiteMenuKind);
const standsForGroup = (entry: Pick<SiteMenuEntry, 'group_item'>): boolean => !entry.group_item;

export function registerSiteMenus(services: Services): void {
  const { api, db } = services;
  const records = siteMenuEntries(services);
  const contents = siteContents(services);
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredMenuEntry => {
    const entry = records.get(database, params['id'] ?? '') ?? refuse(404, 'Not found');
    return entry.menu === params['menu'] ? entry : refuse(404, 'Not found');
  };
  const checked = (
    { database, body }: Call<Partial<SiteMenuEntry>>,
    before?: StoredMenuEntry,
  ): Omit<SiteMenuEntry, 'db_id'> => {
    const { db_id: _, ...entry } = fillSiteMenuEntry({ ...before, ...body });
    const title = entry.title.trim();
    if (!title || !isMenu(entry.menu) || (before && before.menu !== entry.menu)) refuse(400, 'Invalid request');
    if (entry.url && !/^https?:\/\//i.test(entry.url)) refuse(400, 'Invalid address');
    const group = entry.group.trim() || title;
    const group_item = entry.group_item.trim();
    // Groups are told apart by their names.
    const namesakes = group_item || before?.group === group ? [] : records.all(database, { menu: entry.menu, group });
    if (namesakes.some(standsForGroup)) refuse(409, 'site_menu_group_exists');
    const content_id = entry.content_id && contents.get(database, entry.content_id) ? entry.content_id : null;
    return {
      ...entry,
      title,
      group,
      group_item,
      position: Math.trunc(entry.position) || 1,
      content_id,
    };
  };

  api.get('/site-menus', {}, (call): SiteMenus => {
    requireSite(call, 'menus');
    return Object.fromEntries(
      siteMenuKinds.map((menu) => [menu, grouped(records.all(call.database, { menu }, ['position']))]),
    ) as SiteMenus;
  });
  api.post<Partial<SiteMenuEntry>>('/site-menus', {}, (call) => {
    requireSite(call, 'menus');
    return { db_id: records.insert(call.database, checked(call)).db_id };
  });
  api.post<Partial<SiteMenuEntry>[]>('/site-menu/:menu', {}, ({ database, params, body, rules }) => {
    requireSite({ rules }, 'menus');
    if (!Array.isArray(body)) refuse(400, 'Invalid request');
    db.transaction(() => {
      for (const [i, { db_id }] of body.entries()) {
        if (records.get(database, db_id ?? 0)?.menu !== params['menu']) refuse(404, 'Not found');
        records.update(database, db_id!, { position: i + 1 });
      }
    });
    return {};
  });
  api.post<Partial<SiteMenuEntry>>('/site-menu/:menu/:id', {}, (call) => {
    requireSite(call, 'menus');
    const before = found(call);
    const entry = checked(call, before);
    db.transaction(() => {
      records.update(call.database, before.db_id, entry);
      // Entries store the name of their group, so they are renamed with it.
      if (standsForGroup(before) && entry.group !== before.group)
        for (const { db_id } of records.all(call.database, { menu: before.menu, group: before.group }))
          records.update(call.database, db_id, { group: entry.group });
      if (entry.content_id !== before.content_id) forgetLink(before, call.database);
    });
    return { db_id: before.db_id };
  });
  api.delete('/site-menu/:menu/:id', {}, (call) => {
    requireSite(call, 'menus');
    const entry = found(call);
    const gone = standsForGroup(entry) ? records.all(call.database, { menu: entry.menu, group: entry.group }) : [entry];
    db.transaction(() => {
      for (const one of gone) {
        forgetLink(one, call.database);
        records.remove(call.database, one.db_id);
      }
    });
    return {};
  });

  /** Unlinks a deleted entry from its page. Another entry of the menu that links to the page replaces it. */
  const forgetLink = ({ db_id, menu, content_id }: StoredMenuEntry, database: string): void => {
    const content = content_id ? contents.get(database, content_id) : undefined;
    if (content?.menu_id[menu] !== db_id) return;
    const { [menu]: _, ...others } = content.menu_id;
    const next = records.all(database, { menu, content: content.db_id }).find((other) => other.db_id !== db_id);
    const menu_id = { ...others, ...(next && { [menu]: next.db_id }) };
    contents.update(database, content.db_id, { menu_id, linked_menu: Object.keys(menu_id).length > 0 });
  };
}

function grouped(entries: readonly StoredMenuEntry[]): Record<string, SiteMenuEntry[]> {
  const groups: Record<string, SiteMenuEntry[]> = Object.create(null);
  // The groups come in the order of the entries that stand for them.
  for (const { code: _, ...entry } of [
    ...entries.filter(standsForGroup),
    ...entries.filter((one) => !standsForGroup(one)),
  ])
    (groups[entry.group] ??= []).push(entry);
  return groups;
}
