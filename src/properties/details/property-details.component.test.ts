/*
 * Drives the rendered details page through its DOM, with its services replaced by small stubs, and
 * checks what it shows, what it asks the server for and how it closes. A test normally says
 * through `answer` what the stubbed read returns, and then calls `open`, which configures the test
 * bed, creates the page and waits for it. The mocks and `documents` are shared by the whole module
 * and tidied before each test. To move on to another property, a test calls `answer` again before
 * it changes the `code` input, because the change starts the read.
 */
import { Component, input } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { NEVER, type Observable, of, Subject, throwError } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService } from '#core/environment/platform.service';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Registry } from '#core/navigation/registry';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import { AddressService } from '#core/places/address.service';
import { RequestError } from '#core/requests/request-error';
import { DocumentRights } from '#documents/document-rights';
import { DocumentService } from '#documents/document.service';
import { IntegrationsService } from '#integrations/integrations.service';
import { ProposalService } from '#networks/proposal.service';
import { Device } from '#platform/device/device';
import { HttpErrorResponse } from '@angular/common/http';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PropertyPrices } from '../inputs/property-prices.service';
import { PropertySharing } from '../list/property-sharing.service';
import { fillProperty, type Property } from '../property';
import { PropertiesService } from '../properties.service';
import { PropertyDetailsComponent } from './property-details.component';

/**
 * Is registered for every block name below. Its text tells which inputs it was given: "12" for a
 * property with that code, and "revision" when only the parent type arrives.
 */
@Component({ selector: 'some-block', template: `{{ property()?.code }} {{ parentType() }}` })
class SomeBlock {
  readonly property = input<Property>();
  readonly parentType = input('');
}

/**
 * Has no answer of its own, so a test that lets the page read must set one first.
 */
const getProperty = vi.fn<(...keys: unknown[]) => Observable<object>>();
const followProposals = vi.fn(() => of({ pending: [], active: [] }));
const cloneProperty = vi.fn(() => of({}));
const updateProperty = vi.fn(() => of({}));
const openModal = vi.fn<(name: string, params: object) => Promise<unknown>>();
const openPopover = vi.fn<(menu: unknown, params: { items: PopoverMenuItem[] }) => unknown>();
const [close, openInSystem] = [vi.fn(), vi.fn()];
/**
 * Is looked up when the page asks for the list, so a test can change it while the page is open.
 */
let documents: { name: string }[];
let details: ComponentFixture<PropertyDetailsComponent>;

/**
 * The given fields come last and win over the defaults: `flat({ code: '13' })` keeps `db_id` '7'.
 */
const flat = (given: Partial<Property> = {}): Property =>
  fillProperty({ db_id: '7', code: '12', property_type: 'Casa', address: 'Rua A, 1', city: 'Santos', ...given });
/**
 * Sets what later reads return. A page that is already open keeps its record until it reads again,
 * which lets tests change the server's state behind its back.
 */
const answer = (given: Partial<Property>, accessLevel = 'admin'): unknown =>
  getProperty.mockReturnValue(of({ property: flat(given), accessLevel }));
const all = (selector: string): HTMLElement[] => [
  ...(details.nativeElement as HTMLElement).querySelectorAll<HTMLElement>(selector),
];
const textOf = (selector: string): string[] => all(selector).map((element) => element.textContent.trim());

/**
 * `inputs` go to the component and `params` to its screen. The screen is a modal named
 * `property/show`, not the list page, so the component counts as not embedded and closes through
 * the screen.
 */
async function open(inputs: object = { code: '12' }, params = {}): Promise<void> {
  const given = (provide: unknown, useValue: object = {}): object => ({ provide, useValue });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      given(Screen, new Screen('modal', 'property/show', params, close)),
      given(Navigation, { openModal, openPopover }),
      given(Dialogs, { confirm: () => true, confirmDeletion: () => true, during: (work: unknown) => work }),
      given(PropertiesService, {
        getProperty,
        cloneProperty,
        updateProperty,
        deleteProperty: () => of('property_deleted'),
        getPropertyDealsMatch: () => of({ count: 0 }),
      }),
      given(ProposalService, { followProposals }),
      given(DocumentRights, { on: () => ({ write: true }) }),
      given(DocumentService, { getDocumentList: () => of({ documents }) }),
      given(ParametersService, { getParameters: () => of({}), getCurrencyCode: () => 'BRL' }),
      given(AddressService, { getGeolocation: () => of(null) }),
      given(SyncService, { uploaded: NEVER, refused: new Subject(), dataSync: () => undefined }),
      given(Device, { openInSystem }),
      given(Dates, { style: () => ({ language: 'en' }) }),
      ...[PlatformService, PropertySharing, PropertyPrices, IntegrationsService, TextsService].map((one) => given(one)),
    ],
  });
  // One class serves every name. The names matter: `timeline` makes the activities tab appear, and
  // `property-performance` the performance tab.
  const load = (): Promise<never> => Promise.resolve(SomeBlock as never);
  const names = ['timeline', 'property-performance', 'property-sales-mirror'] as const;
  TestBed.inject(Registry).register({ blocks: names.map((name) => ({ name, load })) });
  details = TestBed.createComponent(PropertyDetailsComponent);
  // The inputs are set before the first wait, so the page doesn't settle without a property.
  for (const [name, value] of Object.entries(inputs)) details.componentRef.setInput(name, value);
  await details.whenStable();
}

/** Opens the menu, chooses the named entry, and returns all entries, disabled ones in brackets. */
async function useMenu(choice?: string): Promise<string> {
  // Returns the entry of the given name as the popover's result. Without a name nothing matches
  // and the result is `undefined`, so no action follows.
  openPopover.mockImplementation((_, { items }) => items.find(({ name }) => name === choice));
  all('[aria-haspopup=menu]')[0]!.click();
  // Lets the promise steps that the click has started run before the page is waited for.
  await new Promise((resolve) => setTimeout(resolve));
  await details.whenStable();
  return openPopover.mock.lastCall![1].items.map(({ name, enabled }) => (enabled ? name : `(${name})`)).join(' ');
}

// Clears the recorded calls but not the return values, so an answer set by an earlier test is
// still there. Tests that read therefore set their own.
beforeEach(() => {
  vi.clearAllMocks();
  documents = [];
});

const SHARING = 'share_on_whatsapp share_on_email offer_letter share_link';

// Each row gives the access level, the fields that differ from `flat` and the expected entries.
// With `read`, sharing stays enabled while editing and deleting are in brackets; `read_write`
// frees editing and cloning; deletion needs one level more. A partner's property has just the
// link, even for an admin.
it.each<[string, Partial<Property>, string]>([
  ['read', { building: true }, `(edit) (create_unities) (property_reply_all_unities) ${SHARING} (delete)`],
  ['read_write', {}, `edit clone ${SHARING} (delete)`],
  ['read_write_delete', {}, `edit clone ${SHARING} delete`],
  ['admin', { network: { name: 'Rede' } }, 'share_link'],
])('offers the level %s on %j its menu', async (level, given, entries) => {
  answer(given, level);
  await open();
  expect(await useMenu()).toBe(entries);
});

// A partner-free building starts on the sales mirror without any click, while the next property,
// which is no building, has no such tab.
it('opens buildings with the sales mirror, and other properties with their data', async () => {
  answer({ building: true });
  await open();
  expect([textOf('[aria-selected=true]'), textOf('some-block')]).toEqual([['sales_mirror'], ['12']]);
  // Chooses the performance tab by hand. The next property has that tab too, so finding "details"
  // selected there proves that the choice was dropped and not merely impossible.
  all('[role=tab]').at(-1)!.click();
  answer({ code: '13' });
  details.componentRef.setInput('code', '13');
  await details.whenStable();
  expect(textOf('[role=tab]')).toEqual(['details', 'activities', 'performance']);
  expect(textOf('[aria-selected=true]')).toEqual(['details']);
});

// The proposal's status decides on the street alone. In both rows the four switches are there but
// disabled, two tabs are disabled and no proposals are requested.
it.each([
  ['pending', false],
  ['accepted', true],
])("shows the street of a partner's property whose proposal is %s: %s", async (status, tells) => {
  answer({ network: { name: 'Rede' }, proposal: { status }, building_name: 'Jacarandá' });
  await open();
  expect(textOf('property-address').join().includes('Rua A')).toBe(tells);
  expect(all('property-label button')).toEqual([]);
  expect(textOf('[role=tab]:disabled')).toEqual(['activities', 'performance']);
  expect([all('[role=switch]').length, all('[role=switch]:enabled').length]).toEqual([4, 0]);
  expect(followProposals).not.toHaveBeenCalled();
});

// The revision comes in whole through the `property` input, so no read may happen.
it('shows a revision as it was, and lets nobody change it', async () => {
  await open({ property: flat({ status: 'pending', updated_at: Date.now() }), propertyType: 'revision' });
  expect(getProperty).not.toHaveBeenCalled();
  // One selector gathers whatever could change the property, so a single match fails the test.
  // Disabled switches may remain.
  expect(all('[role=switch]:enabled, [aria-haspopup], pending-card, property-document-shortcut')).toEqual([]);
  // The second tab is the activities. Its block gets the parent type but shows no code, hence the
  // bare "revision".
  all('[role=tab]')[1]!.click();
  await details.whenStable();
  expect([textOf('some-block'), textOf('[role=tab]:disabled')]).toEqual([['revision'], ['performance']]);
});

// The page still holds the pending record when the button is clicked, but the server already
// answers `solded`. The page must then show the newer status and drop the card, without a notice.
it("doesn't approve a property that was approved and sold while its page was open", async () => {
  answer({ status: 'pending' });
  await open();
  answer({ status: 'solded' });
  all('pending-card button')[0]!.click();
  await details.whenStable();
  expect([textOf('property-label li'), all('pending-card')]).toEqual([['solded'], []]);
  expect(TestBed.inject(NoticeService).notices()).toEqual([]);
});

const openNext = (): void => details.componentRef.setInput('code', '13');
const leave = (): void => details.destroy();

// `status` is what the server reports after the click, and `goOn` is what the user does before
// that report arrives. A property still pending is made available even then; a sold one isn't
// touched.
it.each([
  ['offers', 'the next one is open', 'pending', openNext],
  ['offers', 'the page is closed', 'pending', leave],
  ['leaves alone', 'the page is closed and it is sold', 'solded', leave],
] as const)('%s a reviewed property when %s by then', async (does, _, status, goOn) => {
  answer({ status: 'pending' });
  await open();
  // Holds back the read that the click causes, so that the test can move on in between.
  const latest = new Subject<object>();
  // The single value is used up by the click's read. The lasting answer set after the click then
  // serves the next property.
  getProperty.mockReturnValueOnce(latest);
  all('pending-card button')[0]!.click();
  answer({ db_id: '8', code: '13', status: 'reserved' }, 'read');
  goOn();
  await details.whenStable();
  // The late answer belongs to the property with `db_id` '7', though the page may now show '8' or
  // be destroyed.
  latest.next({ property: flat({ status }), accessLevel: 'admin' });
  await new Promise((resolve) => setTimeout(resolve));
  // The keys must be those of the reviewed property, not of the one open by now.
  const sent = { db_id: '7', code: '12', status: 'available' };
  expect(updateProperty.mock.calls).toEqual(does === 'offers' ? [[sent]] : []);
  // The late answer must not replace the record of the property that is open now.
  if (goOn === openNext) expect(textOf('property-label li')).toEqual(['reserved']);
});

it('offers the authorization of a new property, but not of the next one, which has it', async () => {
  answer({ updated_at: Date.now() });
  await open();
  // The property was updated just now, so the full 60 minutes are shown.
  expect(textOf('property-document-shortcut p')[0]).toContain('60');
  // The list now holds an authorization. The card may disappear only because the documents are
  // looked up anew for the next property, which is just as recent.
  documents = [{ name: 'Autorização' }];
  answer({ db_id: '8', updated_at: Date.now() });
  details.componentRef.setInput('code', '13');
  await details.whenStable();
  expect(all('property-document-shortcut')).toEqual([]);
});

it('opens the copy that the form has saved', async () => {
  answer({});
  await open();
  const copy = flat({ db_id: '9', code: '14' });
  // Two modals open in turn: the first returns how to clone, the second the record saved by the
  // form. The order of these values must match.
  openModal.mockResolvedValueOnce({ cloning_type: 'one' }).mockResolvedValueOnce(copy);
  answer(copy);
  await useMenu('clone');
  expect(openModal.mock.lastCall!.slice(0, 2)).toMatchObject([
    'property/new',
    { clone: true, property: { code: '12' } },
  ]);
  expect(textOf('property-label p')).toEqual(['Cód: 14']);
  // With `one` the form saves the copy itself, so the server isn't asked to clone as well.
  expect(cloneProperty).not.toHaveBeenCalled();
});

it('shows what the form has saved, and reads it again', async () => {
  answer({});
  await open();
  openModal.mockResolvedValueOnce(flat({ address: 'Rua B, 2' }));
  // The second read never answers, so the new address in the heading can come only from the record
  // that the form returned.
  getProperty.mockReturnValue(NEVER);
  await useMenu('edit');
  await new Promise((resolve) => setTimeout(resolve, 100));
  // Two reads are expected: one on opening and one after the save.
  expect([textOf('h1'), getProperty.mock.calls.length]).toEqual([['Rua B, 2'], 2]);
});

it("lets the server create a building's units", async () => {
  answer({ building: true });
  await open();
  // With `many` the server does the work: it gets the building's `db_id` and these settings
  // unchanged, and the user is told that it has started.
  const settings = { cloning_type: 'many', is_building: true };
  openModal.mockResolvedValueOnce(settings);
  await useMenu('create_unities');
  expect(cloneProperty).toHaveBeenCalledWith('7', settings);
  expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ text: 'property_unities_clone_started' }]);
});

it('closes with `deleted` after a deletion', async () => {
  answer({});
  await open();
  await useMenu('delete');
  // The page isn't embedded here, so the result goes to whoever opened the screen.
  expect(close).toHaveBeenCalledWith({ deleted: true });
});

// The last column counts the attempts to open the address. When the first is refused, the page
// asks, the stubbed dialog says yes, and a second attempt with the same address follows.
it.each([
  ['opens', true, 1],
  ['asks for a tap, and opens,', false, 2],
])('%s the public page of what was shared in a chat and may not be read', async (_, allowed, windows) => {
  // The address travels inside the error's body. It goes through `RequestError.from`, because the
  // page takes an address only from a `RequestError`.
  const reply = new HttpErrorResponse({ status: 404, error: { message: { url_share: 'https://site.exemplo/casa' } } });
  getProperty.mockReturnValue(throwError(() => RequestError.from(reply)));
  openInSystem.mockReturnValueOnce(allowed);
  // `key_id` marks the property as shared in a chat. Without it the page would show an error
  // notice, which the last expectation rules out.
  await open({ code: '12' }, { key_id: '7' });
  expect(openInSystem.mock.calls).toEqual(Array(windows).fill(['https://site.exemplo/casa']));
  expect(close).toHaveBeenCalled();
  expect(TestBed.inject(NoticeService).notices()).toEqual([]);
});
