/*
 * Reads and writes pipeline groups, with or without their stages. Two private helpers do the
 * shared work: one adds the choice about stages to each read, the other posts a group and reduces
 * the reply to its key. Creating and updating therefore differ only in the path.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';
import type { PipelineGroup } from './pipeline';

/** The REST requests for pipeline groups. */
@Injectable({ providedIn: 'root' })
export class PipelineGroupService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getPipelineGroups(withPipelines = false): Observable<PipelineGroup[]> {
    return this.#read<PipelineGroup[]>('', withPipelines);
  }

  getPipelineGroup(id: number | string, withPipelines = false): Observable<PipelineGroup> {
    return this.#read<PipelineGroup>(`/${encodeURIComponent(id)}`, withPipelines);
  }

  /** Returns the new group's key. */
  insertPipelineGroup(group: PipelineGroup): Observable<number> {
    return this.#save('', group);
  }

  updatePipelineGroup(group: PipelineGroup): Observable<number> {
    // The group needs its key here; a null would end up in the path as text.
    return this.#save(`/${group.db_id}`, group);
  }

  /** `query` says what to do with the group's deals. */
  deletePipelineGroup(id: number | string, query = ''): Observable<'pipeline_group_deleted'> {
    return this.#requests
      .new_delete(this.#path(`/${encodeURIComponent(id)}`), query)
      .pipe(map(() => 'pipeline_group_deleted' as const));
  }

  #read<T>(path: string, withPipelines: boolean): Observable<T> {
    // The parameter is sent even when it is false.
    return this.#requests.read<T>(this.#path(path), `&${queryPair('with_pipelines', withPipelines)}`);
  }

  #save(path: string, pipeline_group: PipelineGroup): Observable<number> {
    // The group is wrapped under its parameter's name, so renaming `pipeline_group` would change
    // the request body.
    return this.#requests
      .new_record<{ db_id: number }>(this.#path(path), JSON.stringify({ pipeline_group }), 'db_id')
      .pipe(map((reply) => reply.db_id));
  }

  /**
   * `rest` is either empty, for the whole collection, or starts with a slash.
   */
  #path(rest: string): string {
    return `${this.#api.apiUrl()}/pipeline-groups${rest}`;
  }
}
