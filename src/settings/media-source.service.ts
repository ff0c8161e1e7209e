/*
 * Reads and changes the agency's sources of contacts on the server. The full list is also kept on
 * the device, so forms can show it without a connection. The methods return observables, and
 * changes are sent as JSON under the key `media_source`.
 */
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { Merging } from '#core/notices/merging.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { answerChoice, orLastAnswer } from './last-answer';
import type { MediaSource, PortalMediaSource } from './media-source';
import { saveOverLatest } from './save-over-latest';

const lastSources = answerChoice<MediaSource[]>('media_sources');

@Injectable({ providedIn: 'root' })
export class MediaSourceService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #merging = inject(Merging);

  /** All sources of the agency by name, including inactive ones. */
  getMediaSources(): Observable<MediaSource[]> {
    return orLastAnswer(this.#read<MediaSource>(), lastSources);
  }

  /** Only the listing portals. */
  getOnlyIntegrations(): Observable<PortalMediaSource[]> {
    // Read without a stored copy, so this list fails without a connection.
    return this.#read<PortalMediaSource>('only_integrations=true');
  }

  /**
   * Leaves out the id, which a new source doesn't have yet, and the active state.
   */
  insert({ db_id: _id, active: _active, ...media_source }: MediaSource): Observable<unknown> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/media-sources`, JSON.stringify({ media_source }));
  }

  /** Sends `active` only if it was changed. */
  update(source: MediaSource, before: MediaSource): Observable<unknown> {
    // The latest list is passed along so that the edits are applied to the source as it is stored
    // now, not as it was when the form opened.
    return saveOverLatest(this.#merging, this.#read<MediaSource>(), source, before, ({ active, ...latest }) => {
      // Spreading false adds nothing, so an unchanged state is omitted. A change from true to
      // false still sends `active: false`, because the comparison decides and not the value.
      const media_source = { ...latest, ...(active !== before.active && { active }) };
      return this.#requests.new_post(this.#one(source), JSON.stringify({ media_source }));
    });
  }

  delete(source: MediaSource): Observable<unknown> {
    return this.#requests.new_delete(this.#one(source));
  }

  #read<T>(query = ''): Observable<T[]> {
    return this.#requests.read<T[]>(`${this.#api.apiUrl()}/media-sources`, query);
  }

  #one(source: MediaSource): string {
    return `${this.#api.apiUrl()}/media-source/${source.db_id}`;
  }
}
