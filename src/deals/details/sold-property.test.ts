import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { type Contact, fillContact } from '#contacts/contact';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { PropertiesService } from '#properties/properties.service';
import { fillProperty, type OwnerShare, type Property } from '#properties/property';
import { fillPropertyReserve, type ReservedProperty } from '../property-reserve';
import { SoldProperty } from './sold-property.service';

const buyer = fillContact({ db_id: '3', type: 'person', fullname: 'Marina' });
const owner = (id: string): Partial<Property> => ({ owners: [{ id, name: 'Rui', percentage: 100 } as OwnerShare] });
const preset = [{ id: '3', name: 'Marina', percentage: 100 }];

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
  const [openModal, confirm] = [vi.fn(), vi.fn(() => Promise.resolve(true))];
  const property = fillProperty({ db_id: '12', code: '7', ...owner('9'), ...given });
  TestBed.configureTestingModule({
    providers: [
      { provide: Navigation, useValue: { openModal } },
      { provide: Dialogs, useValue: { confirm, during: (work: unknown) => work } },
      { provide: PropertiesService, useValue: { getProperty: () => of({ property, accessLevel }) } },
    ],
  });
  const reserved = { db_id: '12', code: '7' } as ReservedProperty;
  const sold = fillPropertyReserve({ status: 'deal_win', property: reserved });
  await TestBed.inject(SoldProperty).offerNewOwner(sold, contact);
  expect(confirm).toHaveBeenCalledTimes(owners === null ? 0 : 1);
  if (owners === null) expect(openModal).not.toHaveBeenCalled();
  else expect(openModal.mock.calls[0]).toMatchObject(['property/edit', { dbId: '12', code: '7', owners }, {}]);
});
