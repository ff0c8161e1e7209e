import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import type { FieldGroups } from '#core/fields/custom-field';
import { FieldDefinitions } from '#core/fields/field-definitions.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';

/** The configurable fields of deals. The agency's own fields are in the group "other_information". */
export type DealFieldGroups = FieldGroups;

@Injectable({ providedIn: 'root' })
export class DealFieldService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  readonly #platform = inject(PlatformService);
  readonly #definitions = inject(FieldDefinitions);

  /**
   * Reads the fields of a pipeline group, with the values of a deal. The installed app takes the definitions from the
   * device, which include the fields of all groups.
   */
  getDealFieldsGrouped(
    pipelineGroupId?: number | string,
    dealId?: number | string,
    withInactives?: boolean,
  ): Observable<DealFieldGroups> {
    if (this.#platform.isInstalledApp) return this.#definitions.get('/deal-fields', 'deal-fields');
    const query = [
      pipelineGroupId && queryPair('pipelines_group_id', pipelineGroupId),
      dealId && `&${queryPair('deal_id', dealId)}`,
      withInactives && `&${queryPair('with_inactives', withInactives)}`,
    ];
    return this.#requests.read<DealFieldGroups>(`${this.#api.apiUrl()}/deal-fields`, query.filter(Boolean).join(''));
  }
}
