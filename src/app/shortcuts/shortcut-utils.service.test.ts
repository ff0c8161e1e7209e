/*
 * Checks which shortcuts a user gets in an agency and what is written when the list changes. The
 * real service and catalog run against a stubbed menu and document store, with permission rules
 * learned beforehand. The tests switch the agency or account type by writing the shared choices,
 * which the service reads again on each call.
 */
import { TestBed } from '@angular/core/testing';
import { MenuService } from '#app/menu/menu.service';
import { writeChoice } from '#core/choices/local-choices';
import { accountType, currentDatabase } from '#core/choices/shared-choices';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { CurrentUser } from '#core/user/user-profile';
import { DocumentStore } from '#platform/documents/document-store';
import { shortcutCatalog } from './shortcut-catalog';
import { ShortcutUtilsService } from './shortcut-utils.service';

/**
 * Wraps the names as stored entries: `{ a: ['calendar'] }` becomes `{ a: [{ name: 'calendar' }]
 * }`. Without an argument the `shortcuts` property is absent.
 */
const user = (shortcuts?: Record<string, string[]>): CurrentUser => ({
  uid: 'u',
  profile: { uid: 'u', email: '', fullname: '', database: 'a', databases: [], databases_config: [] },
  ...(shortcuts && {
    shortcuts: Object.fromEntries(
      Object.entries(shortcuts).map(([database, names]) => [database, names.map((name) => ({ name }))]),
    ),
  }),
});

let utils: ShortcutUtilsService;
const update = vi.fn(() => Promise.resolve());

beforeEach(() => {
  localStorage.clear();
  TestBed.configureTestingModule({
    providers: [
      { provide: MenuService, useValue: { mayOpen: (name: string) => name !== 'adverts' } },
      { provide: DocumentStore, useValue: { update } },
    ],
  });
  TestBed.inject(PermissionStoreService).learnRules({ contact: { own: 'read_write' }, deal: { own: 'read_write' } });
  utils = TestBed.inject(ShortcutUtilsService);
});

const namesOf = (of: CurrentUser): string[] => utils.itemsOf(utils.entriesOf(of)).map((item) => item.name);

it('returns the user’s list for the current agency, or the default one', () => {
  const chosen = user({ a: ['calendar', 'contacts'], c: [] });
  expect(namesOf(chosen)).toEqual(['calendar', 'contacts']);
  writeChoice(currentDatabase, 'b');
  expect(namesOf(chosen).slice(0, 3)).toEqual(['property_search', 'pipeline_deal_or_card', 'new_deal_or_card']);
  writeChoice(accountType, 'saas');
  expect(namesOf(chosen)).toHaveLength(12);
  expect(namesOf(chosen)[3]).toBe('emails');
  // An empty list is still the user's own: `entriesOf` falls back to the default only if the
  // agency has no list.
  writeChoice(currentDatabase, 'c');
  expect(namesOf(chosen)).toEqual([]);
});

// A name drops out if the catalog lacks it or if its item fails a check in `offered`: menu,
// account type or permission rules.
it('leaves out shortcuts that the user may not open', () => {
  expect(namesOf(user({ a: ['adverts', 'unheard_of', 'new_invoice', 'calendar'] }))).toEqual(['calendar']);
  writeChoice(accountType, 'saas');
  expect(utils.offered().map((item) => item.name)).not.toContain('new_visit');
});

it('stores the list of the agency without changing those of others', async () => {
  // The slice takes the fourth and fifth items, so the expected names depend on the catalog's
  // order. The dotted path names agency 'a' alone, which leaves the list of 'b' as it is.
  await utils.save(user({ b: ['emails'] }), shortcutCatalog.slice(3, 5));
  expect(update).toHaveBeenCalledWith('users', 'u', { 'shortcuts.a': [{ name: 'contacts' }, { name: 'new_person' }] });
});
