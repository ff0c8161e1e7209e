import { inject, Injectable } from '@angular/core';
import { catchError, map, merge, type Observable, of, switchMap, throwError, toArray } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { failWith } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import { type SiteFile, siteFileAddress } from './site-file';

/** Reads and changes the files of the agency's web site. All methods fail with a translation key. */
@Injectable({ providedIn: 'root' })
export class FileManagerService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** The site's own files or, with the source "free", pictures for all agencies. */
  getFiles(source?: string): Observable<SiteFile[]> {
    return this.#requests
      .read<SiteFile[]>(`${this.#api.apiUrl()}/site/files`, source && queryPair('source', source))
      .pipe(failWith('file_manager_get_error'));
  }

  /**
   * Stores files, replacing those of the same names, and returns their paths. `siteFileAddress` turns a path into a
   * URL. The list is empty if only some could be stored.
   */
  uploadFiles(files: readonly File[], name = '', title = ''): Observable<string[]> {
    const only = files.length === 1;
    const uploads = files.map((file) => {
      const form = new FormData();
      form.append('file', file);
      if (only && name) form.append('file_name', name);
      if (only && title) form.append('title', title);
      return this.#requests
        .new_postForm<{ path: string }>(`${this.#api.apiUrl()}/site/files`, form, 'path')
        .pipe(map(({ path }) => path));
    });
    return whole(uploads, 'file_manager_upload_error').pipe(map((paths) => paths ?? []));
  }

  /** Stores a picture of a text and returns its public URL. For the `upload` of an editor. */
  readonly uploadPicture = (picture: File): Observable<string> =>
    this.uploadFiles([picture]).pipe(map(([path]) => siteFileAddress(path!)));

  renameFile(file: Pick<SiteFile, 'name'>, newName: string, newTitle = ''): Observable<true> {
    const change = { file_new_name: newName, ...(newTitle && { file_new_title: newTitle }) };
    return this.#requests.new_post(this.#one(file.name), JSON.stringify(change)).pipe(
      map(() => true as const),
      failWith('file_manager_rename_error'),
    );
  }

  /** Emits false if only some could be deleted. A file that was renamed in the meantime is still public. */
  deleteFiles(names: readonly string[]): Observable<boolean> {
    const deletions = names.map((name) => this.#requests.new_delete(this.#one(name), '', false));
    return whole(deletions, 'file_manager_delete_error').pipe(map((answers) => answers !== undefined));
  }

  #one(name: string): string {
    return `${this.#api.apiUrl()}/site/file/${encodeURIComponent(name)}`;
  }
}

/** Emits all answers in the order of their arrival, or undefined if some requests failed. Fails if all did. */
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
