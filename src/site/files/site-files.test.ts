/*
 * Checks the rules for listing, protecting, searching and naming files as plain functions, then
 * runs SiteFiles against Angular's fake HTTP backend. There each test answers the requests by hand
 * with flush, so the order of flushing and awaiting matters. The dialogs are replaced by mocks,
 * while notices are read from the real NoticeService.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting, type TestRequest } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { NoticeService } from '#core/notices/notice.service';
import type { SiteFile } from './site-file';
import { checkProtectedFiles, listedFiles, searchFiles, splitName, withOwnNames } from './file-rules';
import { SiteFiles } from './site-files.service';

const stored = (name: string, more: Partial<SiteFile> = {}): SiteFile => ({
  name,
  type: 'image/png',
  date: '2026-01-01T00:00:00Z',
  url: `/${name}`,
  metadata: { title: '' },
  ...more,
});
const names = (files: readonly { name: string }[] = []): string[] => files.map(({ name }) => name);

it('lists the newest first, without internal files', () => {
  // The plain text file is the internal one here. The dates are written differently, with T and
  // with a space, and must still sort together.
  const files = [stored('old'), stored('note', { type: 'text/plain' }), stored('new', { date: '2026-02-01 10:00' })];
  expect(names(listedFiles(files))).toEqual(['new', 'old']);
});

// What counts is 'logo', 'favicon' or 'land' before the first dot, so 'favicon.ico.bak' is
// protected, while 'logo-2.png' and 'Logo.png' aren't.
it('protects files by the part before the first dot, case-sensitively', () =>
  expect(checkProtectedFiles(['logo.png', 'Logo.png', 'favicon.ico.bak', 'logo-2.png', 'land'])).toEqual([
    'logo.png',
    'favicon.ico.bak',
    'land',
  ]));

it('finds words in names and titles, ignoring accents', () => {
  // Both files match 'sede', but only the first has the other word, in its title. A file must
  // match every word, whether in its name or its title.
  const files = [stored('sede.png', { metadata: { title: 'Recepção' } }), stored('sede-2.png')];
  expect(names(searchFiles(files, ' RECEPCAO sede'))).toEqual(['sede.png']);
});

// The last dot starts the extension, unless it's the first character of the name.
it.each([
  ['a.tar.gz', 'a.tar', '.gz'],
  ['1767225600000', '1767225600000', ''],
  ['.well-known', '.well-known', ''],
])('splits %s', (name, file_name, file_extension) => expect(splitName(name)).toEqual({ file_name, file_extension }));

it('keeps all files of the same name that are picked together', () => {
  // The first 'image.jpg' keeps its name although it's stored, so it can still replace that file.
  // The second gets 4, because 2 is picked too and 3 is stored. The next one gets 5.
  const picked = ['image.jpg', 'image.jpg', 'image 2.jpg', 'image.jpg', 'b'].map((name) => new File([], name));
  expect(withOwnNames(picked, new Set(['image.jpg', 'image 3.jpg'])).map(({ name }) => name)).toEqual([
    'image.jpg',
    'image 4.jpg',
    'image 2.jpg',
    'image 5.jpg',
    'b',
  ]);
});

describe('an open file manager', () => {
  const REFUSED = { status: 500, statusText: 'Refused' };
  const dialogs = { confirm: vi.fn(), alert: vi.fn(), during: (work: Promise<unknown>) => work };
  let http: HttpTestingController;
  let site: SiteFiles;
  // match also takes the requests off the open list, so verify accepts them even if they're never
  // answered.
  const asked = (method: string): TestRequest[] => http.match((request) => request.method === method);
  const notices = (): string[] =>
    TestBed.inject(NoticeService)
      .notices()
      .map(({ text }) => text);

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        provideTranslateService(),
        SiteFiles,
        { provide: Dialogs, useValue: dialogs },
      ],
    });
    [http, site] = [TestBed.inject(HttpTestingController), TestBed.inject(SiteFiles)];
    site.getFiles();
    asked('GET')[0]!.flush(['logo.png', 'a.png', 'b.png'].map((name) => stored(name)));
  });
  // Fails a test that left a request unasked for, such as an unexpected DELETE for a protected
  // file.
  afterEach(() => http.verify());

  it('lists failed uploads, shows successful ones, and sends only the failed ones again', async () => {
    const done = site.onUploadFilePicked(['c.png', 'd.png'].map((name) => new File(['x'], name)));
    const [c, d] = asked('POST');
    c!.flush({ path: 'c' });
    d!.flush({}, REFUSED);
    await done;
    expect([names(site.failedUploads()), site.progress(), notices()]).toEqual([
      ['d.png'],
      undefined,
      ['file_manager_upload_error'],
    ]);
    expect(asked('GET')).toHaveLength(1);

    const again = site.upload(site.failedUploads());
    const sent = asked('POST');
    // The failed list is emptied as soon as the file is sent again, before any answer.
    expect([sent.length, site.failedUploads()]).toEqual([1, []]);
    sent[0]!.flush({ path: 'd' });
    await again;
    expect(asked('GET')).toHaveLength(1);
  });

  it('deletes nothing if one of the files is protected', async () => {
    await site.deleteFiles(['a.png', 'logo.png']);
    expect(dialogs.alert).toHaveBeenLastCalledWith(
      'failed_to_delete_site_file',
      'could_not_delete_file_site',
      expect.objectContaining({ list: ['logo.png'] }),
    );
  });

  it('reads the list again after a deletion that partly failed, and keeps the old one if that fails', async () => {
    const done = site.deleteFiles(['a.png', 'b.png']);
    const [a, b] = asked('DELETE');
    a!.flush({});
    b!.flush({}, REFUSED);
    await done;
    // Both deletions are answered before this read starts. Refusing it leaves the three old files
    // in place.
    asked('GET')[0]!.flush({}, REFUSED);
    expect(notices()).toEqual(['file_manager_delete_partial_error', 'file_manager_get_error']);
    expect(site.files()).toHaveLength(3);
  });
});
