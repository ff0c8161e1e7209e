/*
 * Checks the site's endpoints over HTTP, against one test server that is started once for all
 * tests. Changes stay in place from one test to the next, so many expectations are built on a
 * state that the test has just read. Requests of ana show what an editor of the site can do, while
 * bruno lacks that right and mostly gets a 403. Where an answer alone would not prove a change, a
 * test looks into the server's own records and stored files.
 */
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { propertyRecords } from '#local/properties/property-records';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { HomeSection, SiteConfiguration, SiteTexts } from '#site/home/site-configuration';
import type { SiteContent, SiteContentList } from '#site/contents/site-content';
import type { SiteFile } from '#site/files/site-file';
import type { SiteHighlights } from '#site/highlights/site-highlights';
import type { SiteMenuEntry, SiteMenus } from '#site/menus/site-menu';
import type { SitePopup } from '#site/popups/site-popup';
import { siteOf } from './site-records.ts';

let server: TestServer;
let ana: TestClient;
let bruno: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  [ana, bruno] = [server.as('ana'), server.as('bruno')];
});
afterAll(() => server.close());

describe('files', () => {
  // The file itself is called photo.png in every upload, so a different name in the list can only
  // come from `file_name`. With an empty name the field is left out, while a name of blanks is
  // still sent.
  const upload = (
    client: TestClient,
    name: string,
    content: string,
  ): Promise<{ status: number; body: { path: string } }> => {
    const form = new FormData();
    form.append('file', new File([content], 'photo.png', { type: 'image/png' }));
    if (name) form.append('file_name', name);
    return client.post('/site/files', form);
  };
  const files = async (client = ana): Promise<SiteFile[]> => (await client.get<SiteFile[]>('/site/files')).body;
  // Looks the file up in the server's store by the path and key of its address, and returns
  // undefined once it is gone. The base only lets `URL` parse addresses without a host.
  const read = ({ url }: { url: string }): string | undefined => {
    const { pathname, searchParams } = new URL(url, 'http://localhost');
    return server.services.files.get(pathname.replace('/files/', ''), searchParams.get('key')!)?.content.toString();
  };

  // Folders are cut off at slashes and backslashes, and control and direction characters are
  // dropped. Percent sequences stay as they are, undecoded. A name of 150 characters still fits,
  // and 151 are refused below.
  it.each([
    ['../../vale-grande/logo.png', 'logo.png'],
    ['..\\..\\logo-2.png', 'logo-2.png'],
    ['/etc/passwd', 'passwd'],
    ['a\u0000\u202eb.png', 'ab.png'],
    ['%2e%2e%2fplanta.png', '%2e%2e%2fplanta.png'],
    ['Área & lazer #1?.png', 'Área & lazer #1?.png'],
    ['x'.repeat(150), 'x'.repeat(150)],
  ])('stores %j in the folder of its agency, as %j', async (sent, name) => {
    // The name is sent as the content too, so that reading the listed file proves that it is this
    // upload.
    const { body } = await upload(ana, sent, sent);
    // The path holds a generated part of 36 characters right after the agency's folder, and
    // nothing of the name that was sent.
    expect(body.path).toMatch(/^sites\/serra-azul\/[\w-]{36}\?key=/);
    const stored = (await files()).find((file) => file.name === name)!;
    expect(read(stored)).toBe(sent);
    // The user of another agency has to try first: after ana's deletion a 404 would prove nothing.
    expect((await server.as('diego', 'vale-grande').delete(`/site/file/${encodeURIComponent(name)}`)).status).toBe(404);
    expect((await ana.delete(`/site/file/${encodeURIComponent(name)}`)).status).toBe(200);
    // `stored` still has the address from before the deletion, so this shows that the content is
    // gone and not just the entry in the list.
    expect(read(stored)).toBeUndefined();
  });

  // After the cuts described above, "a/.." leaves only dots and the control character leaves
  // nothing. Uploading and renaming must refuse the same names.
  it.each(['..', '.', 'a/..', '   ', '\u0007', 'x'.repeat(151)])('refuses the name %j', async (name) => {
    expect((await upload(ana, name, 'x')).status).toBe(400);
    expect((await ana.post('/site/file/favicon.svg', { file_new_name: name })).status).toBe(400);
  });

  it('updates a replaced picture everywhere on the site', async () => {
    const { home } = siteOf(server.services, 'serra-azul');
    await upload(ana, 'logo.svg', 'new');
    const { body } = await ana.get<SiteConfiguration>('/site-configuration');
    // The logo must get a new address that leads to the new content. The other picture comes from
    // a file that was not replaced, so its address stays.
    expect([body.logo === home.logo, read({ url: body.logo }), body.land]).toEqual([false, 'new', home.land]);
  });

  it('lets all users upload pictures of texts, which the site does not list, and only its editors add files', async () => {
    const before = await files();
    // Without a name the upload is open to bruno, and the file can be read at its path but does
    // not appear in the list. With a name, as below, it needs the right to edit.
    const { body } = await upload(bruno, '', 'x');
    expect([read({ url: `/files/${body.path}` }), await files()]).toEqual(['x', before]);
    expect((await upload(bruno, 'logo.svg', 'x')).status).toBe(403);
    expect((await bruno.post('/site/file/logo.svg', { file_new_name: 'a.svg' })).status).toBe(403);
    expect((await bruno.delete('/site/file/logo.svg')).status).toBe(403);
    // This user may rename files, so the 409 comes from the new name, which another file already
    // has.
    expect((await ana.post('/site/file/logo.svg', { file_new_name: 'pin.svg' })).status).toBe(409);
  });
});

// Each pair holds the address that is read and the one that is posted to. They differ only for
// pop-ups, which are created from templates.
it.each([
  ['/site-configuration', '/site-configuration'],
  ['/site-details-page', '/site-details-page'],
  ['/site-menus', '/site-menus'],
  ['/site-contents', '/site-contents'],
  ['/sites-popups', '/sites-popup-templates'],
])('lets only users who may edit them change %s', async (list, change) => {
  // The POST has no body, so a 403 instead of a 400 also shows that the right is checked before
  // the content.
  expect([(await bruno.get(list)).status, (await bruno.post(change)).status]).toEqual([403, 403]);
});

it('keeps the sections that every site needs, and gives highlights the places of their kind', async () => {
  // Without the stamp, several saves can start from this one reading. With it, the second would be
  // refused as outdated.
  const { stamp: _, ...home } = (await ana.get<SiteConfiguration>('/site-configuration')).body;
  const save = async (sections: Partial<HomeSection>[]): Promise<number> =>
    (await ana.post('/site-configuration', { ...home, sections })).status;
  const lastSection = async (): Promise<HomeSection> =>
    (await ana.get<SiteConfiguration>('/site-configuration')).body.sections.at(-1)!;
  expect(await save(home.sections.filter((section) => section.type !== 'brokers'))).toBe(400);
  const added = {
    type: 'highlights',
    name: 'Novos',
    highlight_type: 'columns',
    highlight: { total: 99 },
    active: true,
  } as const;
  // A save sends the whole list of sections: one without a `db_id` is new and gets a key, and one
  // that is left out is deleted.
  await save([...home.sections, added]);
  const last = await lastSection();
  // The 99 places asked for become 8 for this type of highlight, and the position follows from the
  // place in the list.
  expect(last).toMatchObject({ highlight: { total: 8 }, position: home.sections.length + 1 });
  expect(home.sections.map((section) => section.db_id)).not.toContain(last.db_id);
  // Keys of deleted sections aren't used again.
  await save(home.sections);
  await save([...home.sections, added]);
  expect((await lastSection()).db_id).toBeGreaterThan(last.db_id!);
});

it("keeps the page behind the home page's button, and refuses scripts as addresses", async () => {
  const { stamp: _, ...home } = (await ana.get<SiteConfiguration>('/site-configuration')).body;
  const save = async (changes: object): Promise<number> =>
    (await ana.post('/site-configuration', { ...home, ...changes })).status;
  const leadingTo = (target: object): object => ({
    home_button: { label: 'Ver', button_type: 'header', link: { query_params: {}, modal: '', ...target } },
  });
  const script = 'javascript:alert(1)//https://';
  expect(await save(leadingTo({ url: script }))).toBe(400);
  expect(await save({ sections: home.sections.map((section) => ({ ...section, button_url: script })) })).toBe(400);

  const { db_id } = (await ana.post<{ db_id: number }>('/site-contents', { title: 'Feirão', url: 'feirao' })).body;
  // The button now refers to the page by its key, which blocks the deletion until the button is
  // removed.
  await save(leadingTo({ content_id: db_id }));
  expect((await ana.delete(`/site-content/${db_id}`)).status).toBe(400);
  await save({ home_button: null });
  expect((await ana.delete(`/site-content/${db_id}`)).status).toBe(200);
});

it('refuses changes of an outdated home page or outdated settings', async () => {
  const { body: home } = await ana.get<SiteConfiguration>('/site-configuration');
  // Both requests are built from the same reading and sent without waiting for each other, so one
  // of them must find its stamp outdated.
  const saves = [home, home].map((seen) => ana.post('/site-configuration', { ...seen, search_type: 'banner' }));
  // Sorted, because either request may be the one that wins.
  expect((await Promise.all(saves)).map(({ status }) => status).sort()).toEqual([200, 409]);

  const { site_params } = (await ana.get<AgencyParameters>('/parameters')).body;
  const changes = [{ meta_title: 'a' }, { meta_title: 'b' }].map((piece) =>
    ana.post('/parameters', { site_params: { ...site_params, ...piece } }),
  );
  expect((await Promise.all(changes)).map(({ status }) => status).sort()).toEqual([200, 409]);
  // Saving without a change adds no entry to the history.
  const now = (await ana.get<AgencyParameters>('/parameters')).body;
  await ana.post('/parameters', { site_params: now.site_params });
  expect((await ana.get('/parameters')).body).toEqual(now);
});

it('changes the texts of the site, but adds and removes none', async () => {
  const { body: texts } = await ana.get<SiteTexts>('/site-configuration/texts');
  const [first] = texts['main_title']!;
  // Of all this only the new `value` may be taken over. The changed `title` and the unknown group
  // `more` must have no effect.
  await ana.post('/site-configuration', {
    main_title: [{ ...first, value: '<script>alert(1)</script>', title: 'x' }],
    more: [{ field_id: 'a', value: 'b' }],
  });
  const after = (await ana.get<SiteTexts>('/site-configuration/texts')).body;
  // The text is stored exactly as sent, including its tags, and the entries of `main_title` that
  // were not sent are kept.
  expect(after).toEqual({
    ...texts,
    main_title: [{ ...first, value: '<script>alert(1)</script>' }, ...texts['main_title']!.slice(1)],
  });
});

it('marks the properties on the home page', async () => {
  const { body } = await ana.get<SiteHighlights>('/site-highlights');
  const { db_id, highlight } = body.sections['Para morar já']!;
  // Empty places have no property and are skipped, so an index in `shown` is not a position by
  // itself.
  const shown = highlight.properties.flatMap(({ property }) => (property ? [Number(property.db_id)] : []));
  const isMarked = (id: number): boolean =>
    propertyRecords(server.services).get('serra-azul', id)!.site_highlights_section;
  const marked = propertyRecords(server.services)
    .all('serra-azul')
    .filter((property) => property.site_highlights_section);
  // Empty places count as 0 here and are filtered out below. The set is needed because a property
  // may stand in several sections. Both sides are sorted as text, which is enough to compare them.
  const places = Object.values(body.sections).flatMap((section) =>
    section.highlight.properties.map(({ property }) => Number(property?.db_id ?? 0)),
  );
  expect(marked.map((property) => property.db_id).sort()).toEqual([...new Set(places.filter(Boolean))].sort());

  expect((await bruno.delete(`/site-highlight/${db_id}/${shown[0]}`)).status).toBe(403);
  await ana.delete(`/site-highlight/${db_id}/${shown[0]}`);
  expect(isMarked(shown[0]!)).toBe(false);
  // Sends one move and returns the keys by place, with null for an empty one.
  const order = async (move: object): Promise<(number | undefined)[]> => {
    await ana.post(`/site-highlight/${db_id}`, move);
    return (await ana.get<SiteHighlights>('/site-highlights')).body.sections['Para morar já']!.highlight.properties.map(
      ({ property }) => property && Number(property.db_id),
    ) as number[];
  };
  const [, second, third, fourth, fifth] = shown;
  // Removing the first property left place 1 empty instead of closing the gap. Moving the fifth
  // from place 5 to 2 then shifts the second, third and fourth to places 3, 4 and 5, and places 1
  // and 6 stay empty.
  expect(await order({ property_id: fifth, before_position: 5, position: 2 })).toEqual([
    null,
    fifth,
    second,
    third,
    fourth,
    null,
  ]);
  // Without `before_position` the property is not moved but added, here to the empty place 6.
  expect(await order({ property_id: shown[0], position: 6 })).toEqual([null, fifth, second, third, fourth, shown[0]]);
  // The second property stands at place 3 by now, so a move that expects it at place 1 is based on
  // an outdated view.
  expect(
    (await ana.post(`/site-highlight/${db_id}`, { property_id: second, before_position: 1, position: 2 })).status,
  ).toBe(409);
});

it('deletes a group of a menu with all its entries, and unlinks their pages', async () => {
  const menus = async (): Promise<SiteMenus> => (await ana.get<SiteMenus>('/site-menus')).body;
  const { Comprar: group } = (await menus())['main-menu'];
  const one = (entry: SiteMenuEntry): string => `/site-menu/${entry.menu}/${entry.db_id}`;
  // Renaming the first entry renames the group, and the other entries must come along under the
  // new name.
  await ana.post(one(group![0]!), { ...group![0], group: 'Compre', title: 'Compre' });
  expect((await menus())['main-menu']).toMatchObject({ Compre: group!.map(({ db_id }) => ({ db_id })) });
  // The key exists, but in the other menu, so both parts of the address must fit.
  expect((await ana.delete(`/site-menu/footer-menu/${group![0]!.db_id}`)).status).toBe(404);

  const page = group!.find((entry) => entry.content_id)!;
  expect((await ana.delete(`/site-content/${page.content_id}`)).body).toEqual({ message: 'site_content_linked' });
  // The page is also kept if the client never marked it as linked.
  await ana.post(`/site-content/${page.content_id}`, { linked_menu: false });
  expect((await ana.delete(`/site-content/${page.content_id}`)).status).toBe(400);
  // The address uses only the menu and the key, so the entry read before the renaming still works.
  // Deleting this first entry takes the whole group with it.
  await ana.delete(one(group![0]!));
  expect(Object.keys((await menus())['main-menu'])).toEqual(['Alugar', 'Anuncie', 'Contato']);
  // The page itself survives the deletion of the entry that led to it, and only its link is
  // cleared.
  expect((await ana.get<SiteContent>(`/site-content/${page.content_id}`)).body).toMatchObject({
    menu_id: {},
    linked_menu: false,
  });
});

it('gives each page a unique address', async () => {
  const save = (url: string): Promise<{ status: number; body: { db_id: number } }> =>
    ana.post('/site-contents', { title: 'Bairros', url });
  const { body } = await save(' Vila Madalena & Pinheiros ');
  expect((await ana.get<SiteContentList>('/site-contents')).body.contents[0]).toMatchObject({
    db_id: body.db_id,
    url: 'vila-madalena-pinheiros',
  });
  // The comma disappears just as the "&" did, so both texts give the same address and the second
  // is refused with 409. Nothing usable is left of "!", hence the 400.
  expect([(await save('Vila Madalena, Pinheiros')).status, (await save('!')).status]).toEqual([409, 400]);
});

it('shows one pop-up at a time', async () => {
  const active = async (): Promise<string[]> =>
    (await ana.get<SitePopup[]>('/sites-popups')).body.filter((popup) => popup.active).map((popup) => popup.title);
  const [template] = (await ana.get<SitePopup[]>('/sites-popup-templates')).body;
  const dates = { start_date: '2026-03-01T23:30:00.000Z', end_date: '2026-03-02T23:30:00.000Z' };
  // The template is refused as it comes. The request below adds a start and an end.
  expect((await ana.post('/sites-popup-templates', { site_popup: template })).status).toBe(400);
  const { body } = await ana.post<SitePopup>('/sites-popup-templates', {
    site_popup: { ...template, ...dates, color: 'navy' },
  });
  expect(body).toMatchObject({ ...dates, title: 'Aviso', color: 'navy', active: false });
  // This GET changes state: the pop-up was stored as inactive, and fetching it by its key
  // activates it.
  await ana.get(`/sites-popup/${body.db_key}`);
  expect(await active()).toEqual(['Aviso']);
  await ana.post(`/sites-popup/${body.db_key}`, { ...body, active: false });
  expect(await active()).toEqual([]);
});
