import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';

export interface MakeScenario {
  id: string | number;
  name: string;
  active: boolean;
  /** The address of the scenario on the platform. */
  url: string;
}

/** The agency's scenarios on the automation platform. */
export interface MakeScenarios {
  /** The agency's team on the platform; missing if it has none. */
  team_id?: string;
  user_admnistrator?: { name: string; email: string };
  last_reset_operations?: string;
  operations_total?: number;
  scenarios?: MakeScenario[];
  user_phone?: string;
  user_name?: string;
  real_estate_name?: string;
}

@Injectable({ providedIn: 'root' })
export class MakeService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getMakeScenarios(): Observable<MakeScenarios> {
    return this.#requests.read<MakeScenarios>(`${this.#api.apiUrl()}/integration/make`);
  }
}
