/*
 * Checks which question and which form SoldProperty brings up after a deal is won or lost. setUp
 * replaces the services around it with stubs and answers the confirm dialog with yes, so a test
 * can tell the path taken from the name and the arguments of the opened form. The tables vary the
 * tenant, the owner, the access level and the buyer.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import type { Mock } from 'vitest';
import { type Contact, fillContact } from '#contacts/contact';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { LeaseService } from '#leases/lease.service';
import { PropertiesService } from '#properties/properties.service';
import { fillProperty, type OwnerShare, type Property } from '#properties/property';
import { fillPropertyReserve, type ReservedProperty } from '../property-reserve';
import { SoldProperty } from './sold-property.service';

/**
 * Id 3 marks the buyer: a lease or an owner with this id in the cases below is the buyer's own.
 */
const buyer = fillContact({ db_id: '3', type: 'person', fullname: 'Marina' });
const owner = (id: string): Partial<Property> => ({ owners: [{ id, name: 'Rui', percentage: 100 } as OwnerShare] });
/**
 * Only a part of the owner that the form gets. toMatchObject ignores further keys of an object,
 * such as rate and type.
 */
const preset = [{ id: '3', name: 'Marina', percentage: 100 }];

/**
 * The default property, 12, is the one sold. Tenant and property must both match for the lease to
 * count as the buyer's.
 */
const leases = (tenant: string, property = '12'): unknown[] => [
  { db_id: '5', code: '5', status: 'active', property: { db_id: property }, tenants: [{ db_id: tenant }] },
];

/**
 * The search for leases returns found. If it is left out, there is no lease, and offerNewOwner
 * goes on to the checks of the owner.
 */
function setUp(given: Partial<Property>, accessLevel: string, found: unknown[] = []): Record<string, Mock> {
  const [openModal, confirm] = [vi.fn(), vi.fn(() => Promise.resolve(true))];
  // The given values come last, so their owners replace the default owner 9, who isn't the buyer.
  const property = fillProperty({ db_id: '12', code: '7', ...owner('9'), ...given });
  TestBed.configureTestingModule({
    providers: [
      { provide: Navigation, useValue: { openModal } },
      { provide: Dialogs, useValue: { confirm, during: (work: unknown) => work } },
      { provide: PropertiesService, useValue: { getProperty: () => of({ property, accessLevel }) } },
      { provide: LeaseService, useValue: { searchLeases: () => of({ leases: found }) } },
      { provide: PermissionStoreService, useValue: { hasOneDefined: () => true } },
    ],
  });
  return { openModal, confirm };
}
const reserved = { db_id: '12', code: '7' } as ReservedProperty;
const sold = fillPropertyReserve({ status: 'deal_win', property: reserved });

// The first case has access level read and still opens the lease form, because the lease is looked
// up before the access level is checked. In the other two, tenant 4 or property 13 doesn't match,
// so the property's form opens.
it.each<[string, unknown[], string, string]>([
  ['ends the lease of a tenant who buys', leases('3'), 'read', 'LeaseFormComponent'],
  ['keeps the lease of another tenant', leases('4'), 'admin', 'property/edit'],
  ['keeps the lease of another home of the buyer', leases('3', '13'), 'admin', 'property/edit'],
])('%s', async (_, found, accessLevel, form) => {
  const { openModal } = setUp({ is_let: true }, accessLevel, found);
  await TestBed.inject(SoldProperty).offerNewOwner(sold, buyer);
  expect(openModal!.mock.calls.map(([name]) => name as string)).toEqual([form]);
});

// Only finality decides here: offerLeaseEnd returns before its search unless it is rent. The
// status is still deal_win, but that method doesn't look at it.
it.each([
  ['offers to end the lease of a lost rental', 'rent' as const, 1],
  ['asks nothing after a lost sale', 'sale' as const, 0],
])('%s', async (_, finality, times) => {
  const { openModal } = setUp({}, 'admin', leases('3'));
  await TestBed.inject(SoldProperty).offerLeaseEnd({ ...sold, finality }, buyer);
  expect(openModal).toHaveBeenCalledTimes(times);
});

// The last column holds the owners passed to the form. Null stands for no question and no form,
// undefined for a form that opens without a preset owner, as for a lead.
it.each<[string, Partial<Property>, Contact, string, unknown]>([
  ['enters the buyer of a let property as its owner', { is_let: true }, buyer, 'admin', preset],
  [
    'lets the user name the owner if the buyer is a lead',
    { is_let: true },
    { ...buyer, type: 'lead' },
    'admin',
    undefined,
  ],
  ['asks nothing about an empty property', { is_let: false }, buyer, 'admin', null],
  ['asks nothing if the buyer is the owner already', { is_let: true, ...owner('3') }, buyer, 'admin', null],
  ['asks nothing of users who may only read it', { is_let: true }, buyer, 'read', null],
])('%s', async (_, given, contact, accessLevel, owners) => {
  const { openModal, confirm } = setUp(given, accessLevel);
  await TestBed.inject(SoldProperty).offerNewOwner(sold, contact);
  expect(confirm).toHaveBeenCalledTimes(owners === null ? 0 : 1);
  if (owners === null) expect(openModal).not.toHaveBeenCalled();
  else expect(openModal!.mock.calls[0]).toMatchObject(['property/edit', { dbId: '12', code: '7', owners }, {}]);
});
