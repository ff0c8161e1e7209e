/*
 * Keeps a record of each named site file, while its bytes go to the file store under a generated
 * path. An upload under a name in use replaces the content at the same path. The home page's
 * pictures refer to files by address, so replacing or deleting a file also updates the pictures
 * that used it. Uploads without a file name get no record, need no site right and just return an
 * address.
 */
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { type SiteImage, siteImages } from '#site/home/site-configuration';
import type { SiteFile } from '#site/files/site-file';
import { freePictures } from './free-pictures.ts';
import { keepSite, siteOf } from './site-records.ts';
import { requireSite } from './site-rights.ts';

interface StoredFile extends Stored {
  name: string;
  title: string;
  type: string;
  date: string;
  url: string;
  /** The path of the content. It contains no text from users, so it can't lead to other files. */
  place: string;
}

const siteFiles = openOnce<StoredFile>({
  name: 'site_file',
  columns: { name: (file) => file.name },
  orders: [['name']],
});

/**
 * The limit applies to the cleaned name: 150 characters pass, 151 are refused.
 */
const LONGEST = 150;
/**
 * Upload answers leave out as many characters as this has, so "/files/texts/a" is returned as
 * "texts/a".
 */
const ADDRESS = '/files/';

/** The file's name without folders and invisible characters. */
function nameOf(sent: string | undefined): string {
  // Both kinds of slash split the name, so "C:\docs\plan.pdf" becomes "plan.pdf". A missing name
  // becomes empty, which the pattern below refuses too, since it also matches zero dots.
  const [name = ''] = (sent ?? '').split(/[/\\]/).slice(-1);
  // Besides control characters, this takes out the marks that change the direction of text. They
  // can make a name appear to end in another extension.
  const plain = name.replace(/[\u0000-\u001f\u007f\u202a-\u202e\u2066-\u2069]/g, '').trim();
  // In an address, a name of only dots would be a folder.
  return plain.length > LONGEST || /^\.*$/.test(plain) ? refuse(400, 'Invalid file name') : plain;
}

interface NewFile {
  name: string;
  title?: string;
  type: string;
  content: Buffer;
}

/** Stores a file, and replaces one of the same name. */
export function keepSiteFile(
  services: Services,
  database: string,
  { name, title, type, content }: NewFile,
  date = new Date().toISOString(),
): StoredFile {
  const records = siteFiles(services);
  const [before] = records.all(database, { name });
  // Reusing the path keeps the content of a name in one place, whatever number of times it is
  // replaced.
  const place = before?.place ?? `sites/${database}/${crypto.randomUUID()}`;
  const url = services.files.put(place, type, content);
  if (!before) return records.insert(database, { name, title: title ?? '', type, date, url, place });
  pointTo(services, database, before.url, url);
  // Without a title the stored one stays, while type, date and address come from the new upload.
  return records.update(database, before.db_id, { type, date, url, ...(title !== undefined && { title }) })!;
}

/** Updates the site's pictures when a file has a new address. */
function pointTo(services: Services, database: string, before: string, after: string): void {
  // Several pictures can show the same file, so each match is changed. `keepSite` replaces `home`
  // as a whole, so the full object is passed. Without a match nothing is written, and the home
  // page doesn't get a new stamp.
  const { home } = siteOf(services, database);
  const images = siteImages.filter((image) => home[image] === before);
  if (images.length)
    keepSite(services, database, {
      home: { ...home, ...(Object.fromEntries(images.map((image) => [image, after])) as Record<SiteImage, string>) },
    });
}

export function registerSiteFiles(services: Services): void {
  const { api, files } = services;
  const records = siteFiles(services);
  const free = freePictures(services);
  const named = (database: string, name: string | undefined): StoredFile =>
    records.all(database, { name: name ?? '' })[0] ?? refuse(404, 'Not found');

  api.get('/site/files', {}, (call): SiteFile[] => {
    // With no part named, a right to edit any one part of the site is enough.
    requireSite(call);
    if (call.query['source'] === 'free') return free();
    return records
      .all(call.database, {}, ['name'])
      .map(({ name, title, type, date, url }) => ({ name, type, date, url, metadata: { title } }));
  });
  api.postForm('/site/files', {}, (call) => {
    const { files: sent, fields } = call.form;
    const [file] = sent;
    // A file of zero bytes counts as missing.
    if (!file?.content.length) refuse(400, 'File is required');
    const { type, content } = file;
    // Pictures of e-mails and other texts have no name. All users can upload them, and nobody can delete them: sent
    // e-mails show them.
    if (!fields['file_name']) {
      const url = files.put(`texts/${call.database}/${crypto.randomUUID()}`, type, content);
      return { path: url.slice(ADDRESS.length) };
    }
    requireSite(call);
    const { url } = keepSiteFile(services, call.database, {
      name: nameOf(fields['file_name']),
      type,
      content,
      ...(fields['title'] && { title: fields['title'] }),
    });
    return { path: url.slice(ADDRESS.length) };
  });
  api.post<{ file_new_name?: string; file_new_title?: string }>('/site/file/:name', {}, (call) => {
    requireSite(call);
    const { database, params, body } = call;
    const before = named(database, params['name']);
    const name = nameOf(body.file_new_name);
    // The file's own name passes, so that its title can be changed alone. The name must still be
    // sent then, because `nameOf` refuses a missing one.
    if (name !== before.name && records.count(database, { name })) refuse(409, 'File name already exists');
    // Only the record changes. Path and address stay, so pictures that show the file need no
    // update.
    records.update(database, before.db_id, { name, ...(body.file_new_title && { title: body.file_new_title }) });
    return {};
  });
  api.delete('/site/file/:name', {}, (call) => {
    requireSite(call);
    const { db_id, place, url } = named(call.database, call.params['name']);
    // An empty address clears the pictures that show the file. The record goes last, because it
    // holds the path of the content: if removing the content throws, the path isn't lost.
    pointTo(services, call.database, url, '');
    files.remove(place);
    records.remove(call.database, db_id);
    return {};
  });
}
