/*
 * Takes one store through several calls of `define` and a final `clear`, and checks the answers,
 * positions and emissions on the way.
 */
import { TestBed } from '@angular/core/testing';
import { PermissionStoreService } from './permission-store.service';

it('stores the latest level for each area and emits every change', () => {
  const store = TestBed.inject(PermissionStoreService);
  let changes = 0;
  store.permissionStoreChangeEmitter.subscribe(() => changes++);
  const mayEdit = (): boolean | undefined =>
    store.hasOneDefined({ permission_at: 'property', permissions_needed: ['read_write', 'read_write_delete'] });

  expect(mayEdit()).toBeUndefined();
  store.define({ at: 'property', access_level: 'read' });
  expect(mayEdit()).toBe(false);
  store.define({ at: 'property', access_level: 'admin' });
  expect(mayEdit()).toBe(true);
  store.define({ at: 'contact', access_level: 'read' });
  // Defining `property` twice replaced its entry in place, so it keeps position 0.
  expect([store.indexByName('property'), store.indexByName('contact'), store.indexByName('lead')]).toEqual([0, 1, -1]);
  // An entry without a level is known but allows nothing: `false`, not `undefined`.
  store.define({ at: 'property' });
  expect(mayEdit()).toBe(false);
  // One for each `define`. `clear` emits as well, but only after this check.
  expect(changes).toBe(4);
  store.clear();
  expect(mayEdit()).toBeUndefined();
});
