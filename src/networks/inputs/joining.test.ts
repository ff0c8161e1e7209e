/*
 * Checks joining a network and answering invitations by rendering the real components and tapping
 * their buttons. NetworkService and Navigation are replaced by mocks, so a test decides what the
 * server replies and what the dialog returns, then checks the calls, the texts on the page and the
 * notices. The mocks are shared by the tests and reset before each one. A helper renders a
 * component and returns functions to read and tap its elements.
 */
import { inputBinding, signal, twoWayBinding, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { type Observable, of, Subject, throwError } from 'rxjs';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { InvitationsReceivedCardComponent } from '../home/invitations-received-card.component';
import { fillNetwork, type Network, type NetworkMember } from '../network';
import { NetworkService } from '../network.service';
import { NetworkCardComponent } from './network-card.component';

/**
 * The ids equal those of the user whom the card helper passes in, so the member counts as that
 * user.
 */
const me = (status: NetworkMember['status']): NetworkMember => ({ user_id: 'me', database: 'here', status });
const service = {
  addNetworkGroupMember: vi.fn<() => Observable<object>>(),
  networkInvitationRequest: vi.fn<() => Observable<object>>(),
  addNetworkListener: vi.fn(),
};
/**
 * After a reset it returns undefined, which stands for a user who closes the dialog without
 * agreeing.
 */
const openModal = vi.fn<() => Promise<object | undefined>>();
const notices = (): string[] =>
  TestBed.inject(NoticeService)
    .notices()
    .map(({ text }) => text);

beforeEach(async () => {
  // Loads the module in advance, so that a later dynamic import of it is answered from the module
  // cache.
  await import('./network-terms.component');
  // Drops recorded calls and prepared replies, which would otherwise leak into the next test
  // through the shared mocks.
  vi.resetAllMocks();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: NetworkService, useValue: service },
      { provide: Navigation, useValue: { openModal } },
      { provide: TextsService, useValue: { locale: signal('en-US') } },
    ],
  });
});

interface Shown {
  texts: (what: string) => string[];
  tap: (what: string) => Promise<void>;
}

/**
 * Creates the component with fixed inputs and waits until it has rendered. The network is
 * optional, because the invitations card has no such input.
 */
async function show(component: Type<unknown>, inputs: object, network?: Partial<Network>): Promise<Shown> {
  const bindings = Object.entries(inputs).map(([name, value]) => inputBinding(name, () => value as unknown));
  // The card writes the changed network back after an action, so it needs a two-way binding to a
  // signal. The db_id of 7 is where the '7' in the expected listener calls comes from.
  if (network) bindings.push(twoWayBinding('network', signal(fillNetwork({ db_id: 7, database: 'net', ...network }))));
  const fixture = TestBed.createComponent(component, { bindings });
  await fixture.whenStable();
  // Queries again on each call, so texts read after a tap reflect the new rendering.
  const all = (what: string): HTMLElement[] => [
    ...(fixture.nativeElement as HTMLElement).querySelectorAll<HTMLElement>(what),
  ];
  return {
    texts: (what) => all(what).map(({ textContent }) => textContent.trim()),
    tap: async (what) => {
      // Taps the first match. If there is none, this throws and the test fails instead of passing
      // without a tap.
      all(what)[0]!.click();
      // A tap can start a dynamic import, so that has to settle before waiting for the rendering.
      await vi.dynamicImportSettled();
      await fixture.whenStable();
    },
  };
}

describe("a network's card", () => {
  const PART = '.state, .button';
  const card = (
    network: Partial<Network>,
    invitationSend = false,
    namespace_administrator = 'boss',
  ): Promise<Shown> => {
    const user = { uid: 'me', profile: { database: 'here' } };
    return show(NetworkCardComponent, { user, parameters: { namespace_administrator }, invitationSend }, network);
  };

  // A pending member gives two results: a note by default, and a button to cancel when the card is
  // shown among the user's requests.
  it.each<[Partial<Network>, boolean, string]>([
    [{}, false, '+ participate'],
    [{ private: true }, false, 'request_invitation'],
    [{ member_found: me('pending') }, false, 'pending_invitation'],
    [{ member_found: me('pending') }, true, 'cancel_request'],
    [{ member_found: me('active') }, true, 'participant'],
  ])("of %j, in the user's requests: %s, shows %s", async (network, invitationSend, text) => {
    expect((await card(network, invitationSend)).texts(PART)).toEqual([text]);
  });

  // In the first row the user isn't the administrator, so joining goes ahead though the dialog
  // returns nothing. An active member starts a listener for network 7, whereas a pending agency
  // doesn't. A reply without a membership leaves the button to join.
  it.each([
    ['boss', undefined, { member: me('active') }, 'participant', [['7']]],
    ['me', { all: true }, { real_estate: { database: 'here', status: 'pending' } }, 'pending_invitation', []],
    ['me', { all: false }, {}, '+ participate', []],
  ])('joins where %s administers, with the terms %j', async (administrator, terms, reply, text, watched) => {
    openModal.mockResolvedValue(terms);
    service.addNetworkGroupMember.mockReturnValue(of(reply));
    const { tap, texts } = await card({}, false, administrator);
    await tap('.button');
    expect(service.addNetworkGroupMember.mock.calls).toEqual([['net', 'me', terms?.all]]);
    expect(service.addNetworkListener.mock.calls).toEqual(watched);
    expect(texts(PART)).toEqual([text]);
  });

  it('sends nothing if the user declines the terms', async () => {
    await (await card({}, false, 'me')).tap('.button');
    expect(openModal).toHaveBeenCalledOnce();
    expect(service.addNetworkGroupMember).not.toHaveBeenCalled();
  });

  it('sends one request for several taps, and another one after a failure', async () => {
    // A Subject keeps the first request open, so the second tap comes while the card is still
    // busy.
    const reply = new Subject<object>();
    service.addNetworkGroupMember.mockReturnValueOnce(reply).mockReturnValue(of({ member: me('active') }));
    const { tap, texts } = await card({});
    await tap('.button');
    await tap('.button');
    expect(service.addNetworkGroupMember).toHaveBeenCalledOnce();
    reply.error('network_join_error');
    // The card is free again once the spinner has gone, and the next tap gets the second prepared
    // reply.
    await vi.waitFor(() => expect(texts('.spinner')).toEqual([]));
    expect(notices()).toEqual(['network_join_error']);
    await tap('.button');
    expect(texts(PART)).toEqual(['participant']);
  });
});

it('shows two invitations on a desktop, adds the next after an answer, and keeps one whose answer failed', async () => {
  const invitations = ['a', 'b', 'c', 'd'].map((name) => ({ name, user_id: name, network_name: 'Rede' }));
  const { tap, texts } = await show(InvitationsReceivedCardComponent, { networkInvitations: { invitations } });
  const names = (): string => texts('p b:first-child').join('');
  expect(names()).toBe('ab');
  // The first answer is refused and later ones succeed, so the same row is tapped twice: "ab"
  // stays after the refusal and becomes "bc" after the retry.
  service.networkInvitationRequest.mockReturnValueOnce(throwError(() => 'refused')).mockReturnValue(of({}));
  await tap('.accept');
  expect([names(), notices()]).toEqual(['ab', ['network_error_get']]);
  await tap('.accept');
  expect(names()).toBe('bc');
  await tap('.more');
  expect(names()).toBe('bcd');
  await tap('.accept');
  // Two rows are left, which is no more than the limit, so the button to expand or collapse is
  // gone.
  expect([names(), texts('.more')]).toEqual(['cd', []]);
});
