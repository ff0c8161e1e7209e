/*
 * Tests networks from the outside, through requests to a server that is started once with demo
 * records, and looks into the records directly where an answer can't show the result. Ana and
 * Bruno work in one agency, Diego in another, and most cases are about what one side may see or do
 * with the other's things. The tests share the server and run in order, so memberships, proposals
 * and posts stay for the tests that follow unless a test takes them back.
 */
import type { DealsMatchResult, PropertiesMatchResult } from '#deals/deal-matches';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords } from '#local/deals/deal-records';
import { networkDeals } from '#local/deals/deal-hooks';
import { propertyRecords } from '#local/properties/property-records';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { NotificationListReply } from '#notifications/notification';
import type { Network, NetworkInvitationList, NetworkLists, NetworkMembershipChange } from '#networks/network';
import type { NetworkPost, NetworkPostList, PostComment, PostCommentList } from '#networks/network-post';
import type { NetworkProposal, ProposalLists } from '#networks/network-proposal';
import type { Property } from '#properties/property';
import type { PropertyListResult, PropertySuggestions } from '#properties/property-answers';
import type { SentPropertySearch } from '#properties/property-search';
import { EVERYBODY, networkRecords } from './network-records.ts';
import { commentRecords, postRecords } from './post-records.ts';
import { proposalRecords } from './proposal-records.ts';

const OURS = 'serra-azul';
const THEIRS = 'vale-grande';

let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
let diego: TestClient;
/**
 * The key of each network by the first word of its name. Tests that create a network have to add
 * its key, because `path` looks it up here.
 */
let keys: Record<string, string>;
beforeAll(async () => {
  server = await startTestServer();
  [ana, bruno, diego] = [server.as('ana'), server.as('bruno'), server.as('diego', THEIRS)];
  keys = Object.fromEntries(
    (await ana.get<Network[]>('/networks/existing')).body.map(({ name, database }) => [name.split(' ')[0]!, database]),
  );
});
afterAll(() => server.close());

const path = (name: string): string => `/network/${encodeURIComponent(keys[name]!)}`;
/**
 * Gives undefined if the user has no part in the network, since `member_found` is null then.
 */
const partIn = async (client: TestClient, name: string): Promise<string | undefined> =>
  (await client.get<Network>(path(name))).body.member_found?.status;
const active = async (client: TestClient): Promise<string[]> =>
  (await client.get<NetworkLists>('/networks')).body.networks_active.networks.map(
    (network) => network.name.split(' ')[0]!,
  );

it('shows new posts to members of other agencies at once, until they have read them', async () => {
  // The place is built as in `unseenPlace`, from the user and the number of the network; 1 is the
  // network that `path('Imóveis')` opens.
  const unseen = (uid: string): unknown => server.services.values.get(`network_posts/${uid}/1`);
  // Reading the posts clears Ana's count, so the 1 expected below comes from Diego's post alone.
  await ana.get(`${path('Imóveis')}/posts`);
  const heard: string[] = [];
  const stop = server.services.values.listen((place) => heard.push(place));
  const { body: post } = await diego.post<NetworkPost>(`${path('Imóveis')}/posts`, {
    post: { type: 'text', content: 'Bom dia!' },
  });
  // Listening ends as soon as the post is answered, so the change must have been announced while
  // the request was handled.
  stop();
  expect(post).toMatchObject({
    content: 'Bom dia!',
    user: { fullname: 'Diego Vale', company_name: 'Vale Grande Imóveis' },
  });
  expect(heard).toContain('network_posts/ana-martins/1');
  // The author's own count isn't raised.
  expect([unseen('ana-martins'), unseen('diego-vale')]).toEqual([1, null]);
  expect((await ana.get<Network>('/network/1')).body.new_posts).toBe(1);
  const { body } = await ana.get<NetworkPostList>(`${path('Imóveis')}/posts`);
  expect(body.posts[0]).toMatchObject({ db_id: post.db_id, content: 'Bom dia!' });
  expect(unseen('ana-martins')).toBeNull();
  // A post that was deleted before she read it doesn't count as unseen.
  const { body: slip } = await diego.post<NetworkPost>(`${path('Imóveis')}/posts`, { post: { content: 'Ops' } });
  await diego.delete(`${path('Imóveis')}/post/${slip.db_id}`);
  expect(unseen('ana-martins')).toBeNull();
  // Ana doesn't belong to this network of Diego's.
  expect((await ana.get(`${path('Sítios')}/posts`)).status).toBe(403);
});

it("lets only authors edit posts and comments, and only them and the network's owner delete them", async () => {
  const posts = `${path('Imóveis')}/posts`;
  const { body: post } = await diego.post<NetworkPost>(posts, { post: { type: 'text', content: 'Alguém no Sion?' } });
  const one = `${path('Imóveis')}/post/${post.db_id}`;
  // Ana owns the network, which lets her delete the posts of others but not edit them.
  expect((await ana.post(one, { post: { ...post, content: 'x' } })).status).toBe(403);
  expect((await diego.post(one, { post: { ...post, content: '' } })).status).toBe(400);
  // The property belongs to Ana's agency, so Diego can't post it as his own.
  expect(
    (await diego.post(posts, { post: { type: 'property', property: { db_id: String(theirs('Perdizes', OURS)) } } }))
      .status,
  ).toBe(400);

  const { body: comment } = await bruno.post<PostComment>(`${one}/comments`, { content: 'Eu.' });
  const reply = (await diego.post<PostComment>(`${one}/comments`, { content: 'Ligo já.', comment_id: comment.db_id }))
    .body;
  // Bruno answers a reply, not the first comment. Threads have only one level, so his answer
  // counts as the second reply to "Eu."; the list shows just the first reply, and the route for
  // replies gives both.
  await bruno.post(`${one}/comments`, { content: 'Certo.', comment_id: reply.db_id });
  const { comments } = (await diego.get<PostCommentList>(`${one}/comments`)).body;
  expect(comments).toMatchObject([{ content: 'Eu.', replies_count: 2, replies: [{ content: 'Ligo já.' }] }]);
  expect(
    (await diego.get<PostComment[]>(`${one}/comments/${comment.db_id}/replies`)).body.map(({ content }) => content),
  ).toEqual(['Ligo já.', 'Certo.']);
  // Diego wrote the post, but that gives him no right over Bruno's comment. Ana may delete it as
  // the network's owner, and the replies disappear with it.
  expect((await diego.delete(`${one}/comments/${comment.db_id}`)).status).toBe(403);
  expect((await ana.delete(`${one}/comments/${comment.db_id}`)).status).toBe(200);
  expect((await diego.get<PostCommentList>(`${one}/comments`)).body.comments).toEqual([]);
});

it('lets a post be deleted with its comments, by its author or the owner of the network', async () => {
  const network = path('Imóveis');
  // Each deleter gets a new post by Diego: he deletes it as its author, Ana as the owner. Bruno
  // has only commented and is refused both times.
  for (const deleter of [diego, ana]) {
    const { body: post } = await diego.post<NetworkPost>(`${network}/posts`, { post: { content: 'Engano' } });
    const one = `${network}/post/${post.db_id}`;
    await bruno.post(`${one}/comments`, { content: 'Hein?' });
    expect([(await bruno.delete(one)).status, (await deleter.delete(one)).status]).toEqual([403, 200]);
    expect((await diego.get(`${one}/comments`)).status).toBe(404);
    // The route already answers 404 without the post, so only the records can tell whether
    // comments were left behind.
    expect(commentRecords(server.services).count(keys['Imóveis']!, { post: Number(post.db_id) })).toBe(0);
  }
});

it("accepts a property that isn't shared only in the agency's own feed", async () => {
  const [sold] = propertyRecords(server.services).all(OURS, { status: 'solded' });
  const post = { type: 'property', property: { db_id: String(sold!.db_id) } };
  // In the network, partners couldn't open a sold property, so the post is refused with 409. The
  // agency's own feed has no such limit.
  expect((await ana.post(`${path('Imóveis')}/posts`, { post })).status).toBe(409);
  expect((await ana.post('/posts', { post })).status).toBe(200);
});

it('hides posted properties that partners can no longer open', async () => {
  const [posts, id] = [`${path('Imóveis')}/posts`, theirs('buritis')];
  await diego.post(posts, { post: { type: 'property', property: { db_id: String(id) } } });
  const seenBy = async (client: TestClient): Promise<string | undefined> =>
    (await client.get<NetworkPostList>(posts)).body.posts[0]!.property?.neighborhood;
  expect([await seenBy(ana), await seenBy(diego)]).toEqual(['Buritis', 'Buritis']);
  // The post itself isn't changed. Whether its property is shown depends on the property's status
  // at the time of reading, and Diego's agency goes on seeing its own.
  propertyRecords(server.services).update(THEIRS, id, { status: 'solded' });
  expect([await seenBy(ana), await seenBy(diego)]).toEqual([undefined, 'Buritis']);
  // Later tests look for this property among the available ones, and `theirs` would fail without
  // it.
  propertyRecords(server.services).update(THEIRS, id, { status: 'available' });
});

/**
 * Finds the number of the first available property in a neighborhood, in Diego's agency unless
 * another is given. It throws if there is none, so a test that sells a property affects all later
 * searches for it. The tests above may use this constant because their bodies run only after the
 * whole module has been loaded.
 */
const theirs = (neighborhood: string, agency = THEIRS): number =>
  propertyRecords(server.services).all(agency, {
    neighborhood: neighborhood.toLowerCase(),
    active: true,
    status: 'available',
  })[0]!.db_id;

describe('memberships', () => {
  const latestOf = async (client: TestClient): Promise<string> =>
    (await client.get<NotificationListReply>('/notifications')).body.notifications[0]!.title;
  // With `all`, the user asks for the whole agency, and the answer then has `real_estate` in place
  // of `member`.
  const join = (
    client: TestClient,
    name: string,
    user_id: string,
    all?: boolean,
  ): Promise<{ status: number; body: NetworkMembershipChange }> =>
    client.post(`${path(name)}/members`, { user_id, all });
  const invitations = async (client: TestClient): Promise<string[]> =>
    (await client.get<NetworkInvitationList>('/networks/invitations')).body.invitations.map(
      (one) => `${one.user_id} ${one.network_name.split(' ')[0]}`,
    );

  it('lets users join open networks alone, and administrators with their agency', async () => {
    // Bruno is no administrator, so he can add neither the agency nor a colleague.
    expect((await join(bruno, 'Sítios', 'bruno-nakamura', true)).status).toBe(403);
    expect((await join(bruno, 'Sítios', 'ana-martins')).status).toBe(403);
    expect((await join(bruno, 'Sítios', 'bruno-nakamura')).body).toMatchObject({
      member: { user_id: 'bruno-nakamura', status: 'active' },
    });
    expect([await partIn(bruno, 'Sítios'), await partIn(ana, 'Sítios')]).toEqual(['active', undefined]);
    expect((await join(ana, 'Sítios', 'ana-martins', true)).body).toEqual({
      real_estate: { database: OURS, status: 'active' },
    });
    // Sofia never joined by herself; she belongs to the network only through the agency's
    // membership.
    const sofia = server.as('sofia');
    expect(await partIn(sofia, 'Sítios')).toBe('active');
    // Marcos hasn't accepted his invitation to the agency.
    const members = (await ana.get<Network>(path('Sítios'))).body.members.map((one) => one.user_id);
    expect([members.includes('sofia-camargo'), members.includes('marcos-vidal')]).toEqual([true, false]);
    // When a user leaves, their colleagues stay.
    expect((await sofia.delete(`${path('Sítios')}/member/bruno-nakamura`)).status).toBe(403);
    await sofia.delete(`${path('Sítios')}/member/sofia-camargo`);
    expect([await partIn(sofia, 'Sítios'), await partIn(ana, 'Sítios')]).toEqual([undefined, 'active']);
    // Bruno still has the membership he got alone, so he stays whatever happens to the agency's.
    await ana.delete(`${path('Sítios')}/member/ana-martins`);
    expect([await partIn(ana, 'Sítios'), await partIn(bruno, 'Sítios')]).toEqual([undefined, 'active']);
    // A user who leaves doesn't stay a member through the agency. The owner removes one user, not the whole agency.
    await join(ana, 'Sítios', 'ana-martins', true);
    // Bruno now belongs twice, by himself and through the agency. Leaving has to end both, or he
    // would still be active.
    await bruno.delete(`${path('Sítios')}/member/bruno-nakamura`);
    // Diego works in another agency, so the request has to name the agency of the member he
    // removes.
    await diego.delete(`${path('Sítios')}/member/ana-martins?member_database=${OURS}`);
    expect([await partIn(bruno, 'Sítios'), await partIn(ana, 'Sítios')]).toEqual([undefined, undefined]);
    expect(await partIn(server.as('rafael'), 'Sítios')).toBe('active');
    await join(ana, 'Sítios', 'ana-martins', true);
    // Here Ana leaves by herself, which takes out the agency she added. Rafael is the proof: he
    // stayed when Diego removed Ana, but has no part in the network now.
    await ana.delete(`${path('Sítios')}/member/ana-martins`);
    expect(await partIn(server.as('rafael'), 'Sítios')).toBeUndefined();
  });

  it("needs the acceptance of a private network's owner, and of invited users", async () => {
    // The list mixes two kinds: Diego's request to a network where Ana decides, and an invitation
    // to Ana herself. Her own request to "Alto Padrão Brasil" isn't among them but under the
    // pending networks.
    expect(await invitations(ana)).toEqual(['diego-vale Lançamentos', 'ana-martins Locação']);
    expect((await ana.get<NetworkLists>('/networks')).body.networks_pending?.networks).toMatchObject([
      { name: 'Alto Padrão Brasil' },
    ]);
    const answer = (
      client: TestClient,
      name: string,
      kind: string,
      user_id: string,
      database: string,
    ): Promise<{ status: number; body: NetworkMembershipChange }> =>
      client.post(`${path(name)}/invitation`, { kind, user_id, database });
    // Users can't accept their own requests.
    expect((await answer(diego, 'Lançamentos', 'accept', 'diego-vale', THEIRS)).status).toBe(403);
    expect((await answer(ana, 'Alto', 'accept', 'ana-martins', OURS)).status).toBe(403);
    // Diego already waits as a single user and now asks for his whole agency. Ana's acceptance
    // names the same user and agency, and makes the agency active. The empty list of invitations
    // at the end shows that his single request isn't left over.
    expect((await join(diego, 'Lançamentos', 'diego-vale', true)).body).toEqual({
      real_estate: { database: THEIRS, status: 'pending' },
    });
    expect((await answer(ana, 'Lançamentos', 'accept', 'diego-vale', THEIRS)).body).toEqual({
      real_estate: { database: THEIRS, status: 'active' },
    });
    expect(await active(diego)).toContain('Lançamentos');
    expect((await answer(ana, 'Locação', 'accept', 'ana-martins', OURS)).body).toMatchObject({
      member: { status: 'active' },
    });
    // Users can't accept their own request but may withdraw it. The answer still describes the
    // withdrawn membership as pending; afterwards Ana has no part in the network.
    expect((await answer(ana, 'Alto', 'cancel', 'ana-martins', OURS)).body).toEqual({
      real_estate: { database: OURS, status: 'pending' },
    });
    expect([await partIn(ana, 'Alto'), await invitations(ana)]).toEqual([undefined, []]);
  });

  it('keeps an agency in the network while its removed administrator asks to join again', async () => {
    const other_members = [{ user_id: 'ana-martins', database: OURS }];
    const network = { name: 'Reservada', private: true, other_members };
    keys['Reservada'] = (await diego.post<Network>('/networks', { network })).body.database;
    const answer = (): Promise<unknown> =>
      diego.post(`${path('Reservada')}/invitation`, { kind: 'accept', user_id: 'ana-martins', database: OURS });
    const parts = async (): Promise<unknown[]> => [await partIn(ana, 'Reservada'), await partIn(bruno, 'Reservada')];
    // Ana was invited alone but asks to join with her agency, which takes Diego's acceptance
    // because the network is private.
    await join(ana, 'Reservada', 'ana-martins', true);
    await answer();
    await diego.delete(`${path('Reservada')}/member/ana-martins?member_database=${OURS}`);
    expect(await parts()).toEqual([undefined, 'active']);
    await join(ana, 'Reservada', 'ana-martins', true);
    // The new request must not replace the accepted membership of the agency while it waits, or
    // Bruno and all his colleagues would be shut out because of Ana.
    expect(await parts()).toEqual(['pending', 'active']);
    await answer();
    expect(await parts()).toEqual(['active', 'active']);
    // One membership for Diego and one for Ana's agency. The invitation, the removal and the
    // second request must not leave further ones behind.
    expect(networkRecords(server.services).all(EVERYBODY, { key: keys['Reservada'] })[0]!.memberships).toHaveLength(2);
    // Both sides leave, so this extra network doesn't connect the two agencies in the tests that
    // follow.
    await diego.delete(`${path('Reservada')}/member/diego-vale`);
    await ana.delete(`${path('Reservada')}/member/ana-martins`);
  });

  it('keeps a network whose owner or last member has left, and gives it back to the owner', async () => {
    expect((await bruno.post('/networks', { network: { name: 'Minha rede' } })).body).toEqual({
      message: 'network_not_permitted_create',
    });
    const other_members = [{ user_id: 'diego-vale', database: THEIRS }];
    const { body } = await ana.post<Network>('/networks', {
      network: { name: 'Pátio', private: true, phone: [{ country_code: '+55', number: ' ' }], other_members },
    });
    expect(body).toMatchObject({
      phone: [],
      user_owner_id: 'ana-martins',
      total_members: expect.any(Number) as number,
    });
    keys['Pátio'] = body.database;
    // No members were sent, so `createNetwork` added the whole agency, Bruno included.
    expect(await partIn(bruno, 'Pátio')).toBe('active');
    // Diego was invited, so he is let in at once although the network is private. His post, still
    // there at the end, shows that he could write.
    await join(diego, 'Pátio', 'diego-vale');
    await diego.post(`${path('Pátio')}/posts`, { post: { content: 'Bom dia!' } });
    await ana.delete(`${path('Pátio')}/member/ana-martins`);
    await diego.delete(`${path('Pátio')}/member/diego-vale`);
    // Ana may still open the private network as its owner, without being a member and with nobody
    // left in it.
    expect((await ana.get<Network>(path('Pátio'))).body).toMatchObject({ total_members: 0, member_found: null });
    // The invitation was used up the first time, so Diego now has to ask like anybody else. Ana
    // hears of it although she has left, as she is the one who can accept.
    expect((await join(diego, 'Pátio', 'diego-vale')).body).toMatchObject({ member: { status: 'pending' } });
    expect(await latestOf(ana)).toBe('network_join_requested');
    // The owner doesn't wait for an acceptance, which only she could give.
    expect((await join(ana, 'Pátio', 'ana-martins')).body).toMatchObject({ member: { status: 'active' } });
    expect((await ana.get<Network>(path('Pátio'))).body.user_owner_id).toBe('ana-martins');
    expect((await ana.get<NetworkPostList>(`${path('Pátio')}/posts`)).body.posts).toHaveLength(1);
  });
});

describe('what partners share', () => {
  // Returns the neighborhoods found in one network, in the order of the answer. A network that is
  // missing from the answer counts as having no matches.
  const find = async (client: TestClient, search: SentPropertySearch): Promise<string[]> => {
    const { body } = await client.post<PropertyListResult>('/properties/search?show_network_properties=true', {
      search,
    });
    return (body.networks.find((group) => group.database === keys['Imóveis'])?.properties ?? []).map(
      (property) => property.neighborhood,
    );
  };

  it('hides the owners, and the addresses until a proposal is accepted', async () => {
    const id = theirs('perdizes', OURS);
    const read = async (): Promise<Property> =>
      (await diego.get<Property>(`/property/${id}?namespace=${keys['Imóveis']}&member_database=${OURS}`)).body;
    // The demo records already hold a proposal that Diego's agency has made for this property, so
    // it's pending from the start.
    expect(await read()).toMatchObject({
      address: '',
      latitude: 0,
      owners: [],
      links: [],
      network: { name: 'Serra Azul Imóveis' },
      proposal: { status: 'pending' },
    });
    // The names are compared as a whole list, so any further field that reaches partners makes
    // this fail.
    expect(Object.keys((await read()).fields ?? {}).sort()).toEqual(['additional_values', 'guarantee']);
    const [waiting] = (await ana.get<ProposalLists>(`/proposal/property/${id}`)).body.pending;
    const answer = (client: TestClient, status: string): Promise<{ status: number }> =>
      client.post(`/proposal/property/${id}`, {
        proposal: { db_key: waiting!.db_key, network_group_database: keys['Imóveis'], status },
      });
    // Diego's side made the proposal and can't find it as one to answer. Rafael is in the right
    // agency but may not answer for it; Ana may.
    expect((await answer(diego, 'accepted')).status).toBe(404);
    expect((await answer(server.as('rafael'), 'accepted')).status).toBe(403);
    expect((await answer(ana, 'accepted')).status).toBe(200);
    // Repeating the same answer does no harm, but an accepted proposal can't be refused any more.
    expect([(await answer(ana, 'accepted')).status, (await answer(ana, 'refused')).status]).toEqual([200, 409]);
    // Acceptance opens the address only. The owners stay hidden.
    expect(await read()).toMatchObject({
      address: 'Rua Monte Alegre, 1024',
      owners: [],
      proposal: { status: 'accepted' },
    });
    // After the acceptance there is nothing left to propose for this property.
    expect(
      (
        await diego.post(`/proposal/property/${id}`, {
          proposal: { network_group_database: keys['Imóveis'], message: 'De novo' },
        })
      ).status,
    ).toBe(409);
  });

  it("opens the building of a partner's unit", async () => {
    const { body } = await diego.post<PropertyListResult>('/properties/search?show_network_properties=true', {
      search: { search_field: 'building', search_value: 'Aurora' },
    });
    const shared = body.networks.find((group) => group.database === keys['Imóveis'])!.properties;
    // A shared unit names its building, and Diego opens the building by that number. It hides the
    // same things as a unit: the address and the owners.
    const { building_id } = shared.find((property) => property.building_id)!;
    const building = `/property/${building_id}?namespace=${keys['Imóveis']}&member_database=${OURS}`;
    expect((await diego.get<Property>(building)).body).toMatchObject({ building: true, address: '', owners: [] });
  });

  it('suggests the neighborhoods and types that partners have', async () => {
    const suggested = async (search_value: string): Promise<PropertySuggestions> =>
      (
        await ana.post<PropertySuggestions>('/property/search-suggestion', {
          search: { search_value, database: keys['Imóveis'] },
        })
      ).body;
    // Partners don't see addresses, so none may be suggested to them either.
    expect(await suggested('sion')).toMatchObject({ address: [], neighborhood: ['Sion, Belo Horizonte'] });
    expect((await suggested('')).property_type).toContain('Apartamento');
    expect((await suggested('pinheiros')).neighborhood).toEqual([]);
  });

  it('finds properties only by what partners may see', async () => {
    expect(await find(ana, { search_value: 'sion' })).toEqual(['Sion']);
    // A match would reveal which property lies in this street, although its address is hidden. So
    // neither the general search nor the search by address may find it.
    expect(await find(ana, { search_value: 'Grão Mogol' })).toEqual([]);
    expect(await find(ana, { search_value: 'Grão Mogol', search_field: 'address' })).toEqual([]);
    // A `max` of 0 means no upper limit; taken as a number, no value could be at least 2,000,000
    // and at most 0. The highest price comes first.
    expect(
      await find(ana, { interest: 'buy', order: 'max_value', fields: { sale_value: { min: 2_000_000, max: 0 } } }),
    ).toEqual(['Belvedere', 'Pampulha', 'Vila da Serra']);
    // Asking for sold properties doesn't widen what partners share.
    expect(await find(ana, { fields: { status: 'solded' } })).toEqual([]);
  });

  it('pages through a network without skipping or repeating properties', async () => {
    const seen: Property[] = [];
    let cursor = '';
    do {
      const { body } = await diego.get<PropertyListResult>(`/properties?namespace=${keys['Imóveis']}&cursor=${cursor}`);
      seen.push(...body.properties);
      cursor = body.cursor;
      // The count must stay that of the first page, however far the cursor has moved.
      expect(body.count).toBe(
        (await diego.get<PropertyListResult>(`/properties?namespace=${keys['Imóveis']}`)).body.count,
      );
    } while (cursor);
    const offered = propertyRecords(server.services).count(OURS, {
      active: true,
      building: false,
      status: 'available',
    });
    // The first number shows that no property was skipped, the number of different ones that none
    // was repeated.
    expect([seen.length, new Set(seen.map((property) => property.db_id)).size]).toEqual([offered, offered]);
    // The dates are compared over all pages together, so a wrong order where two pages meet would
    // show as well.
    expect(seen.map((property) => property.created_at)).toEqual(
      seen
        .map((property) => property.created_at)
        .sort()
        .reverse(),
    );
  });

  it('shows the deals of open stages without their contacts', () => {
    // These functions are called directly. The first argument is the agency that asks, the second
    // the network or partner it asks through.
    const { read, groups } = networkDeals.get(server.services)!;
    const deals = dealRecords(server.services).all(OURS, { status: 'in progress' });
    // The `item` of such a proposal is the number of a deal, here one of Ana's agency.
    const [shared] = proposalRecords(server.services).all(EVERYBODY, { kind: 'deal' });
    expect(read(THEIRS, keys['Imóveis']!, String(shared!.item))).toMatchObject({
      deal: { contact: { name: '' }, proposal: { status: 'pending' } },
      contact: null,
    });
    const { title, stage, profile, number, contact_id } = dealRecords(server.services).get(OURS, shared!.item)!;
    const [first, last] = contactRecords(server.services).get(OURS, contact_id!)!.name.split(' ');
    const { type, neighborhoods } = profile[0]!;
    // Partners read a deal's own title only if it doesn't name the contact. A title with the first
    // name gives way to the first wish, as type and neighborhood; without any wish, the deal's
    // number has to do. The last name in capitals and parentheses shows that neither case nor
    // punctuation hides a name.
    for (const [named, wishes, told] of [
      ['Casa de praia', profile, 'Casa de praia'],
      [`Contato de ${first}`, profile, `${type} em ${neighborhoods[0]}`],
      [`Apto (${last!.toUpperCase()})`, [], `Negócio ${number}`],
    ] as const) {
      dealRecords(server.services).update(OURS, shared!.item, { title: named, profile: [...wishes] });
      expect(read(THEIRS, keys['Imóveis']!, String(shared!.item))!.deal.title).toBe(told);
    }
    // The next test finds its deal by the title, so the demo values are put back.
    dealRecords(server.services).update(OURS, shared!.item, { title, profile });
    // This deal is in progress too, but in another stage. The status alone doesn't make a deal
    // visible to partners.
    const closed = deals.find((deal) => deal.stage !== stage)!;
    expect(read(THEIRS, keys['Imóveis']!, String(closed.db_id))).toBeUndefined();
    // Here the deal is asked for by the key of Ana's agency, from an agency that isn't its
    // partner.
    expect(read('porto-servicos', OURS, String(shared!.item))).toBeUndefined();
    const found = groups(THEIRS, (agency) => dealRecords(server.services).all(agency, { status: 'in progress' })).find(
      (group) => group.database === keys['Imóveis'],
    );
    expect(found!.deals.map((deal) => deal.db_id)).toContain(String(shared!.item));
    expect(found!.deals.map((deal) => deal.db_id)).not.toContain(String(closed.db_id));
  });

  it("matches deals with partners' properties, and properties with partners' deals", async () => {
    // The deal needs more than one wish, so that matching by the last one shows that `profile_id`
    // is respected.
    const deal = dealRecords(server.services)
      .all(OURS)
      .find((one) => one.title === 'Primeiro apartamento' && one.profile.length > 1)!;
    const home = String(theirs('sion'));
    const match = `/deal/${deal.db_id}/properties-match?profile_id=${deal.profile.at(-1)!.db_id}`;
    const { networks } = (await ana.get<PropertiesMatchResult>(match)).body;
    expect(networks.flatMap((group) => group.properties.map((property) => String(property.db_id)))).toContain(home);
    // With a `namespace`, the matches of that one network come as a plain page in `properties`,
    // and the groups stay empty.
    const { body: page } = await ana.get<PropertiesMatchResult>(
      `${match}&namespace=${encodeURIComponent(keys['Imóveis']!)}`,
    );
    expect([page.count_total, page.networks]).toEqual([page.properties.length, []]);

    // The other direction: starting from the property found above, Diego has to find the same
    // deal.
    const wanted = (await diego.get<DealsMatchResult>(`/deals/matching?interest=buy&property_id=${home}`)).body
      .networks;
    expect(wanted.flatMap((group) => group.deals.map((one) => one.db_id))).toContain(String(deal.db_id));
    const shared = `/deal/${deal.db_id}?database=${encodeURIComponent(wanted[0]!.database)}`;
    expect(await diego.get(shared)).toMatchObject({
      status: 200,
      body: { deal: { title: deal.title }, contact: null },
    });
    // The same user is refused when she works in another agency, because sharing depends on the
    // agency.
    expect((await server.as('ana', 'porto-servicos').get(shared)).status).toBe(404);
  });

  it('accepts proposals only from members, and only on shared items', async () => {
    const propose = async (client: TestClient, id: number, network = keys['Imóveis']): Promise<number> =>
      (await client.post(`/proposal/property/${id}`, { proposal: { network_group_database: network, message: 'Oi' } }))
        .status;
    // Buritis belongs to a partner. In "Sítios" Ana isn't a member, and Perdizes is her own
    // agency's property, so there is no partner to propose to.
    expect(await propose(ana, theirs('buritis'))).toBe(200);
    expect(await propose(ana, theirs('buritis'), keys['Sítios'])).toBe(403);
    expect(await propose(ana, theirs('perdizes', OURS))).toBe(404);
    expect(
      (await diego.get<ProposalLists>('/proposal/property/')).body.pending.map(
        ({ property }) => property?.neighborhood,
      ),
    ).toContain('Buritis');
    // The key of one partner's property may be the code of another partner's.
    const [records, networks] = [propertyRecords(server.services), networkRecords(server.services)];
    const [network] = networks.all(EVERYBODY, { key: keys['Imóveis']! });
    const { memberships } = network!;
    const third = { ...memberships[0]!, database: 'porto-servicos' };
    // The third agency is put first, so a search that goes through the members in order would meet
    // its property before Diego's.
    networks.update(EVERYBODY, network!.db_id, { memberships: [third, ...memberships] });
    const wanted = theirs('sion');
    // The copy has the number of Diego's property as its code. The proposal must still go to the
    // property with that number, and to its owner alone.
    const other = records.insert('porto-servicos', { ...records.get(THEIRS, wanted)!, code: String(wanted) });
    expect(await propose(ana, wanted)).toBe(200);
    expect(proposalRecords(server.services).all(EVERYBODY, { item: wanted })).toMatchObject([{ owner: THEIRS }]);
    // The agency and its copy are taken out again, or later tests would find a third partner.
    records.remove('porto-servicos', other.db_id);
    networks.update(EVERYBODY, network!.db_id, { memberships });
  });

  it('stores the message of each colleague who proposes, and answers all of them as long as the item is shared', async () => {
    const [sold, home] = [theirs('pampulha'), theirs('vila da serra')];
    const proposal = (message: string): object => ({
      proposal: { network_group_database: keys['Imóveis'], message },
    });
    const waiting = async (id: number): Promise<NetworkProposal[]> =>
      (await diego.get<ProposalLists>(`/proposal/property/${id}`)).body.pending;
    const accept = async (id: number): Promise<number> => {
      // The default keeps this from throwing if nothing waits; the status of the answer then shows
      // the failure.
      const [{ db_key } = { db_key: '' }] = await waiting(id);
      return (await diego.post(`/proposal/property/${id}`, { proposal: { db_key, status: 'accepted' } })).status;
    };
    for (const id of [sold, home]) {
      await ana.post(`/proposal/property/${id}`, proposal('Para a Helena'));
      await bruno.post(`/proposal/property/${id}`, proposal('Para o Marcos'));
    }
    // Both proposals come from one agency for the same property, but each keeps its own author and
    // message.
    expect((await waiting(home)).map(({ user, message }) => `${user.email}: ${message}`).sort()).toEqual([
      'ana@kavori.local: Para a Helena',
      'bruno@kavori.local: Para o Marcos',
    ]);
    propertyRecords(server.services).update(THEIRS, sold, { status: 'solded' });
    // The first property was sold after the proposals were made, so accepting them is too late and
    // gives 410.
    expect([await accept(sold), await accept(home)]).toEqual([410, 200]);
    // Only one proposal was accepted by its key, yet none waits any more: the answer holds for all
    // colleagues, and Bruno is notified too.
    expect(await waiting(home)).toEqual([]);
    const { body } = await bruno.get<{ notifications: { title: string }[] }>('/notifications');
    expect(body.notifications[0]).toMatchObject({ title: 'partnership_accepted' });
  });
});

it('writes demo records that refer to existing ones', async () => {
  const { services } = server;
  // A post without a property is fine; one with a number must lead to an existing record of the
  // agency that posted it.
  const known = (agency: string, id: number | null): boolean =>
    id === null || !!propertyRecords(services).get(agency, id);
  // Posts are stored by feed, which is either an agency's own or that of a network, so both kinds
  // of keys are gone through.
  const feeds = [
    OURS,
    ...networkRecords(services)
      .all(EVERYBODY)
      .map((network) => network.database),
  ];
  for (const feed of feeds) {
    for (const post of postRecords(services).all(feed)) expect(known(post.agency, post.property_id)).toBe(true);
    for (const comment of commentRecords(services).all(feed))
      expect(postRecords(services).get(feed, comment.post)).toBeTruthy();
  }
  const sent = contactRecords(services).page(OURS, { search: 'Juliana Rezende' }).rows[0]!;
  expect((await ana.get(`/person/${sent.db_id}`)).body).toMatchObject({
    network: { name: 'Vale Grande Imóveis', status: 'active' },
  });
  // An `item` is a number within the records of the agency that owns it, and `kind` tells which
  // records to look in.
  for (const { kind, item, owner } of proposalRecords(services).all(EVERYBODY))
    expect(
      kind === 'deal' ? dealRecords(services).get(owner, item) : propertyRecords(services).get(owner, item),
    ).toBeTruthy();
});
