import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { Pipeline } from './pipeline';

/** The REST requests for stages. */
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

  /** Returns the new stage's key. */
  insertPipeline(pipeline: Partial<Pipeline>): Observable<number> {
    return this.#requests
      .new_record<{ db_id: number }>(`${this.#api.apiUrl()}/pipelines`, JSON.stringify({ pipeline }), 'db_id')
      .pipe(map((reply) => reply.db_id));
  }

  /** Changes only the given fields. If the position changes, the server moves the other stages. */
  updatePipeline(pipeline: Partial<Pipeline>): Observable<'pipeline_updated'> {
    return this.#requests
      .new_post(this.#one(pipeline.db_id ?? ''), JSON.stringify({ pipeline }))
      .pipe(map(() => 'pipeline_updated' as const));
  }

  /** `query` says what to do with the stage's deals. Without it, the server only deletes empty stages. */
  deletePipeline(id: number | string, query = ''): Observable<'pipeline_deleted'> {
    return this.#requests.new_delete(this.#one(id), query).pipe(map(() => 'pipeline_deleted' as const));
  }

  #one(id: number | string): string {
    return `${this.#api.apiUrl()}/pipeline/${encodeURIComponent(id)}`;
  }
}
