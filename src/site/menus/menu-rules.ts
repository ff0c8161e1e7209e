import { editedOver } from '#core/utils/edited-over';
import type { PropertyOrderOption } from '../settings/property-order';
import type { SiteContent } from '../contents/site-content';
import type { SiteCustomLink, SiteMenuEntry } from './site-menu';
import { openedLink, settledLink } from './link/link-rules';

/** The groups of a menu by name, each with its entries. */
export type MenuGroups = Record<string, SiteMenuEntry[]>;

export interface MenuGroup {
  name: string;
  /** The entry that represents the group, if there is one. */
  head: SiteMenuEntry | undefined;
  items: SiteMenuEntry[];
}

/** Sorts the groups and their entries by position. Groups without an entry of their own come last. */
export function groupsOf(groups: MenuGroups): MenuGroup[] {
  const place = ({ head }: MenuGroup): number => head?.position ?? Number.MAX_SAFE_INTEGER;
  return Object.entries(groups)
    .map(([name, entries]) => ({
      name,
      head: entries.find((entry) => !entry.group_item),
      items: entries.filter((entry) => entry.group_item).sort((a, b) => a.position - b.position),
    }))
    .sort((a, b) => place(a) - place(b));
}

export function headsOf(groups: readonly MenuGroup[]): SiteMenuEntry[] {
  return groups.flatMap(({ head }) => head ?? []);
}

export function nextPosition(siblings: readonly SiteMenuEntry[]): number {
  return Math.max(0, ...siblings.map(({ position }) => position)) + 1;
}

export function renumbered(entries: readonly SiteMenuEntry[]): SiteMenuEntry[] {
  return entries.map((entry, i) => ({ ...entry, position: i + 1 }));
}

/** The entry's link, for the link editor. */
export function linkOf({ menu_type, content_id, url, link }: SiteMenuEntry): SiteCustomLink {
  const none = { query_params: {}, modal: '' };
  if (menu_type === 'linked_content') return { ...none, link_type: 'page', content_id };
  if (menu_type === 'external_link') return { ...none, link_type: 'url', url };
  return link ?? none;
}

/** The entry with this link instead of its previous one. */
export function withLink(entry: SiteMenuEntry, link: SiteCustomLink | null): SiteMenuEntry {
  const bare: SiteMenuEntry = { ...entry, menu_type: '', content_id: null, linked_content: false, link: null, url: '' };
  if (!link) return bare;
  const settled = settledLink(link);
  const { link_type, content_id = null, url } = settled;
  if (link_type === 'page')
    return { ...bare, menu_type: 'linked_content', content_id, linked_content: content_id !== null };
  return url ? { ...bare, menu_type: 'external_link', url } : { ...bare, menu_type: 'custom_link', link: settled };
}

/** The fields of an entry that its form edits. */
export interface MenuEntryDraft {
  title: string;
  group: string;
  /** Null for a group that isn't a link itself. */
  link: SiteCustomLink | null;
}

export function draftOf(entry: SiteMenuEntry, orders: readonly PropertyOrderOption[]): MenuEntryDraft {
  const { title, group, group_item, menu_type } = entry;
  return { title, group, link: group_item || menu_type ? openedLink(linkOf(entry), orders) : null };
}

/**
 * Applies the edits since `before` to the menu as it is `now`. A colleague may have changed the entry's link, moved it,
 * or renamed a group. `known` is the menu that the form has shown.
 */
export function editedEntry(
  draft: MenuEntryDraft,
  before: SiteMenuEntry,
  known: MenuGroups,
  now: MenuGroups,
  orders: readonly PropertyOrderOption[],
): SiteMenuEntry {
  const entries = Object.values(now).flat();
  const latest = entries.find(({ db_id }) => db_id === before.db_id);
  const { title, group, link } = latest ? editedOver(draft, draftOf(before, orders), draftOf(latest, orders)) : draft;
  const entry = { ...withLink(latest ?? before, link), title };
  if (!(before.db_id ? before.group_item : before.group)) return { ...entry, group: title };
  const head = known[group]?.find(({ group_item }) => !group_item);
  const joined = entries.find(({ db_id }) => db_id === head?.db_id)?.group ?? group;
  if (joined === entry.group) return { ...entry, group_item: title };
  // In another group it becomes the last entry.
  const position = nextPosition((now[joined] ?? []).filter(({ group_item }) => group_item));
  return { ...entry, group: joined, group_item: title, position };
}

/** The page after an entry was linked to it. It is published, and stores the latest entry of each menu. */
export function linkedPage(page: SiteContent, { menu }: SiteMenuEntry, db_id: number): SiteContent {
  return { ...page, publish: true, menu_id: { ...page.menu_id, [menu]: db_id }, linked_menu: true };
}
