/*
 * Lists, creates, sorts, changes and removes the entries of the site's menus. Groups have no
 * records of their own: an entry with an empty `group_item` stands for its group, and the others
 * repeat the group's name, so renaming or removing the first kind reaches the whole group. A page
 * holds, for each menu, the key of one entry that links to it. `unlink` corrects that key when an
 * entry changes its page or is removed, but a new link isn't marked on the page here.
 */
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
/**
 * In the group "Sales", an entry with an empty `group_item` stands for the group, and one with
 * "Houses" belongs to it.
 */
const standsForGroup = (entry: Pick<SiteMenuEntry, 'group_item'>): boolean => !entry.group_item;

export function registerSiteMenus(services: Services): void {
  const { api } = services;
  api.get('/site-menus', {}, (call) => listMenus(services, call));
  api.post<Partial<SiteMenuEntry>>('/site-menus', {}, (call) => createEntry(services, call));
  api.post<Partial<SiteMenuEntry>[]>('/site-menu/:menu', {}, (call) => sortEntries(services, call));
  api.post<Partial<SiteMenuEntry>>('/site-menu/:menu/:id', {}, (call) => changeEntry(services, call));
  api.delete('/site-menu/:menu/:id', {}, (call) => removeEntry(services, call));
}

function listMenus(services: Services, call: Call): SiteMenus {
  requireSite(call, 'menus');
  const records = siteMenuEntries(services);
  // Each kind of menu gets a property, with an empty object if it has no entries.
  return Object.fromEntries(
    siteMenuKinds.map((menu) => [menu, grouped(records.all(call.database, { menu }, ['position']))]),
  ) as SiteMenus;
}

function requestedEntry(services: Services, { database, params }: Call): StoredMenuEntry {
  const entry = siteMenuEntries(services).get(database, params['id'] ?? '') ?? refuse(404, 'Not found');
  // A key that belongs to another menu gets the same answer as an unknown one.
  return entry.menu === params['menu'] ? entry : refuse(404, 'Not found');
}

function checked(
  services: Services,
  { database, body }: Call<Partial<SiteMenuEntry>>,
  before?: StoredMenuEntry,
): Omit<SiteMenuEntry, 'db_id'> {
  const { db_id: _, ...entry } = fillSiteMenuEntry({ ...before, ...body });
  const title = entry.title.trim();
  // An entry can't move to another menu, because its group and the mark on its page are both
  // looked up by menu.
  if (!title || !isMenu(entry.menu) || (before && before.menu !== entry.menu)) refuse(400, 'Invalid request');
  // An entry may have no address, but one that is given must be a full web address: "/about" is
  // refused.
  if (entry.url && !/^https?:\/\//i.test(entry.url)) refuse(400, 'Invalid address');
  // An entry titled "Contact" without a group gets the group "Contact".
  const group = entry.group.trim() || title;
  const group_item = entry.group_item.trim();
  // Groups are told apart by their names.
  const namesakes =
    group_item || before?.group === group ? [] : siteMenuEntries(services).all(database, { menu: entry.menu, group });
  // The search is skipped for entries within a group and for changes that keep the group's name,
  // so an entry doesn't collide with itself. Namesakes that only belong to the group are no
  // conflict.
  if (namesakes.some(standsForGroup)) refuse(409, 'site_menu_group_exists');
  // A link to a page that doesn't exist is dropped without an error.
  const isPage = !!entry.content_id && !!siteContents(services).get(database, entry.content_id);
  // A position of 2.7 becomes 2, and 0 or an unreadable number becomes 1.
  return {
    ...entry,
    title,
    group,
    group_item,
    position: Math.trunc(entry.position) || 1,
    content_id: isPage ? entry.content_id : null,
  };
}

function createEntry(services: Services, call: Call<Partial<SiteMenuEntry>>): { db_id: number } {
  requireSite(call, 'menus');
  const { db_id } = siteMenuEntries(services).insert(call.database, checked(services, call));
  return { db_id };
}

function sortEntries(services: Services, call: Call<Partial<SiteMenuEntry>[]>): object {
  requireSite(call, 'menus');
  const { database, params, body } = call;
  if (!Array.isArray(body)) refuse(400, 'Invalid request');
  const records = siteMenuEntries(services);
  // A wrong key can turn up after some positions are written. The transaction undoes them, so the
  // menu is never half sorted. Entries that aren't in the list keep their positions.
  services.db.transaction(() => {
    for (const [i, { db_id }] of body.entries()) {
      if (records.get(database, db_id ?? 0)?.menu !== params['menu']) refuse(404, 'Not found');
      records.update(database, db_id!, { position: i + 1 });
    }
  });
  return {};
}

function changeEntry(services: Services, call: Call<Partial<SiteMenuEntry>>): { db_id: number } {
  requireSite(call, 'menus');
  const { database } = call;
  const records = siteMenuEntries(services);
  const before = requestedEntry(services, call);
  const entry = checked(services, call, before);
  services.db.transaction(() => {
    // Once this is written, the entry no longer has the old group name, so the loop below finds
    // just the others.
    records.update(database, before.db_id, entry);
    // Entries store the name of their group, so they are renamed with it.
    if (standsForGroup(before) && entry.group !== before.group)
      for (const { db_id } of records.all(database, { menu: before.menu, group: before.group }))
        records.update(database, db_id, { group: entry.group });
    // The old state is passed, because it names the page that loses the link.
    if (entry.content_id !== before.content_id) unlink(services, database, before);
  });
  return { db_id: before.db_id };
}

function removeEntry(services: Services, call: Call): object {
  requireSite(call, 'menus');
  const { database } = call;
  const records = siteMenuEntries(services);
  const entry = requestedEntry(services, call);
  const removed = standsForGroup(entry) ? records.all(database, { menu: entry.menu, group: entry.group }) : [entry];
  services.db.transaction(() => {
    // Each entry must be removed before the next is unlinked. If entries 4 and 7 link to the same
    // page and 4 is marked there, unlinking 4 marks 7. Unlinking 7 then finds no other entry and
    // clears the mark, whereas a stored 4 would be marked again.
    for (const one of removed) {
      unlink(services, database, one);
      records.remove(database, one.db_id);
    }
  });
  return {};
}

/** Unlinks an entry from its page. Another entry of the menu that links to the page replaces it. */
function unlink(services: Services, database: string, { db_id, menu, content_id }: StoredMenuEntry): void {
  const contents = siteContents(services);
  const content = content_id ? contents.get(database, content_id) : undefined;
  // This also ends the work if the entry has no page, the page is gone or another entry is marked
  // on it.
  if (content?.menu_id[menu] !== db_id) return;
  const { [menu]: _, ...others } = content.menu_id;
  const linked = siteMenuEntries(services).all(database, { menu, content: content.db_id });
  // The entry itself can still be stored with this link, so it has to be passed over.
  const next = linked.find((other) => other.db_id !== db_id);
  // The page counts as linked while any menu is left: taking 4 out of { a: 4, b: 9 } leaves { b: 9
  // } and `linked_menu` true.
  const menu_id = { ...others, ...(next && { [menu]: next.db_id }) };
  contents.update(database, content.db_id, { menu_id, linked_menu: Object.keys(menu_id).length > 0 });
}

function grouped(entries: readonly StoredMenuEntry[]): Record<string, SiteMenuEntry[]> {
  // Without a prototype, a group named "constructor" starts empty instead of finding an inherited
  // function.
  const groups: Record<string, SiteMenuEntry[]> = Object.create(null);
  // The groups come in the order of the entries that stand for them.
  for (const { code: _, ...entry } of [
    ...entries.filter(standsForGroup),
    ...entries.filter((one) => !standsForGroup(one)),
  ])
    (groups[entry.group] ??= []).push(entry);
  return groups;
}
