import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { Pipeline } from './pipeline';

/** Single stages, whatever their group. */
@Injectable({ providedIn: 'root' })
export class PipelineService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getPipelineList(): Observable<Pipeline[]> {
    return this.#requests.read<Pipeline[]>(`${this.#api.apiUrl()}/pipelines`);
  }

  getPipeline(id: number | string): Observable<Pipeline> {
    return this.#requests.read<Pipeline>(this.#one(id));
  }

  /** Gives the new stage's key. */
  insertPipeline(pipeline: Partial<Pipeline>): Observable<number> {
    return this.#requests
      .new_post<{ db_id: number }>(`${this.#api.apiUrl()}/pipelines`, JSON.stringify({ pipeline }))
      .pipe(map((reply) => reply.db_id));
  }

  /** Changes what the record names; the server moves the other stages out of its way. */
  updatePipeline(pipeline: Partial<Pipeline>): Observable<'pipeline_updated'> {
    return this.#requests
      .new_post(this.#one(pipeline.db_id ?? ''), JSON.stringify({ pipeline }))
      .pipe(map(() => 'pipeline_updated' as const));
  }

  /** The query says what becomes of the stage's deals; without one only an empty stage can go. */
  deletePipeline(id: number | string, query = ''): Observable<'pipeline_deleted'> {
    return this.#requests.new_delete(this.#one(id), query).pipe(map(() => 'pipeline_deleted' as const));
  }

  #one(id: number | string): string {
    return `${this.#api.apiUrl()}/pipeline/${encodeURIComponent(id)}`;
  }
}
