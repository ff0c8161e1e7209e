/*
 * Tests the address helpers, the user actions and three components of this area against replaced
 * services. The fakes write their calls into one shared list, and the lookups of users and
 * agencies answer with one shared observable that each test sets before it acts. The expectations
 * then compare the list as a whole, so an unexpected extra call fails a test as well as a missing
 * one.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { NEVER, type Observable, of, Subject, throwError } from 'rxjs';
import { ChatService } from '#chat/chat.service';
import { RealEstateService } from '#core/agency/real-estate.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { LinkTargetType } from '#core/utils/enumerations';
import { Device } from '#platform/device/device';
import { UserActions } from '#users/user-actions.service';
import { fillNetwork } from '../network';
import { PostsService } from '../posts.service';
import { NetworkProposalComponent } from '../proposals/network-proposal.component';
import { addressLine, siteLink } from './agency-lines';
import { NetworkDetailsInfoComponent } from './network-details-info.component';
import { RealEstatePage } from './real-estate.page';

/**
 * The user works at the agency "own" and at no other, which the tests of the agency's page rely
 * on.
 */
const profile = { uid: 'ana', database: 'own', databases_config: [{ database: 'own', admin: true }] };
let done: unknown[];
/**
 * The fakes read this at the moment of the call, so a test can change the answer between two
 * steps.
 */
let found: Observable<object>;
let openPage = 'networks';

beforeEach(() => {
  done = [];
  // Keeps the arguments of one call together as one entry: push('chats', data) is logged as
  // ['chats', data]. Which fake was called isn't recorded.
  const note = (...given: unknown[]): number => done.push(given);
  const provide = (provide: unknown, useValue: object) => ({ provide, useValue });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      provide(Navigation, { makeRoom: () => true, push: note, setRoot: note, page: () => openPage }),
      provide(NoticeService, { error: note }),
      provide(PermissionStoreService, { isAdmin: signal(true), rulesChanged: NEVER }),
      provide(Screen, { name: 'networks' }),
      provide(Device, {}),
      provide(CurrentUserService, { user: signal({ uid: 'ana', profile }), getProfileByEmail: () => found }),
      provide(ChatService, { createChatUser: (users: object) => Object.keys(users).join('+') }),
      provide(RealEstateService, { get: () => found }),
      provide(PostsService, { getRealEstatePosts: () => (note('posts'), of({ posts: [], cursor: '' })) }),
    ],
  });
});
// One test narrows the window, and the next ones must not inherit that width.
afterEach(() => resize(1024));

/**
 * Setting the property alone informs nobody, so the event is sent for code that listens for it.
 */
function resize(width: number): void {
  Object.assign(window, { innerWidth: width });
  dispatchEvent(new Event('resize'));
}

/**
 * Sets the inputs before the first rendering, because required inputs can't be read without a
 * value, and waits until the component has settled.
 */
async function show(component: Parameters<typeof TestBed.createComponent>[0], inputs: object): Promise<HTMLElement> {
  const fixture = TestBed.createComponent(component);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  return fixture.nativeElement as HTMLElement;
}

it.each([
  ['casa.exemplo', 'http://casa.exemplo'],
  ['https://casa.exemplo', 'https://casa.exemplo'],
  ['casa.exemplo/?de=http://outra.exemplo', 'http://casa.exemplo/?de=http://outra.exemplo'],
  ['javascript:alert(1)//http://', ''],
  ['data:text/html,<p>https://', ''],
])('opens the site %s as "%s"', (site, address) => expect(siteLink(site)).toBe(address));

// The second row has a complement and a neighborhood, so a mere space joins "Rua A, 1, sala 2" and
// "Sion, BH". The last two rows have only one of the two parts, so no separator is written.
it.each([
  [{ address: 'Rua A, 1', neighborhood: 'Sion', city: 'BH', state: 'MG' }, 'Rua A, 1 - Sion, BH, MG'],
  [
    { address: 'Rua A, 1', address_complement: 'sala 2', neighborhood: 'Sion', city: 'BH' },
    'Rua A, 1, sala 2 Sion, BH',
  ],
  [{ address: 'Rua A, 1' }, 'Rua A, 1'],
  [{ city: 'BH', state: 'MG' }, 'BH, MG'],
])('writes the address %j', (agency, line) => expect(addressLine(agency)).toBe(line));

it('looks up one person at a time, works again after a failure, and opens no profile after the page was left', async () => {
  const actions = TestBed.inject(UserActions);
  // A subject holds the answer back, so the second and third taps happen while the first lookup is
  // still running.
  const lookup = (found = new Subject<object>());
  const taps = [actions.openChat('d@x'), actions.openChat('d@x'), actions.openUserPage('d@x')];
  // The subject emits but never completes, so the actions have to go on with the first value.
  lookup.next({ uid: 'diego', nickname: 'dv' });
  await Promise.all(taps);
  found = throwError(() => new Error('user_not_found'));
  await actions.openUserPage('d@x');
  found = of({ uid: 'diego', nickname: 'dv' });
  await actions.openUserPage('d@x');
  const late = (found = new Subject<object>());
  const left = actions.openUserPage('d@x');
  // The page changes between the tap and the answer, so the profile that arrives afterwards must
  // not open.
  openPage = 'reports';
  late.next({ uid: 'diego', nickname: 'dv' });
  await left;
  // Five calls to the actions succeed or fail into three entries: the first tap's chat, the
  // failure's notice, and the profile from the retry. The two taps during the lookup and the late
  // answer leave none. The room "ana+diego" is made of the keys given to the chat fake.
  expect(done).toEqual([
    ['chats', { userId: 'diego', roomId: 'ana+diego' }],
    ['user_not_found'],
    ['user-profile', { nickname: 'dv' }],
  ]);
});

it("offers the chat with a network's administrator, and shows nothing if it can't be opened", async () => {
  found = throwError(() => new Error('user_not_found'));
  const view = await show(NetworkDetailsInfoComponent, { network: fillNetwork({ total_deals: 5 }) });
  const chat = view.querySelector<HTMLElement>('.entry')!;
  expect(chat.textContent).toContain('chat_with_administrator');
  chat.click();
  // Clicks are enabled again once the failed lookup is over, and only then does an empty list
  // prove that no notice was shown.
  await vi.waitFor(() => expect(TestBed.inject(UserActions).disableClick()).toBe(false));
  expect(done).toEqual([]);
  // Only the total of deals was filled in, and the other statistics get no cell.
  expect([...view.querySelectorAll('.statistics p')].map((cell) => cell.textContent.trim())).toEqual([
    '5 network_deals_closed',
  ]);
});

describe("an agency's page", () => {
  it.each([
    ['own', [['posts']], true],
    ['partner', [], false],
  ])('of "%s" has posts and a menu only if the user works there', async (database, asked, isOwn) => {
    // Comes before the page is created, so that it starts in the narrow layout.
    resize(390);
    // The trade mark is empty, so the heading is expected to fall back to the company name.
    found = of({ database, trade_mark: '', company_name: 'Vale Ltda' });
    const view = await show(RealEstatePage, { database });
    await vi.waitFor(() => expect(view.querySelector('[aria-selected=true]')?.textContent.trim()).toBe('about'));
    expect(done).toEqual(asked);
    expect(view.querySelector('h1')?.textContent).toBe('Vale Ltda');
    // For the user's own agency no tab is disabled and there is a menu button. For "partner" both
    // are the other way round.
    expect([!view.querySelector('[role=tab]:disabled'), !!view.querySelector('[aria-haspopup]')]).toEqual([
      isOwn,
      isOwn,
    ]);
  });

  it("closes in favor of the networks if it can't be read", async () => {
    found = throwError(() => new Error());
    await show(RealEstatePage, { database: 'own' });
    // The posts are requested although the agency can't be read, and the change to the networks
    // follows.
    expect(done).toEqual([['posts'], ['networks']]);
  });
});

const { Contact, Deal, Property } = LinkTargetType;
// The last two columns are the banner and the button, where an empty text means that it is absent.
// A pending or refused proposal leaves a disabled button, and an accepted one replaces it with a
// banner. For a contact, the network's status decides even without a proposal, and a revoked one
// shows both.
it.each([
  [Property, 'active', undefined, '', 'partnership_propose'],
  [Property, 'active', 'pending', '', 'proposal_pending (disabled)'],
  [Property, 'active', 'accepted', 'proposal_accepted_property', ''],
  [Deal, 'active', 'refused', '', 'proposal_refused (disabled)'],
  [Deal, 'active', 'accepted', 'proposal_accepted_deal', ''],
  [Contact, 'active', undefined, 'proposal_accepted_contact', ''],
  [Contact, 'revoked', undefined, 'proposal_revoked_contact', 'partnership_new_propose'],
])("shows on a partner's card of kind %i, %s, the proposal %s", async (proposalType, status, state, banner, offer) => {
  const networkInfo = { name: 'Vale', status, user_id: 'diego' };
  // Without a state the proposal is passed as undefined, which stands for none made so far.
  const view = await show(NetworkProposalComponent, {
    proposalType,
    networkInfo,
    proposal: state && { status: state },
  });
  const button = view.querySelector<HTMLButtonElement>('.button');
  // Reads just the last node of the banner, so that content before the text isn't compared.
  expect(view.querySelector('.proposal-accepted')?.lastChild?.textContent?.trim() ?? '').toBe(banner);
  expect(button ? `${button.textContent.trim()}${button.disabled ? ' (disabled)' : ''}` : '').toBe(offer);
});
