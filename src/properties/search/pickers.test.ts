/*
 * Mounts the property screens with stubbed services and drives them by clicks on the rendered
 * elements. `open()` sets up the module, binds the parameters as inputs and returns helpers to tap
 * and count elements. What a screen did is then read from the shared spies or from the notices.
 * The spies are shared by the tests and cleared by `open()`, so their calls have to be read after
 * it. The search helpers are plain functions and are called directly.
 */
import { inputBinding, signal, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { type Observable, of } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { Dates } from '#core/dates/dates.service';
import { PlatformService } from '#core/environment/platform.service';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { DealService } from '#deals/deal.service';
import { fillDealSearchProfile } from '#deals/deal-search-profile';
import { PropertyFeatureFormComponent } from '../inputs/property-feature-form.component';
import { fillProperty } from '../property';
import { PropertiesService } from '../properties.service';
import { bestFirst, limitsOf, typedSearch } from './picker-search';
import { ProfileMatchingPropertiesComponent } from './profile-matching-properties.component';
import { PropertyListModalComponent } from './property-list-modal.component';
import { SearchPropertiesComponent } from './search-properties.component';

/**
 * Places in `tap` count from 0, so place 1 is the property with code 2.
 */
const properties = ['1', '2', '3'].map((code) => fillProperty({ db_id: code, code, database: 'own' }));
const close = vi.fn();
const openModal = vi.fn();
const getPropertiesFromSearch = vi.fn<(search: object) => Observable<object>>(() => of({ properties, cursor: '' }));

async function open(
  component: Type<unknown>,
  params: object,
): Promise<{ tap: (what: string, place?: number) => Promise<void>; all: (what: string) => number }> {
  // Forgets earlier calls but keeps the implementations, so a reply prepared before `open()` still
  // applies.
  vi.clearAllMocks();
  // The empty objects only satisfy injection; calling a method on one would throw and fail the
  // test.
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Screen, useValue: { kind: 'modal', close, params: () => params } },
      { provide: Navigation, useValue: { openModal } },
      { provide: PropertiesService, useValue: { getPropertiesFromSearch } },
      { provide: DealService, useValue: {} },
      { provide: PlatformService, useValue: {} },
      { provide: ParametersService, useValue: {} },
      { provide: Dates, useValue: {} },
      { provide: TextsService, useValue: { locale: signal('en-US') } },
    ],
  });
  // Each key must be the public name of an input of the component.
  const bindings = Object.entries(params).map(([name, value]) => inputBinding(name, () => value as unknown));
  const fixture = TestBed.createComponent(component, { bindings });
  await fixture.whenStable();
  // Queries the page anew on each call, so counts and places follow the latest rendering.
  const find = (what: string): NodeListOf<HTMLElement> => (fixture.nativeElement as HTMLElement).querySelectorAll(what);
  return {
    all: (what) => find(what).length,
    tap: async (what, place = 0) => {
      find(what)[place]!.click();
      // Lets promise callbacks that the click has set off run, such as those after `openModal`,
      // before waiting for the rendering.
      await new Promise((next) => setTimeout(next));
      await fixture.whenStable();
    },
  };
}

describe('the picker', () => {
  it.each([
    [{}, { search_type: 'properties', fields: { status: 'available' } }],
    [
      { status: null, propertySearchType: 'buildings' },
      { search_type: 'buildings', fields: { status: null } },
    ],
    [
      { database: 'net', owner: { id: 4, type: 'person' } },
      { database: 'net', owner: { id: 4 } },
    ],
  ])('opened with %j searches for %j', async (params, search) => {
    await open(SearchPropertiesComponent, params);
    // Opening alone sends the first search. Only the listed fields are compared. A null status has
    // to stay null, because the default replaces only undefined.
    expect(getPropertiesFromSearch.mock.calls[0]![0]).toMatchObject(search);
  });

  it.each([
    ['all', 'buildings'],
    ['properties', 'properties'],
  ] as const)('that may find %s leaves a filter for buildings with %s', (propertySearchType, search_type) => {
    // The limits are spread last and so win over the filter. For `all` they hold no `search_type`,
    // and the filter's `buildings` stays.
    expect({ search_type: 'buildings', ...limitsOf({ propertySearchType }) }).toEqual({ search_type });
  });

  it.each([
    // Found whatever its state and purpose.
    [{ interest: 'rent', status: ['available', 'reserved'] }, undefined, {}],
    [{}, { interest: 'buy', fields: { status: 'available', bedroom: 2 } }, { interest: 'buy', fields: { bedroom: 2 } }],
    [{}, { fields: { status: 'rented' } }, { fields: { status: 'rented' } }],
    [{ statusOnly: true }, undefined, { fields: { status: 'available' } }],
    // Buildings too.
    [{ propertySearchType: 'all' }, undefined, { search_type: 'all' }],
  ] as const)('opened with %j and filtered by %j searches a typed text with %j', (params, filter, search) => {
    // The expected defaults come first, so that each case names only what differs. In the second
    // case the filter's `available` equals the opener's default state and is dropped, which leaves
    // `bedroom`.
    expect(typedSearch('12', params, filter)).toEqual({
      search_type: 'properties',
      order: 'min_value',
      fields: {},
      search_value: '12',
      ...search,
    });
  });

  it('shows the typed code first, and properties that are taken last', () => {
    const found = [
      ['120', 'rented'],
      ['121', 'available'],
      ['12', 'solded'],
    ].map(([code, status]) => fillProperty({ code: code!, status: status as 'rented' }));
    // Without parameters the wanted state is `available`, so the ranks are 2, 1 and 0. The exact
    // code wins although its state isn't wanted.
    expect(bestFirst(found, '12', {}).map(({ code }) => code)).toEqual(['12', '121', '120']);
  });

  it('refuses properties that the server does not have yet', async () => {
    const unsent = fillProperty({ _id: 'device', db_id: '0', code: '0', database: 'own' });
    // Has to be set before `open()`, which already sends the search, and serves one call only.
    getPropertiesFromSearch.mockReturnValueOnce(of({ properties: [unsent], cursor: '' }));
    await (await open(SearchPropertiesComponent, { chooseOnClick: true })).tap('property-item');
    expect(close).not.toHaveBeenCalled();
    expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ text: 'property_not_sent' }]);
  });

  it('limits the number of chosen properties, and keeps the order of the clicks', async () => {
    const { tap } = await open(SearchPropertiesComponent, { multiSelect: true, maxSelection: 2 });
    // With codes for places: 3 is chosen, then 1; 2 is refused because two are chosen; 1 is taken
    // back; 2 now fits. That leaves 3 and 2, in this order.
    for (const place of [2, 0, 1, 0, 1]) await tap('property-item', place);
    await tap('footer .main');
    expect(close).toHaveBeenCalledWith([properties[2], properties[1]]);
    // The arrays must have equal length, so this also proves that only one click was refused.
    expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ params: { most: 2 } }]);
  });

  it('closes with the first click if `chooseOnClick` is set', async () => {
    await (await open(SearchPropertiesComponent, { chooseOnClick: true })).tap('property-item', 1);
    // A single property, not an array as with `multiSelect`.
    expect(close).toHaveBeenCalledWith(properties[1]);
  });
});

it("opens a partner's match in the partner's database", async () => {
  // Both lists hold the same properties, marked `own`. The partner's rows get `net` only when
  // `FoundProperties` writes the group's database over it.
  const matches = { properties, cursor: '', count_total: 3, networks: [{ database: 'net', cursor: '', properties }] };
  // The first page is given here, so the empty `DealService` isn't asked for it.
  const params = { dealDetails: { deal: { db_id: '7' } }, profile: fillDealSearchProfile(), properties: matches };
  await (await open(ProfileMatchingPropertiesComponent, params)).tap('network-group property-item', 1);
  // Compares the screen and its parameters, and leaves out further arguments.
  expect(openModal.mock.calls[0]!.slice(0, 2)).toEqual(['property/show', { code: '2', database: 'net' }]);
});

it.each([
  [{ deleted: true }, 2],
  [undefined, 3],
])('a given list whose details close with %j keeps %i properties', async (result, left) => {
  const { tap, all } = await open(PropertyListModalComponent, { properties });
  // The value that the details close with, which decides whether the tapped card stays.
  openModal.mockResolvedValue(result);
  await tap('property-item');
  expect(all('property-item')).toBe(left);
});

it.each([
  [{ name: 'Piscina' }, [{ type_commercial: true }]],
  [{ name: 'Pasto', type_rural: true }, [{ type_commercial: false, type_rural: true }]],
  [{ name: ' ' }, []],
])('the form of the feature %j closes with %j', async (feature, results) => {
  await (await open(PropertyFeatureFormComponent, { feature })).tap('[type=submit]');
  // Flattening the calls gives the closing values in order. For the blank name the list is empty,
  // so the form must not have closed at all.
  expect(close.mock.calls.flat()).toMatchObject(results);
});
