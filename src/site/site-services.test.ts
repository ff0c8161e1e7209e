/*
 * Checks the site's services against Angular's fake HTTP backend, where each test picks up the
 * requests and answers them by hand. A table covers the method, path and body of simple calls; the
 * tests of several files fix how single results are combined into one. The last tests follow
 * SiteParametersService through its queue, its merging and its new try after a conflict. There a
 * reply sets off the next request only after some promises have settled, so those tests wait for
 * each request.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, type TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import type { SiteParameters } from '#core/agency/agency-parameters';
import { ApiUrlService } from '#core/requests/api-url.service';
import { FileManagerService } from './files/file-manager.service';
import { SiteDetailsPageService } from './home/site-details-page.service';
import { fillSiteMenuEntry } from './menus/site-menu';
import { SiteMenuService } from './menus/site-menu.service';
import type { SitePopup } from './popups/site-popup';
import { SitePopupService } from './popups/site-popup.service';
import { SiteParametersService } from './site-parameters.service';

let http: HttpTestingController;
beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  http = TestBed.inject(HttpTestingController);
});
// Fails a test that leaves a request unclaimed. A request taken with `expectOne` or `match` counts
// as claimed even if it is never answered, as in the table below.
afterEach(() => http.verify());

/**
 * Records all that a stream does, in order: its values, then either 'done' or the error wrapped in
 * an object. So a test can compare a failure in the same way as a value.
 */
function listen(answer: Observable<unknown>): unknown[] {
  const heard: unknown[] = [];
  answer.subscribe({
    next: (value) => heard.push(value),
    error: (error: unknown) => heard.push({ error }),
    complete: () => heard.push('done'),
  });
  return heard;
}

/**
 * Cuts off the base of the address, so that the table holds only paths. The query stays, because
 * `urlWithParams` includes it.
 */
const sent = ({ request }: TestRequest): string =>
  `${request.method} ${request.urlWithParams.replace(TestBed.inject(ApiUrlService).apiUrl(), '')}`;
const entry = fillSiteMenuEntry({ db_id: 7, menu: 'main-menu', title: 'Alugar' });
/**
 * The slash in the key shows that it is encoded: 'a/b' has to arrive as 'a%2Fb', or it would add a
 * level to the path.
 */
const popup = { db_key: 'a/b', title: 'Aviso' } as SitePopup;

// Each row holds the expected request, the call and, where it matters, the body. The calls are
// wrapped in functions because the table is built before `beforeEach` has set up the TestBed.
it.each<[string, () => Observable<unknown>, unknown?]>([
  ['GET /site-menus', () => TestBed.inject(SiteMenuService).getSiteMenu()],
  ['POST /site-menu/main-menu/7', () => TestBed.inject(SiteMenuService).updateSiteMenu(entry), entry],
  [
    'POST /site-menu/footer-menu',
    () => TestBed.inject(SiteMenuService).updateSiteMenuGroupList('footer-menu', [entry]),
    [entry],
  ],
  ['GET /sites-popup/a%2Fb', () => TestBed.inject(SitePopupService).activeSitePopup('a/b')],
  ['POST /sites-popup/a%2Fb', () => TestBed.inject(SitePopupService).editSitePopup('a/b', popup), popup],
  ['POST /sites-popup-templates', () => TestBed.inject(SitePopupService).createSitePopup(popup), { site_popup: popup }],
  [
    'POST /site-details-page',
    () => TestBed.inject(SiteDetailsPageService).updateSitePropertyDetails({ property_details_background: 'partial' }),
    { property_details_background: 'partial' },
  ],
  ['GET /site/files', () => TestBed.inject(FileManagerService).getFiles()],
  ['GET /site/files?source=free', () => TestBed.inject(FileManagerService).getFiles('free')],
  [
    'POST /site/file/a%20%231.png',
    () => TestBed.inject(FileManagerService).renameFile({ name: 'a #1.png' }, 'b.png', ''),
    { file_new_name: 'b.png' },
  ],
])('sends %s', (expected, ask, body) => {
  ask().subscribe();
  // Accepts any request but fails unless there is exactly one, so a call that sends two is noticed
  // as well.
  const request = http.expectOne(() => true);
  expect(sent(request)).toBe(expected);
  // The services send JSON as text, so it is parsed before the comparison. Rows without a body
  // leave it unchecked.
  if (body) expect(JSON.parse(String(request.request.body))).toEqual(body);
});

it('reports a deleted menu entry, whatever the reply contains', () => {
  const heard = listen(TestBed.inject(SiteMenuService).deleteSiteMenu(entry));
  // Even an empty reply leads to the message, so the value cannot come from the server.
  http.expectOne(() => true).flush('');
  expect(heard).toEqual(['menu_deleted', 'done']);
});

describe('several files at once', () => {
  const file = (name: string): File => new File(['x'], name);
  const failed = { status: 500, statusText: '' };
  /** Answers the requests in this order, with a success or an error. */
  const answer = (order: readonly [request: number, success: boolean][]): void => {
    // Takes all open requests at once, so they must have been sent together. `i` counts them as
    // they were sent, while `order` decides which is answered first.
    const requests = http.match(() => true);
    for (const [i, success] of order)
      requests[i]!.flush(success ? JSON.stringify({ path: `p${i}` }) : '', success ? {} : failed);
  };

  // Paths come in the order of the answers, not of the files: answering 2, 0, 1 gives p2, p0, p1.
  // If the last answer is a failure, the list is empty although two uploads succeeded. An error
  // comes only when all three fail.
  it.each<[string, [number, boolean][], unknown]>([
    [
      'all paths as they arrive',
      [
        [2, true],
        [0, true],
        [1, true],
      ],
      ['p2', 'p0', 'p1'],
    ],
    [
      'no path when the last one fails',
      [
        [0, true],
        [1, true],
        [2, false],
      ],
      [],
    ],
    [
      'a failure when all fail',
      [
        [0, false],
        [1, false],
        [2, false],
      ],
      { error: 'file_manager_upload_error' },
    ],
  ])('gives %s', (_, order, expected) => {
    const heard = listen(TestBed.inject(FileManagerService).uploadFiles(['a', 'b', 'c'].map(file), 'name', 'title'));
    answer(order);
    expect(heard[0]).toEqual(expected);
  });

  // Two successes give true and a mixed result gives false. Only when both fail does the stream
  // itself fail.
  it.each<[[number, boolean][], unknown]>([
    [
      [
        [0, true],
        [1, true],
      ],
      true,
    ],
    [
      [
        [0, true],
        [1, false],
      ],
      false,
    ],
    [
      [
        [1, false],
        [0, false],
      ],
      { error: 'file_manager_delete_error' },
    ],
  ])('reports the result of two deletions: %j', (order, expected) => {
    const heard = listen(TestBed.inject(FileManagerService).deleteFiles(['a', 'b']));
    answer(order);
    expect(heard[0]).toEqual(expected);
  });

  it('sends a name only for a single file', () => {
    const files = TestBed.inject(FileManagerService);
    // `match` also removes what it finds, so each call sees only the requests sent since the one
    // before. The keys of each form are joined into one text.
    const fields = (): string[] =>
      http.match(() => true).map(({ request }) => [...(request.body as FormData).keys()].join());
    files.uploadFiles([file('a')], 'logo.png', 'Logo').subscribe();
    expect(fields()).toEqual(['file,file_name,title']);
    files.uploadFiles([file('a'), file('b')], 'logo.png', 'Logo').subscribe();
    // Two files make two requests, and neither carries the name or the title, which would
    // otherwise be the same for both.
    expect(fields()).toEqual(['file', 'file']);
  });
});

// The three changes are asked for at once but must run one by one. The stored state goes from
// empty to the layout, stays so when the second write fails, and then gains the title.
it('merges each piece of the parameters into the result of the one before, also after a failure', async () => {
  const parameters = TestBed.inject(SiteParametersService);
  // The failure is caught right away, so that the second change neither counts as an unhandled
  // rejection nor makes `Promise.all` reject.
  const changes = [{ site_layout: 'Largo' }, { lost: true }, { meta_title: 'Casas' }].map((piece) =>
    parameters.change(piece).catch(() => 'failed'),
  );
  // Plays the server's stored state: each read returns it, and only a successful write replaces
  // it.
  let site_params = {};
  for (const status of [200, 500, 200]) {
    // `expectOne` throws until the request is there, and `waitFor` tries again. It would also
    // throw for two open reads, so this proves that the changes do not overlap.
    const read = await vi.waitFor(() => http.expectOne({ method: 'GET' }));
    read.flush({ site_params });
    const write = await vi.waitFor(() => http.expectOne({ method: 'POST' }));
    if (status === 200) ({ site_params } = JSON.parse(write.request.body as string) as { site_params: object });
    write.flush({}, { status, statusText: 'x' });
  }
  expect(await Promise.all(changes)).toEqual([undefined, 'failed', undefined]);
  expect(site_params).toEqual({ site_layout: 'Largo', meta_title: 'Casas' });
});

// The first write is refused because the record has changed since it was read. The piece must then
// be merged into the second read, with stamp b and the layout, not into the first.
it('merges a piece into what another user has saved at the same time', async () => {
  const changed = TestBed.inject(SiteParametersService).change({ meta_title: 'Casas' });
  const answers = [
    [{ stamp: 'a' }, { status: 409, statusText: 'x' }],
    [{ stamp: 'b', site_layout: 'Largo' }, {}],
  ] as const;
  for (const [site_params, answer] of answers) {
    (await vi.waitFor(() => http.expectOne({ method: 'GET' }))).flush({ site_params });
    const write = await vi.waitFor(() => http.expectOne({ method: 'POST' }));
    expect(JSON.parse(write.request.body as string)).toEqual({ site_params: { ...site_params, meta_title: 'Casas' } });
    // The text matters: `writeOnLatest` tries again only for this one message and passes on other
    // errors. In the second round the same text comes with a success and has no effect.
    write.flush(JSON.stringify({ message: 'Written meanwhile' }), answer);
  }
  await changed;
});

it('stores a list in the order of the user', async () => {
  // Positions count from 1, and B is inactive, so that the user's list differs from the stored one
  // in more than its order.
  const orders = (...names: string[]): SiteParameters => ({
    property_order: names.map((name, i) => ({ name, active: name !== 'B', position: i + 1 })),
  });
  // Without `before`, the piece's list replaces the stored one as a whole. A merge by position or
  // name could bring back A, B, C or make B active again.
  const changed = TestBed.inject(SiteParametersService).change(orders('C', 'A', 'B'));
  const stored = { property_order: ['A', 'B', 'C'].map((name, i) => ({ name, active: true, position: i + 1 })) };
  (await vi.waitFor(() => http.expectOne({ method: 'GET' }))).flush({ site_params: stored });
  const write = await vi.waitFor(() => http.expectOne({ method: 'POST' }));
  expect(JSON.parse(write.request.body as string)).toEqual({ site_params: orders('C', 'A', 'B') });
  write.flush({});
  await changed;
});

// The editor was opened with old and old, and only the body was changed to own. Meanwhile the
// stored head has become theirs. The head was not edited, so theirs stays, and the result is
// theirs and own; without `before`, the old head would overwrite it.
it('changes only the edited parts of a piece', async () => {
  const script = (script_head: string, script_body: string): SiteParameters => ({
    site_script: { script_head, script_body },
  });
  const changed = TestBed.inject(SiteParametersService).change(script('old', 'own'), script('old', 'old'));
  (await vi.waitFor(() => http.expectOne({ method: 'GET' }))).flush({ site_params: script('theirs', 'old') });
  const write = await vi.waitFor(() => http.expectOne({ method: 'POST' }));
  expect(JSON.parse(write.request.body as string)).toEqual({ site_params: script('theirs', 'own') });
  write.flush({});
  await changed;
});
