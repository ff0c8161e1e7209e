/*
 * Renders the same query through both directives and moves one store from no level to
 * `read_write`, `admin` and `read`. Each step builds on the level before it, and the page is read
 * only after Angular has settled.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ApplyPermissionDirective, ApplyPermissionDisableDirective } from './apply-permission.directive';
import { PermissionStoreService } from './permission-store.service';

@Component({
  imports: [ApplyPermissionDirective, ApplyPermissionDisableDirective],
  template: `
    <p *applyPermission="edit">block</p>
    <button [applyPermission]="edit">edit</button>
  `,
})
class Host {
  readonly edit = { permission_at: 'property', permissions_needed: ['read_write', 'read_write_delete'] };
}

it('shows or enables an action only while the level allows it', async () => {
  const fixture = TestBed.createComponent(Host);
  const page = fixture.nativeElement as HTMLElement;
  const offered = async (): Promise<[number, string | null | undefined]> => {
    await fixture.whenStable();
    // `null` means that the attribute is gone, while `undefined` would mean that there is no
    // button.
    return [page.querySelectorAll('p').length, page.querySelector('button')?.getAttribute('disabled')];
  };
  const store = TestBed.inject(PermissionStoreService);
  expect(await offered()).toEqual([0, 'true']);
  store.define({ at: 'property', access_level: 'read_write' });
  expect(await offered()).toEqual([1, null]);
  // `admin` isn't in the query's list but passes. The count stays 1, so no second block was added.
  store.define({ at: 'property', access_level: 'admin' });
  expect(await offered()).toEqual([1, null]);
  store.define({ at: 'property', access_level: 'read' });
  expect(await offered()).toEqual([0, 'true']);
});
