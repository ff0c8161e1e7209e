/*
 * Tests the rules for links and menus as plain functions, without components or requests. The
 * cases follow an entry's life: sorting it into groups, turning its link into the editor's form
 * and back, checking and completing the link, and merging an edit with a menu that has changed
 * meanwhile. Small builders fill in the fields that a case doesn't care about.
 */
import { fillSiteContent } from '../contents/site-content';
import { fillSiteMenuEntry, type SiteCustomLink, type SiteMenuEntry } from './site-menu';
import { groupedByCity, linkFault, openedLink, orderOptionsOf, ungrouped } from './link/link-rules';
import { draftOf, editedEntry, groupsOf, linkedPage, linkOf, withLink } from './menu-rules';

/**
 * An empty `group_item` makes the entry the head of its group.
 */
const entry = (group: string, group_item: string, position: number): SiteMenuEntry =>
  fillSiteMenuEntry({ group, group_item, position });
const link = (given: Partial<SiteCustomLink>): SiteCustomLink => ({ query_params: {}, modal: '', ...given });

it('sorts groups and entries by their positions, also a group whose name is a number', () => {
  // JavaScript lists keys that look like whole numbers first, so "2026" comes before "Casas" until
  // the heads' positions 1 and 2 sort them. The entries "c" and "b" share position 2 and keep
  // their given order.
  const groups = groupsOf({
    Casas: [entry('Casas', 'c', 2), entry('Casas', '', 1), entry('Casas', 'b', 2), entry('Casas', 'a', 1)],
    2026: [entry('2026', '', 2)],
  });
  expect(groups.map(({ name, items }) => [name, ...items.map((item) => item.group_item)])).toEqual([
    ['Casas', 'a', 'c', 'b'],
    ['2026'],
  ]);
});

/**
 * Has a value for each type at once, so that a case shows which ones are dropped. The url also
 * needs trimming and a scheme.
 */
const everything = link({
  query_params: { stage: 'launch' },
  modal: 'contact',
  content_id: 4,
  url: ' exemplo.com.br ',
});

it.each<[SiteCustomLink['link_type'] & string, object]>([
  ['page', { menu_type: 'linked_content', content_id: 4, linked_content: true, link: null, url: '' }],
  ['url', { menu_type: 'external_link', content_id: null, linked_content: false, url: 'https://exemplo.com.br' }],
  ['modal', { menu_type: 'custom_link', content_id: null, link: { modal: 'contact' } }],
  ['property_filter', { menu_type: 'custom_link', url: '', link: { modal: '', query_params: { stage: 'launch' } } }],
])('keeps only the values that a link of the kind %s needs', (link_type, expected) => {
  // The entry starts out linked to page 9, which must not survive in any of the cases.
  const saved = withLink(fillSiteMenuEntry({ content_id: 9, linked_content: true }), { ...everything, link_type });
  expect(saved).toMatchObject(expected);
  // Opening a saved entry's link and storing it unchanged must give the same entry.
  expect(withLink(saved, linkOf(saved))).toEqual(saved);
});

it('links no page until one is chosen', () =>
  expect(withLink(fillSiteMenuEntry(), link({ link_type: 'page' }))).toMatchObject({
    menu_type: 'linked_content',
    content_id: null,
    linked_content: false,
  }));

// A link without type and values counts as a property filter, which needs nothing more.
it.each<[Partial<SiteCustomLink>, string]>([
  [{}, ''],
  [{ link_type: 'page' }, 'content_cannot_be_empty'],
  [{ link_type: 'modal' }, 'site_link_modal_missing'],
  [{ url: 'javascript://exemplo.com/%0aalert(1)' }, 'site_link_url_invalid'],
  [{ url: 'exemplo.com.br/blog' }, ''],
])('finds the missing value in %j', (given, fault) => expect(linkFault(link(given))).toBe(fault));

// The direction belongs to the order: "code" is stored here with "desc" but gets the "asc" of its
// option.
it.each([
  [{}, { order: 'created_at', direction: 'desc' }],
  [{ order: 'max_value' }, { order: 'max_value', direction: 'desc' }],
  [
    { order: 'code', direction: 'desc' as const },
    { order: 'code', direction: 'asc' },
  ],
])('adds an order to the search %j when it opens, only once', (query_params, expected) => {
  const opened = openedLink(link({ query_params }), orderOptionsOf({}));
  expect(opened.query_params).toEqual({ neighborhood: [], feature: {}, ...expected });
  // Checks for the same object, not an equal one, because the link editor's effect would otherwise
  // never come to rest.
  expect(openedLink(opened, orderOptionsOf({}))).toBe(opened);
});

it('groups neighborhoods by city without duplicates, and drops cities without one', () => {
  const groups = groupedByCity([
    { name: 'Centro', city: 'Santos' },
    { name: 'Centro', city: 'Campinas' },
    { name: 'Gonzaga', city: 'Santos' },
    { name: 'Centro', city: 'Santos' },
  ]);
  const santos = { city: 'Santos', neighborhoods: ['Centro', 'Gonzaga'] };
  expect(groups).toEqual([santos, { city: 'Campinas', neighborhoods: ['Centro'] }]);
  // The flat list ends with the only neighborhood of Campinas. Cutting it off must remove the
  // city, too.
  expect(groupedByCity(ungrouped(groups).slice(0, -1))).toEqual([santos]);
});

it('links a page to the latest entry of each menu, and publishes it', () => {
  const page = fillSiteContent({ menu_id: { 'main-menu': 1, 'footer-menu': 2 } });
  expect(linkedPage(page, fillSiteMenuEntry(), 3)).toMatchObject({
    publish: true,
    linked_menu: true,
    menu_id: { 'main-menu': 3, 'footer-menu': 2 },
  });
});

describe('an entry whose menu a colleague has changed since its form opened', () => {
  const orders = orderOptionsOf({});
  // The heads get the ids 1 and 2. Entries are matched by id, since names and positions may
  // change.
  const [head, other] = [entry('Casas', '', 1), entry('Terrenos', '', 2)].map((one, i) => ({ ...one, db_id: i + 1 }));
  const item = { ...entry('Casas', 'Novas', 1), title: 'Novas', db_id: 3 };
  const known = { Casas: [head!, item], Terrenos: [other!] };
  const url = 'https://exemplo.com.br';
  // The colleague has renamed "Casas" to "Lares", moved the entry from position 1 to 4 and given
  // it a url.
  const moved = { ...withLink(item, link({ url })), group: 'Lares', position: 4 };
  const now = {
    Lares: [{ ...head!, group: 'Lares' }, moved],
    Terrenos: [other!],
  };

  // The draft differs from the opened entry in its title alone, so the other values come from the
  // latest entry.
  it('keeps its new position, group and target when only its title is edited', () =>
    expect(editedEntry({ ...draftOf(item, orders), title: 'Usadas' }, item, known, now, orders)).toMatchObject({
      group: 'Lares',
      group_item: 'Usadas',
      title: 'Usadas',
      position: 4,
      url,
    }));

  it('is added at the end of the chosen group, even if that was renamed', () => {
    // Without an id there is no latest entry to merge with. The chosen "Casas" is found again
    // through its head's id 1, now in "Lares", where the last entry has position 4, so this one
    // gets 5.
    const added = { ...entry('Casas', '', 2), db_id: null };
    const draft = { title: 'Usadas', group: 'Casas', link: null };
    expect(editedEntry(draft, added, known, now, orders)).toMatchObject({
      db_id: null,
      group: 'Lares',
      group_item: 'Usadas',
      position: 5,
    });
  });
});
