import { inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { readChoice, writeChoice } from '#core/choices/local-choices';
import { agencyCountry, agencyCurrency, agencyLanguage } from '#core/choices/shared-choices';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { AgencyParameters } from './agency-parameters';

/** The agency's settings record. */
@Injectable({ providedIn: 'root' })
export class ParametersService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getParameters(): Observable<AgencyParameters> {
    return this.#requests
      .read<AgencyParameters>(this.#address())
      .pipe(tap((parameters) => keepRegionalSettings(parameters.real_estate_data?.regional_settings)));
  }

  /** Replaces exactly the groups that are given. */
  updateParameters(groups: Partial<AgencyParameters>): Observable<unknown> {
    return this.#requests.new_post(this.#address(), JSON.stringify(groups));
  }

  /** The agency's currency, "BRL", "USD" or "EUR", without waiting. */
  getCurrencyCode(): string {
    return readChoice(agencyCurrency) ?? 'BRL';
  }

  #address(): string {
    return `${this.#api.apiUrl()}/parameters`;
  }
}

/** What forms read without waiting stays on the device. */
export function keepRegionalSettings(
  settings: { language: string; currency: string; country?: string } | undefined,
): void {
  if (!settings) return;
  writeChoice(agencyLanguage, settings.language);
  writeChoice(agencyCurrency, settings.currency);
  writeChoice(agencyCountry, settings.country ?? '');
}
