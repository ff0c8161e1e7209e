import { inject, Injectable } from '@angular/core';
import { catchError, map, merge, type Observable, of, switchMap, throwError, toArray } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { failWith } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import { type SiteFile, siteFileAddress } from './site-file';

/** The media of the agency's web site. Every operation fails with the key of what to tell the user. */
@Injectable({ providedIn: 'root' })
export class FileManagerService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** The site's own files, or with the source "free" pictures that every agency may use. */
  getFiles(source?: string): Observable<SiteFile[]> {
    return this.#requests
      .read<SiteFile[]>(`${this.#api.apiUrl()}/site/files`, source && queryPair('source', source))
      .pipe(failWith('file_manager_get_error'));
  }

  /**
   * Stores the files, in place of those of the same names, and gives their paths (`siteFileAddress`
   * makes addresses of them). The list is empty when only some could be stored.
   */
  uploadFiles(files: readonly File[], name = '', title = ''): Observable<string[]> {
    const only = files.length === 1;
    const uploads = files.map((file) => {
      const form = new FormData();
      form.append('file', file);
      if (only && name) form.append('file_name', name);
      if (only && title) form.append('title', title);
      return this.#requests
        .new_postForm<{ path: string }>(`${this.#api.apiUrl()}/site/files`, form)
        .pipe(map(({ path }) => path));
    });
    return whole(uploads, 'file_manager_upload_error').pipe(map((paths) => paths ?? []));
  }

  /** For the `upload` of an editor: stores a picture of a text and gives its public address. */
  readonly uploadPicture = (picture: File): Observable<string> =>
    this.uploadFiles([picture]).pipe(map(([path]) => siteFileAddress(path!)));

  renameFile(file: Pick<SiteFile, 'name'>, newName: string, newTitle = ''): Observable<true> {
    const change = { file_new_name: newName, ...(newTitle && { file_new_title: newTitle }) };
    return this.#requests.new_post(this.#one(file.name), JSON.stringify(change)).pipe(
      map(() => true as const),
      failWith('file_manager_rename_error'),
    );
  }

  /** False when only some could be deleted. A file that somebody has renamed meanwhile is still public. */
  deleteFiles(names: readonly string[]): Observable<boolean> {
    const deletions = names.map((name) => this.#requests.new_delete(this.#one(name), '', false));
    return whole(deletions, 'file_manager_delete_error').pipe(map((answers) => answers !== undefined));
  }

  #one(name: string): string {
    return `${this.#api.apiUrl()}/site/file/${encodeURIComponent(name)}`;
  }
}

/** All answers in the order in which they arrive, nothing when some requests failed, and a failure when all did. */
function whole<T>(requests: readonly Observable<T>[], failure: string): Observable<T[] | undefined> {
  const settled = requests.map((request) =>
    request.pipe(
      map((answer) => ({ answer })),
      catchError(() => of(undefined)),
    ),
  );
  return merge(...settled).pipe(
    toArray(),
    switchMap((answers) => {
      const good = answers.filter((one) => one !== undefined);
      if (!good.length) return throwError(() => failure);
      return of(good.length === answers.length ? good.map((one) => one.answer) : undefined);
    }),
  );
}
