/*
 * Tests histories, revisions and user logs through requests to a real test server, with direct
 * access to its stores where a state must be prepared or checked. Two users take part: `ana`, who
 * makes most changes, and `bruno`, whose rules some tests narrow for a while. The server and its
 * data are shared by all tests and are not reset between them. Each test that changes rules must
 * therefore put them back, and checks look at the newest entries or at relative counts instead of
 * exact totals.
 */
import type { UserRules } from '#core/user/user-rules';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import { pipelineGroups } from '#local/deals/pipelines/pipeline-records';
import { reserveRecords } from '#local/deals/reserves/reserve-records';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { reportRecords } from '#local/reports/report-records';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { NotificationListReply } from '#notifications/notification';
import type { Revision, RevisionRestoreResult, Revisions } from '#timeline/revision';
import type { Timeline } from '#timeline/timeline-item';
import type { UserLogs } from '#timeline/user-log';
import texts from '../../src/timeline/texts.pt.json' with { type: 'json' };
import { tellAssociation, tellOfContact } from './contact-events.ts';
import { type HistoryEntry, historyRecords, linkTo, tellHistory } from './history.ts';
import { changedFields, keepRevision } from './revisions.ts';

const AGENCY = 'serra-azul';
/**
 * Wide enough for every revision made here. `DESC` puts the newest revision first, which the tests
 * rely on when they take index 0 or the last element.
 */
const range = 'start_at=2020-1-1&end_at=2099-12-31&order_date=DESC';
let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
/**
 * Read once at the start, so it keeps the state of the contact from before the tests.
 */
let andre: StoredContact;
beforeAll(async () => {
  // Must finish before the clients and the contact can be set, since both come from the running
  // server.
  server = await startTestServer();
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
  andre = contactRecords(server.services)
    .all(AGENCY)
    .find((contact) => contact.name === 'André Kawasaki')!;
});
afterAll(() => server.close());

/**
 * The query is appended to an address that already has parameters, so it must begin with `&`.
 */
const timeline = async (query = '', client = ana): Promise<Timeline> =>
  (await client.get<Timeline>(`/timeline?parent_id=${andre.db_id}&parent_type=person&filter=all${query}`)).body;
/**
 * Fields in `more` replace the defaults, as they are spread last. They land inside `timeline`,
 * including `_id`.
 */
const note = (content: string, more: object = {}): object => ({
  timeline: {
    parent_id: String(andre.db_id),
    parent_type: 'person',
    links_timeline: [],
    type: 'note',
    content,
    users_mentioned: [],
    ...more,
  },
});

it('returns the pages of a history, the latest entries first, with planned ones only on the first page', async () => {
  const person = { type: 'person', db_id: andre.db_id } as const;
  // With 30 entries on a page, 70 need at least three pages. Seconds repeat after 60, so entries 5
  // and 65 both have the time `00:00:05`, and the paging has to cope with equal times.
  for (let i = 0; i < 70; i++)
    tellHistory(server.services, AGENCY, {
      of: [[person.type, person.db_id]],
      type: 'system',
      details: { title: 'x' },
      at: `2025-01-01T00:00:${String(i % 60).padStart(2, '0')}.000Z`,
    });
  const first = await timeline();
  const all = [...first.timeline_items.history];
  // An empty cursor marks the last page and ends the loop. The first page is already in `all`, so
  // the loop starts with the second.
  for (let { cursor } = first; cursor;) {
    const next = await timeline(`&cursor=${cursor}`);
    expect(next.timeline_items.future).toEqual([]);
    all.push(...next.timeline_items.history);
    ({ cursor } = next);
  }
  // A page that overlapped the one before would repeat an id and make the set smaller than the
  // list.
  expect(new Set(all.map((entry) => entry.db_id)).size).toBe(all.length);
  // More than the 70 entries told above, so the contact's other entries must have been read, too.
  expect(all.length).toBeGreaterThan(75);
  // The times are ISO texts of one format, so sorting them as text also sorts them by time.
  expect(all.map((entry) => entry.created_at)).toEqual(
    all
      .map((entry) => entry.created_at)
      .sort()
      .reverse(),
  );
  expect(first.timeline_items.future.length).toBeGreaterThan(0);
  expect((await timeline('')).timeline_items.history.every((entry) => entry.type)).toBe(true);
});

it('stores a repeated note once, removes its markup, and notifies mentioned users', async () => {
  // Covers three cases: an allowed tag with an attribute, which keeps only the tag; a tag that is
  // removed; and escaped markup, which is plain text and must stay escaped.
  const content = 'Oi @user:bruno-nakamura<br class="x">veja <img src=x onerror=alert(1)>isto &lt;b&gt;';
  const users_mentioned = [{ name: 'Bruno Nakamura', db_id: 'bruno-nakamura', nickname: 'bruno.nakamura' }];
  // The `_id` lets the server recognize the second request as a repetition.
  const sent = note(content, { users_mentioned, _id: 'device-1' });
  const { body } = await ana.post<{ db_id: number }>('/timeline', sent);
  // The same reply means the same `db_id`, so no second note was made.
  expect((await ana.post<{ db_id: number }>('/timeline', sent)).body).toEqual(body);
  const [latest] = (await timeline()).timeline_items.history;
  // The `_id` comes back as it was sent, because Ana reads her own note.
  expect(latest).toMatchObject({ db_id: String(body.db_id), _id: 'device-1', created_by: { name: 'Ana Martins' } });
  expect(latest!.details).toMatchObject({
    content: 'Oi @user:bruno-nakamura<br>veja isto &lt;b&gt;',
    db_key: String(body.db_id),
  });
  // The mention leads to the contact whose history holds the note, not to the note itself.
  const [told] = (await bruno.get<NotificationListReply>('/notifications')).body.notifications;
  expect(told).toMatchObject({
    title: 'note_mentions_you',
    action: 'open_contact',
    link: { type: 'Person', code: andre.code },
  });

  // Bruno may read the contact and not change it.
  expect((await bruno.post(`/timeline/${body.db_id}`, note('x'))).status).toBe(403);
  expect((await bruno.delete(`/timeline/${body.db_id}`)).status).toBe(403);
  // The refusals above concern a note by someone else. Here the same user changes and deletes a
  // note of his own, with the same rights on the contact.
  const own = (await bruno.post<{ db_id: number }>('/timeline', note('Minha'))).body.db_id;
  expect((await bruno.post(`/timeline/${own}`, note('Outra'))).status).toBe(200);
  expect((await bruno.delete(`/timeline/${own}`)).status).toBe(200);
  // A planned activity is no note to delete here. The reply is 400 and not 403, as the request
  // doesn't fit the entry, whoever sends it.
  expect((await ana.delete(`/timeline/${(await timeline()).timeline_items.future[0]!.db_id}`)).status).toBe(400);
});

it('keeps the deal of a note that is changed by a user who may not open the deal', async () => {
  const { db_id, title } = dealRecords(server.services).all(AGENCY, { user: 'bruno-nakamura' })[0]!;
  // A copy of the rules, so that they can be put back after the second request.
  const rules = { ...server.services.documents.get<object>('rules', `${AGENCY}:bruno-nakamura`) };
  const links_timeline = [{ link_id: String(db_id), title, type: 'Deal' }];
  const { body } = await bruno.post<{ db_id: number }>('/timeline', note('Minha', { links_timeline }));
  // The deal rules are emptied only after the note exists, so the first request can still link the
  // deal.
  server.services.documents.set('rules', `${AGENCY}:bruno-nakamura`, { ...rules, deal: {} });
  await bruno.post(`/timeline/${body.db_id}`, note('Outra', { links_timeline }));
  // Later tests use the same user and expect his normal rules.
  server.services.documents.set('rules', `${AGENCY}:bruno-nakamura`, rules);
  // Reads the store and not the timeline, so the check concerns what was kept and not what a view
  // shows.
  expect(historyRecords(server.services).get(AGENCY, body.db_id)!.links).toMatchObject({ link_id: String(db_id) });
});

it('filters a history by type and by deal', async () => {
  // The deal must belong to the contact whose history is read, so that one note can appear under
  // both.
  const deal = dealRecords(server.services).all(AGENCY, { contact: andre.db_id })[0]!;
  // The title `x` is deliberately wrong for the deal: the reply below must have the deal's real
  // title.
  const link = { type: 'Deal', link_id: String(deal.db_id), title: 'x' };
  await ana.post('/timeline', note('Do negócio', { links_timeline: [link] }));
  const types = async (query: string): Promise<string[]> => [
    ...new Set((await timeline(query)).timeline_items.history.map((entry) => entry.type)),
  ];
  expect(await types('&filter=note')).toEqual(expect.arrayContaining(['note']));
  // Asks for the type and the deal together. The result must satisfy both, which the check of
  // every entry below confirms.
  const { timeline_items } = (
    await ana.get<Timeline>(`/timeline?parent_id=${andre.db_id}&parent_type=person&filter=note&deal_id=${deal.db_id}`)
  ).body;
  expect(timeline_items.history[0]!.links).toEqual({ ...link, title: deal.title });
  expect(timeline_items.history.every((entry) => entry.type === 'note' && entry.links?.link_id === link.link_id)).toBe(
    true,
  );
  // A revision has no history. The reply is an empty list and not an error.
  expect(
    (await ana.get<Timeline>(`/timeline?parent_id=1&parent_type=revision&filter=all`)).body.timeline_items.history,
  ).toEqual([]);
});

it('hides contacts that the user may not see in the histories of properties', async () => {
  const [home] = propertyRecords(server.services).all(AGENCY);
  // A lead managed by Ana, which Bruno may not see.
  const lead = contactRecords(server.services).all(AGENCY, { type: 'lead', manager: 'ana-martins' })[0]!;
  const links = { type: 'lead', link_id: String(lead.db_id), link_code: lead.code, title: lead.name };
  // The entry has no author, so it is nobody's own and the exception for one's own entries doesn't
  // apply.
  tellHistory(server.services, AGENCY, {
    of: [['property', home!.db_id]],
    type: 'whatsapp_message',
    details: { whatsapp_number: '(11) 98114-2050' },
    links,
  });
  // `message` is a filter for several types, among them `whatsapp_message`. The entry just told is
  // the newest and comes first.
  const [seen] = (await bruno.get<Timeline>(`/timeline?parent_id=${home!.db_id}&parent_type=property&filter=message`))
    .body.timeline_items.history;
  expect(seen).toMatchObject({ links: { title: '...' }, details: { whatsapp_number: '(11)...50' } });
  // The hidden title alone would not be enough, since an id would still tell which contact it is.
  expect(seen!.links).not.toHaveProperty('link_id');
});

it('hides deals and addresses that the user may not see', async () => {
  // The links are searched as text, so Bruno's name rules a property out wherever it stands in
  // them.
  const home = propertyRecords(server.services)
    .all(AGENCY)
    .find(({ address, links }) => address && !JSON.stringify(links).includes('bruno-nakamura'))!;
  // An activity holds its address as a pair of code and street. The entry after it holds them in
  // two fields, which the view handles separately.
  tellHistory(server.services, AGENCY, {
    of: [['person', andre.db_id]],
    type: 'task',
    details: { calendar_id: 'x', initial_date: '2026-03-05T12:00:00Z', address: [home.code, home.address] },
  });
  // The `database` must be that of the agency, or the view would leave the address unchanged.
  tellHistory(server.services, AGENCY, {
    of: [['person', andre.db_id]],
    type: 'lead',
    details: { property_code: home.code, property_address: home.address, database: AGENCY },
  });
  const deal = dealRecords(server.services).all(AGENCY, { contact: andre.db_id })[0]!;
  // Ana writes the note, because Bruno would see the deal in a note of his own.
  await ana.post(
    '/timeline',
    note('x', { links_timeline: [{ type: 'Deal', link_id: String(deal.db_id), title: 'x' }] }),
  );
  // Reads planned and past entries as one text, so a title or address is found in whatever field
  // it appears.
  const told = async (): Promise<string> => JSON.stringify((await timeline('', bruno)).timeline_items);
  const rules = server.services.documents.get<object>('rules', `${AGENCY}:bruno-nakamura`)!;
  // Both must be visible first. Otherwise their absence after the change of rules would prove
  // nothing.
  expect(await told()).toContain(deal.title);
  expect(await told()).toContain(home.address);
  server.services.documents.set('rules', `${AGENCY}:bruno-nakamura`, {
    ...rules,
    deal: {},
    property: { hide_property_address: true },
  });
  expect(await told()).not.toContain(deal.title);
  expect(await told()).not.toContain(home.address);
  // Puts the rules back for the tests that follow.
  server.services.documents.set('rules', `${AGENCY}:bruno-nakamura`, rules);
});

it('tells neither whose home it is nor what a lease costs to users who may not know it', async () => {
  // Needs an address and an owner, and no link to Bruno. Each entry below tells of this one
  // property.
  const { services } = server;
  const home = propertyRecords(services)
    .all(AGENCY)
    .find(({ address, owners, links }) => address && owners[0] && !JSON.stringify(links).includes('bruno-nakamura'))!;
  const owner = contactRecords(services).get(AGENCY, home.owners[0]!.id)!;
  // An empty address isn't a word to hide.
  contactRecords(services).update(AGENCY, owner.db_id, { values: { ...owner.values, email: [''] } });
  // The name and the address stand in the middle of a free text, where only a search for the words
  // can find them.
  const sell = { title: 'document_signed', document_name: `Autorização de ${owner.name} – ${home.address}` };
  // A deal of Bruno's own, for the case in which the client is known to him anyway.
  const ownDeal = dealRecords(services).all(AGENCY, { user: 'bruno-nakamura' })[0]!;
  const [atHome, ofOwner]: HistoryEntry['of'] = [
    ['property', home.db_id],
    [owner.type, owner.db_id],
  ];
  const tell = (entry: HistoryEntry): number => tellHistory(services, AGENCY, entry).db_id;
  const activity = { initial_date: '2026-03-05T12:00:00Z', calendar_id: 'x' };
  // Each entry covers another way to give something away: a free text, a link to the owner, an
  // address beside an owner, the same text with the user's own deal, and an amount. None has an
  // author, so none is exempt as Bruno's own.
  const ids = {
    document: tell({ of: [atHome!, ofOwner!], type: 'document', details: sell }),
    visited: tell({ of: [atHome!], type: 'property_visit', details: activity, links: linkTo(owner) }),
    task: tell({
      of: [atHome!, ofOwner!],
      type: 'task',
      details: { ...activity, address: [home.code, home.address] },
    }),
    deal: tell({ of: [atHome!, ofOwner!, ['deal', ownDeal.db_id]], type: 'document', details: sell }),
    rent: tell({
      of: [atHome!],
      type: 'system',
      details: { title: 'lease_readjusted', content: 'IGP-M: R$ 9.700,00 → R$ 10.202,46' },
    }),
  };
  // Reads each entry by its id, so the result doesn't depend on pages or on other entries. The
  // values are JSON texts under the names used in `ids`.
  const told = async (): Promise<Record<string, string>> => {
    const items = Object.entries(ids).map(async ([name, id]) => [
      name,
      JSON.stringify((await bruno.get(`/timeline/${id}`)).body),
    ]);
    return Object.fromEntries(await Promise.all(items)) as Record<string, string>;
  };
  const rules = services.documents.get<UserRules>('rules', `${AGENCY}:bruno-nakamura`)!;
  // First the rules that show everything, to prove that the entries contain what is later hidden.
  services.documents.set('rules', `${AGENCY}:bruno-nakamura`, {
    ...rules,
    lease: { ...rules.lease, lease_management: 'read' },
    property: { ...rules.property, hide_property_owner: false },
  });
  expect(await told()).toMatchObject({
    document: expect.stringContaining(home.address),
    visited: expect.stringContaining(owner.name),
    task: expect.stringContaining(home.code),
    rent: expect.stringContaining('9.700,00'),
  });
  // Now the owner is hidden and the right to leases is gone. The entries stay the same, so only
  // the view can make the difference.
  services.documents.set('rules', `${AGENCY}:bruno-nakamura`, {
    ...rules,
    lease: {},
    property: { ...rules.property, hide_property_owner: true },
  });
  // The entry with Bruno's own deal is taken out, as it may still name the owner and the address.
  const { deal, ...others } = await told();
  // The texts are encoded as JSON a second time here, so a quotation mark inside them is preceded
  // by a backslash. The word `\"address` therefore finds the field itself, which must be gone and
  // not just empty.
  for (const word of [home.address, owner.name, '\\"address', '9.700,00'])
    expect(JSON.stringify(others)).not.toContain(word);
  // Both words are replaced in place, and the rest of the text stays readable.
  expect(others['document']).toContain('"Autorização de ... – ..."');
  // The same text as in `document`, complete because of the additional place of the deal.
  expect(deal).toContain(`${owner.name} – ${home.address}`);
  services.documents.set('rules', `${AGENCY}:bruno-nakamura`, rules);
});

it('finds the changed fields', () => {
  const before = { title: 'a', values: { x: 1, y: [1] }, updated_at: '1', tags: ['a'] };
  // Fields inside `values` are named without their parent: `x` changed and `z` is new. The lists
  // `y` and `tags` are equal by content, and the changed `updated_at` doesn't count.
  expect(changedFields(before, { ...before, values: { x: 2, y: [1], z: 0 }, updated_at: '2', tags: ['a'] })).toEqual([
    'x',
    'z',
  ]);
});

it('stores the states of a property and restores an earlier one', async () => {
  const [home] = propertyRecords(server.services).all(AGENCY, { status: 'available', active: true, building: false });
  const id = home!.db_id;
  // Two changes make two revisions. The second sends the same description again, so only the
  // address may count as changed in it.
  await ana.post(`/property/${id}`, { property: { description: 'Engano' } });
  await ana.post(`/property/${id}`, { property: { description: 'Engano', address: 'Rua Errada' } });
  // The code is surrounded by encoded spaces, and the search must find it all the same.
  const list = async (query = ''): Promise<Revision[]> =>
    (await ana.get<Revisions>(`/revision/property?${range}&code=%20${home!.code}%20${query}`)).body.revisions;
  const [latest, ...others] = await list();
  expect(latest).toMatchObject({
    action: 'updated',
    changed: ['address'],
    details: { user: 'Ana Martins', code: home!.code, address: `Rua Errada, ${home!.address_complement}` },
  });
  // No revision matches both filters, which gives an empty list.
  expect(await list('&user_id=bruno-nakamura&action=deleted')).toEqual([]);
  // The last of a descending list is the oldest state, from before both changes.
  const first = others.at(-1)!;
  // A single revision shows the address alone, while the list above joined it with its complement.
  expect((await ana.get<Revision>(`/revision/property/${first.revision_key}`)).body.details).toMatchObject({
    db_id: String(id),
    address: home!.address,
  });
  const restored = await ana.post<RevisionRestoreResult>(`/revision/property/${first.revision_key}`);
  expect(restored.body).toEqual({ type: 'property', details: { code: home!.code } });
  // Both fields are back, though they were changed in two steps.
  expect(propertyRecords(server.services).get(AGENCY, id)).toMatchObject({
    address: home!.address,
    description: home!.description,
  });
  expect((await bruno.get(`/revision/property?${range}`)).status).toBe(403);
  // The key is valid, but for a property. Under another kind it isn't found.
  expect((await ana.get(`/revision/deal/${first.revision_key}`)).status).toBe(404);
});

it("restores a building with its name in all units, and keeps a property's later status", async () => {
  const records = propertyRecords(server.services);
  // The code is read at the time of the call. The last revision is the oldest, because `range`
  // sorts in descending order.
  const restoreOldest = async (id: number): Promise<void> => {
    const { code } = records.get(AGENCY, id)!;
    const { revisions } = (await ana.get<Revisions>(`/revision/property?${range}&code=${code}`)).body;
    expect((await ana.post(`/revision/property/${revisions.at(-1)!.revision_key}`)).status).toBe(200);
  };
  // A building without a name would make the comparison of names at the end meaningless.
  const building = records.all(AGENCY, { building: true }).find(({ building_name }) => building_name)!;
  const units = (): StoredProperty[] => records.all(AGENCY, { building_id: building.db_id });
  // Counted before the change, to show later that no unit was left out.
  const count = units().length;
  await ana.post(`/property/${building.db_id}`, { property: { building_name: 'Outro nome' } });
  // A set with one element means that all units took the new name from their building.
  expect(new Set(units().map((unit) => unit.building_name))).toEqual(new Set(['Outro nome']));
  await restoreOldest(building.db_id);
  expect(units().filter((unit) => unit.building_name === building.building_name)).toHaveLength(count);

  const home = records.all(AGENCY, { status: 'available', active: true, vacation: true })[0]!;
  await ana.post(`/property/${home.db_id}`, { property: { description: 'Engano' } });
  const stay = { initial_date: '2031-01-02T14:00:00.000Z', final_date: '2031-01-05T12:00:00.000Z' };
  // Written straight to the store, after the state that will be restored. The booking must
  // survive, as the older state doesn't know it.
  records.update(AGENCY, home.db_id, { property_calendar: [stay] });
  await restoreOldest(home.db_id);
  // The description comes from the old state, while the later booking stays. The cover photo must
  // also be the same as before.
  expect(records.get(AGENCY, home.db_id)).toMatchObject({
    description: home.description,
    property_calendar: expect.arrayContaining([stay]) as [],
    cover_photo: { db_id: home.cover_photo!.db_id },
  });
});

it('restores a deal only after its contact, both with their old keys', async () => {
  const { services } = server;
  const contacts = contactRecords(services);
  // Drops the id and the code, so the store gives the copy new ones.
  const { db_id: _id, code: _code, ...like } = andre;
  const contact = contacts.insert(AGENCY, { ...like, name: 'Some Depois', values: {} });
  const { db_id: id } = (
    await ana.post<{ db_id: string }>('/deals', {
      deal: { title: 'Some também', value: 10, contact_id: contact.db_id },
    })
  ).body;
  // The deal goes first and the contact second, so restoring has to happen in the opposite order.
  await ana.delete(`/deal/${id}`);
  contacts.remove(AGENCY, contact.db_id);
  // The store was changed directly, so the deletion must be told separately. With `before` and no
  // `after`, it becomes a revision with the action `deleted`.
  tellOfContact(services, AGENCY, { before: contact, by: 'ana-martins' });

  const latest = async (kind: string): Promise<string> =>
    (await ana.get<Revisions>(`/revision/${kind}?${range}&action=deleted`)).body.revisions[0]!.revision_key;
  // Both keys are read before anything is restored, while the newest deletion of each kind is the
  // one made above.
  const [ofDeal, ofContact] = [await latest('deal'), await latest('contact')];
  // The deal refers to a contact that doesn't exist at this point, so the request is answered with
  // a message and restores nothing.
  expect((await ana.post<{ message: string }>(`/revision/deal/${ofDeal}`)).body.message).toBe(
    'it is necessary to restore contact first.',
  );
  expect((await ana.post<RevisionRestoreResult>(`/revision/contact/${ofContact}`)).body.details).toEqual({
    type: 'person',
    code: contact.code,
  });
  expect((await ana.post<RevisionRestoreResult>(`/revision/deal/${ofDeal}`)).body.details).toEqual({ db_key: id });
  // The deal is found under its old id and refers to the old id of the contact, so the connection
  // holds again.
  expect(dealRecords(services).get(AGENCY, id)).toMatchObject({ title: 'Some também', contact_id: contact.db_id });
  // The search must find the contact again, and exactly once.
  const found = (
    await ana.get<{ contacts: { name: string }[] }>('/contacts/search?search_type=name&search_text=Some%20Depois')
  ).body.contacts;
  expect(found.map((one) => one.name)).toEqual(['Some Depois']);
});

it('keeps a booked commission when an older state of its deal is restored', async () => {
  const records = dealRecords(server.services);
  // Only won deals whose commissions all have a transaction. The check of the length is needed,
  // because `every` is true for an empty list.
  const booked = (): StoredDeal[] =>
    records
      .all(AGENCY, { status: 'win' })
      .filter((deal) => deal.commissions.length && deal.commissions.every((one) => one.has_transaction));
  const [deal] = booked();
  // An invented older state in which nothing was booked: each commission has the value 1 and no
  // transaction.
  const before = {
    ...deal!,
    commissions: deal!.commissions.map((one) => ({ ...one, value: 1, has_transaction: false })),
    last_entry: 0,
  };
  // Writes only the revision. The deal in the store keeps its commissions.
  keepRevision(server.services, AGENCY, { kind: 'deal', id: deal!.db_id, before, after: deal, by: 'ana-martins' });
  // The search takes the full code of group and number, while the details of a revision hold just
  // the number.
  const fullCode = `${pipelineGroups(server.services).get(AGENCY, deal!.group)!.description_key}-${deal!.number}`;
  // Ascending order here, so `find` below returns the oldest revision with the title of this deal.
  const { revisions } = (await ana.get<Revisions>(`/revision/deal?${range.replace('DESC', 'ASC')}&code=${fullCode}`))
    .body;
  expect(revisions.every(({ details }) => details['code'] === String(deal!.number))).toBe(true);
  const first = revisions.find((one) => one.details['name'] === deal!.title)!;
  await ana.post(`/revision/deal/${first.revision_key}`);
  // Read again from the store, to compare with the deal as it was before the restoration.
  const { commissions, last_entry } = records.get(AGENCY, deal!.db_id)!;
  expect({ commissions, last_entry }).toEqual({ commissions: deal!.commissions, last_entry: deal!.last_entry });
});

it('does not change whether a property is taken when an older state is restored', async () => {
  const records = propertyRecords(server.services);
  // Despite its name, `before` is the state that the revision ends with and that gets restored.
  // The newest revision comes first, so index 0 is the one just kept.
  const restored = async (home: StoredProperty, then: Partial<StoredProperty>): Promise<StoredProperty> => {
    const before = { ...home, ...then, description: 'Antes' };
    keepRevision(server.services, AGENCY, { kind: 'property', id: home.db_id, before: home, after: before, by: 'x' });
    const { revisions } = (await ana.get<Revisions>(`/revision/property?${range}&code=${home.code}`)).body;
    await ana.post(`/revision/property/${revisions[0]!.revision_key}`);
    return records.get(AGENCY, home.db_id)!;
  };
  // A property with an active lease is taken, whatever an older state says.
  const lease = leaseRecords(server.services).all(AGENCY, { status: 'active', stay: false })[0]!;
  const let_ = records.get(AGENCY, lease.property_id!)!;
  // The description shows that the state was restored, and the status that it didn't overrule the
  // lease.
  expect(await restored(let_, { status: 'available' })).toMatchObject({ status: 'rented', description: 'Antes' });
  // The opposite case: a property with neither a lease nor a reserve must not become rented.
  const free = records
    .all(AGENCY, { status: 'available', active: true, building: false })
    .find((home) => !reserveRecords(server.services).count(AGENCY, { property: home.db_id }))!;
  const stays = [{ initial_date: '2031-01-01T17:00:00.000Z', final_date: '2031-01-05T15:00:00.000Z' }];
  // The bookings are in the store before the restoration, whose state has an empty calendar.
  records.update(AGENCY, free.db_id, { property_calendar: stays });
  expect(await restored(free, { status: 'rented', property_calendar: [] })).toMatchObject({
    status: 'available',
    property_calendar: stays,
  });
});

it('does not turn a contact back into a lead', async () => {
  const { services } = server;
  const lead = contactRecords(services).all(AGENCY, { type: 'lead' })[0]!;
  // Keeps the state as a lead, which the test restores after the contact has become a person.
  tellOfContact(services, AGENCY, { after: lead, by: 'ana-martins' });
  const person = contactRecords(services).update(AGENCY, lead.db_id, {
    type: 'person',
    firstname: 'Outra',
    name: 'Outra',
  })!;
  // The second revision records the change of type, with the lead as its earlier state.
  tellOfContact(services, AGENCY, { before: lead, after: person, by: 'ana-martins' });
  const [revision] = (await ana.get<Revisions>(`/revision/lead?${range}`)).body.revisions;
  const { body } = await ana.post<RevisionRestoreResult>(`/revision/lead/${revision!.revision_key}`);
  // The reply carries a message together with the current type and code, so that the client can
  // still open the contact.
  expect(body).toEqual({
    type: 'lead',
    details: { message: 'not_change_to_lead', contact_type: 'person', contact_code: lead.code },
  });
  // The name returns to that of the lead, but the type stays `person`.
  expect(contactRecords(services).get(AGENCY, lead.db_id)).toMatchObject({ type: 'person', name: lead.name });
});

it('logs the actions of users, and shows them to the user and to administrators', async () => {
  const { services } = server;
  // Recorded under Bruno's name without a request from him, and before the logout below.
  keepRevision(services, AGENCY, {
    kind: 'contact',
    id: andre.db_id,
    before: andre,
    after: { ...andre, name: 'A' },
    by: 'bruno-nakamura',
  });
  await bruno.post('/user-logs', { log_type: 'user', action: 'logout' });
  // Joins type and action, so one text such as `person update` checks both.
  const logs = async (type: string, client = bruno): Promise<string[]> =>
    (await client.get<UserLogs>(`/user-logs/bruno-nakamura?action_type=${type}`)).body.user_logs.map(
      (log) => `${log.type} ${log.action}`,
    );
  // The newest comes first. A change kept with the kind `contact` is logged with the contact's own
  // type, here `person`.
  expect((await logs('all')).slice(0, 2)).toEqual(['user logout', 'person update']);
  // Ana reads the log of another user. The filter `contact` also finds entries of the type
  // `person`.
  expect((await logs('contact', ana))[0]).toBe('person update');
  expect(new Set(await logs('login'))).toEqual(new Set(['user login']));
  // The other direction is refused, as Bruno may read only his own log.
  expect((await bruno.get('/user-logs/ana-martins')).status).toBe(403);
});

it('logs all types of changes that the filter offers', async () => {
  // Existing records are sent back below, so these requests have complete bodies.
  const [advert] = (await ana.get<{ adverts: { db_key: string }[] }>('/adverts')).body.adverts;
  const [rotation] = (await ana.get<{ rotations: { db_id: number }[] }>('/deals-rotations')).body.rotations;
  const { whatsapp } = (await ana.get<{ whatsapp: object }>('/integrations')).body;
  const [pipeline_group] = (await ana.get<{ db_id: number }[]>('/pipeline-groups')).body;
  // Each row holds the type to filter by, the address and the body. Rows with an id in the address
  // change a record.
  for (const [type, path, body] of [
    ['media_source', '/media-sources', { media_source: { name: 'Rádio' } }],
    ['neighborhood', '/neighborhoods', { neighborhood: { name: 'Vila Nova', city: { name: 'São Paulo' } } }],
    ['pipeline_group', `/pipeline-groups/${pipeline_group!.db_id}`, { pipeline_group }],
    ['document', '/documents', { name: 'Planta', document_type: 'attach_file', status: 'file_save' }],
    ['network', '/networks', { network: { name: 'Vizinhos' } }],
    ['integration', '/integrations', { integration: whatsapp }],
    ['advert', `/advert/${advert!.db_key}`, { advert }],
    ['deal_rotation', `/deal-rotation/${rotation!.db_id}`, { rotation }],
  ] as const) {
    // The type is part of both arrays, so a failure tells which row caused it.
    expect([type, (await ana.post(path, body)).status]).toEqual([type, 200]);
    const { user_logs } = (await ana.get<UserLogs>(`/user-logs/ana-martins?action_type=${type}`)).body;
    expect(user_logs[0]?.details['title'], type).toBeTruthy();
    // Keys of texts are built from type and action plus `d`: `advert` and `update` give
    // `advert_item_updated`. A type without such a text would fail here.
    expect(texts).toHaveProperty(`${type}_item_${user_logs[0]!.action}d`);
  }
});

it('writes a relationship into the histories of both contacts', () => {
  const [one, other] = contactRecords(server.services).all(AGENCY, { type: 'organization' });
  tellAssociation(
    server.services,
    AGENCY,
    { from: one!.db_id, to: other!.db_id, associate_type: 'Sócio' },
    'ana-martins',
  );
  // The last two entries are those just written, one for each contact.
  const entries = historyRecords(server.services).all(AGENCY, { type: 'association' }).slice(-2);
  // The two sides differ: each entry names the other contact and tells which end of the
  // relationship it is.
  expect(entries.map(({ details }) => [details['cast_type'], details['contact_name']])).toEqual([
    ['association', other!.name],
    ['associated', one!.name],
  ]);
});

it('restores a deleted report with its key', async () => {
  const [report] = reportRecords(server.services).all(AGENCY);
  const path = `/report/${report!.db_id}`;
  // The title is changed before the deletion, so the newest revisions hold the wrong title and an
  // older one must be chosen.
  await ana.post(path, { report: { title: 'Por engano' } });
  await ana.delete(path);
  const { revisions } = (await ana.get<Revisions>(`/revision/report?${range}&code=${report!.code}`)).body;
  // The action of the third revision is left open, since only its title matters here.
  expect(revisions.slice(0, 3).map(({ action, details }) => [action, details['title']])).toEqual([
    ['deleted', 'Por engano'],
    ['updated', 'Por engano'],
    [expect.any(String), report!.title],
  ]);
  // Index 2 is the state from before the change, so one request undoes both the deletion and the
  // new title.
  const restored = await ana.post<RevisionRestoreResult>(`/revision/report/${revisions[2]!.revision_key}`);
  expect(restored.body.details).toEqual({ report_key: String(report!.db_id) });
  // The same path as before the deletion works again, which shows that the report kept its key.
  expect((await ana.get(path)).body).toMatchObject({ title: report!.title, fields: report!.fields });
});

it('restores a page of the site with another address if its own is taken', async () => {
  // Both pages ask for the same address, `feirao`.
  const add = async (title: string): Promise<number> =>
    (await ana.post<{ db_id: number }>('/site-contents', { title, url: 'feirao', content: `<p>${title}</p>` })).body
      .db_id;
  const first = await add('Feirão de março');
  // The deletion frees the address, so the second page can take it.
  await ana.delete(`/site-content/${first}`);
  const second = await add('Feirão de abril');
  const [deleted] = (await ana.get<Revisions>(`/revision/site_content?${range}&action=deleted`)).body.revisions;
  await ana.post(`/revision/site_content/${deleted!.revision_key}`);
  // The restored page gives way and gets a number at the end, while its title and id stay.
  expect((await ana.get(`/site-content/${first}`)).body).toMatchObject({ title: 'Feirão de março', url: 'feirao-2' });
  // The page that holds the address now must not lose it through the restoration.
  expect((await ana.get(`/site-content/${second}`)).body).toMatchObject({ title: 'Feirão de abril', url: 'feirao' });
});
