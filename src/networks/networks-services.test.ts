/*
 * Checks the network services without a server: the badge of unseen posts, the error for a network
 * that can't be saved, the requests for proposals, and the search for the user's own membership.
 * Tests that need a server subscribe first and then answer the expected requests by hand, while
 * live counts come from a subject they push into. A final check for open requests makes a
 * superfluous request fail a test just as a missing one does.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { writeChoice } from '#core/choices/local-choices';
import { currentDatabase } from '#core/choices/shared-choices';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { CurrentUserService } from '#core/user/current-user.service';
import type { CurrentUser } from '#core/user/user-profile';
import { LinkTargetType } from '#core/utils/enumerations';
import { LiveValues } from '#platform/live-values/live-values';
import { fillNetwork, type NetworkMember } from './network';
import { findNetworkMember } from './network-membership';
import { NetworkService } from './network.service';
import { NewNetworkPosts } from './new-network-posts.service';
import { ProposalService } from './proposal.service';

/**
 * The cast allows a user with just the fields needed here. Agency "own" differs from "here", which
 * is chosen further down, so a result shows which of the two was used.
 */
const user = { uid: 'ana', profile: { database: 'own' } } as CurrentUser;

let http: HttpTestingController;
/**
 * Live numbers by network id, null until a test pushes some.
 */
let counts: BehaviorSubject<Record<string, number> | null>;
beforeEach(() => {
  counts = new BehaviorSubject<Record<string, number> | null>(null);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      {
        provide: LiveValues,
        useValue: { value: (path: string) => (path === 'network_posts/ana' ? counts : undefined) },
      },
      { provide: CurrentUserService, useValue: { currentUser: new BehaviorSubject(user) } },
    ],
  });
  http = TestBed.inject(HttpTestingController);
});
// Fails the test if a request was sent that no expectation has matched.
afterEach(() => http.verify());

/**
 * Exactly one open request must have this address, query included. The body is flushed as JSON
 * text, so the parsing in the request code runs too.
 */
const answer = (path: string, body: object, status = 200): void =>
  http
    .expectOne((request) => request.urlWithParams === TestBed.inject(ApiUrlService).apiUrl() + path)
    .flush(JSON.stringify(body), { status, statusText: String(status) });

it("counts the unseen posts of the user's networks", () => {
  const networks = TestBed.inject(NetworkService);
  const badge = (): number => TestBed.inject(MenuCounters).count('social_networking');
  const heard: string[] = [];
  networks.listenNetworkNewPosts().subscribe((id) => heard.push(id));
  // Pushed before the start, because the subject replays its latest value to whoever listens
  // later. Network 9 isn't in the user's list, so its 50 posts must cause no request.
  counts.next({ 1: 3, 2: 4, 9: 50 });
  const stop = TestBed.inject(NewNetworkPosts).start();
  answer('/networks', { networks_active: { networks: [{ db_id: 1 }, { db_id: 2 }] } });
  answer('/network/1', { db_id: 1, new_posts: 3 });
  answer('/network/2', { db_id: 2, new_posts: 4 });
  // The badge adds up new_posts from the answers, 3 + 4 = 7; the live numbers only tell which
  // networks to read. Splicing empties the list, so the next check sees later ids only.
  expect([badge(), heard.splice(0)]).toEqual([7, ['1', '2']]);
  // Network 1 has dropped out, which counts as a change, so it is read again and gives 0 + 4 = 4.
  // Network 2 still has 4 and isn't read.
  counts.next({ 2: 4, 9: 51 });
  answer('/network/1', { db_id: 1, new_posts: 0 });
  expect([badge(), heard.splice(0)]).toEqual([4, ['1']]);
  // Following another network reads it at once. Its failure is caught for that one read, so the
  // sum of 4 stands.
  networks.addNetworkListener('9');
  answer('/network/9', {}, 500);
  expect(badge()).toBe(4);
  // Stopping resets the badge and ends the listening, so the 60 posts pushed next neither count
  // nor cause a request.
  stop();
  counts.next({ 9: 60 });
  expect(badge()).toBe(0);
});

it('names the administrator who can save a network when the user may not', () => {
  // Collects the errors of both attempts, to compare them in order at the end.
  const heard: unknown[] = [];
  const save = (): unknown =>
    TestBed.inject(NetworkService)
      .updateNetwork(fillNetwork({ database: 'rede:a' }))
      .subscribe({ error: (error: unknown) => heard.push(error) });
  save();
  // A refusal with this status and message leads to a second request for the administrator, whose
  // name and address are merged into the error.
  answer('/network/rede%3Aa', { message: 'network_not_permitted_create' }, 403);
  const administrator = { namespace_administrator_name: 'Ana', namespace_administrator_email: 'ana@a' };
  answer('/networks/administrator', administrator);
  save();
  // Any other failure gives just a translation key, and no administrator is asked for.
  answer('/network/rede%3Aa', {}, 500);
  expect(heard).toEqual([{ message: 'network_not_permitted_create', ...administrator }, 'network_update_error']);
});

it('sends no proposal for a contact, and only the changes of others', () => {
  const proposals = TestBed.inject(ProposalService);
  const proposal = { network_group_database: 'rede:a', db_key: '4', status: 'accepted', member_database: 'x' } as const;
  let failed = false;
  // The error arrives during the subscription itself, so the flag can be checked on the next line.
  proposals.updateProposal('7', proposal, LinkTargetType.Contact).subscribe({ error: () => (failed = true) });
  expect(failed).toBe(true);
  proposals.updateProposal('7', proposal, LinkTargetType.Deal).subscribe();
  // Matching the request is enough for the final check, so it needs no answer. member_database was
  // passed in but must be missing from the body.
  const { request } = http.expectOne((one) => one.url.endsWith('/proposal/deal/7'));
  expect(JSON.parse(String(request.body))).toEqual({
    proposal: { network_group_database: 'rede:a', db_key: '4', status: 'accepted' },
  });
  proposals.getProposals(LinkTargetType.Property).subscribe();
  answer('/proposal/property/', {});
});

describe('findNetworkMember', () => {
  const member = (user_id: string, database = 'here'): NetworkMember => ({ user_id, database });
  const agency = { database: 'here', status: 'active' } as const;

  // Each row holds a title, the membership known so far, the network's fields, the uid of the
  // agency's administrator and the expected result.
  it.each<
    [string, Parameters<typeof findNetworkMember>[0], Partial<Parameters<typeof findNetworkMember>[1]>, string, unknown]
  >([
    ['the part that the server found', member('x'), { member_found: member('ana') }, '', member('ana')],
    ['no other user’s part', undefined, { member_found: member('bia') }, '', undefined],
    ['what is known already', member('x'), { members: [member('ana')] }, '', member('x')],
    ['the part with this agency', undefined, { members: [member('ana', 'there'), member('ana')] }, '', member('ana')],
    ['the agency’s part for its administrator', undefined, { real_estate_members: [agency] }, 'ana', agency],
    ['no agency’s part for others', undefined, { real_estate_members: [agency] }, 'bia', undefined],
  ])('finds %s', (_, current, network, namespace_administrator, expected) => {
    writeChoice(currentDatabase, 'here');
    expect(findNetworkMember(current, fillNetwork(network), user, { namespace_administrator })).toEqual(expected);
  });

  it("uses the user's own agency until one is chosen", () => {
    writeChoice(currentDatabase, '');
    expect(findNetworkMember(undefined, fillNetwork({ members: [member('ana', 'own')] }), user, {})).toEqual(
      member('ana', 'own'),
    );
  });
});
