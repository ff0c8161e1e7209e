import { inject, Injectable } from '@angular/core';
import { map, type Observable, tap } from 'rxjs';
import { readChoice, writeChoice } from '#core/choices/local-choices';
import { agencyCountry, agencyCurrency, agencyLanguage } from '#core/choices/shared-choices';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { fill } from '#core/utils/fill';
import type { AgencyParameters } from './agency-parameters';

/** Reads and writes the agency's settings. */
@Injectable({ providedIn: 'root' })
export class ParametersService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getParameters(): Observable<AgencyParameters> {
    return this.#requests.read<AgencyParameters>(this.#address()).pipe(
      // Groups that the agency hasn't set may be null.
      map((parameters) => fill<AgencyParameters>({}, parameters)),
      tap((parameters) => keepRegionalSettings(parameters.real_estate_data?.regional_settings)),
    );
  }

  /** Replaces the given groups and leaves the others as they are. */
  updateParameters(groups: Partial<AgencyParameters>): Observable<unknown> {
    return this.#requests.new_post(this.#address(), JSON.stringify(groups));
  }

  /** "BRL", "USD" or "EUR", from the copy on the device. */
  getCurrencyCode(): string {
    return readChoice(agencyCurrency) ?? 'BRL';
  }

  #address(): string {
    return `${this.#api.apiUrl()}/parameters`;
  }
}

/** Keeps the agency's language, currency and country on the device, where forms read them without a request. */
export function keepRegionalSettings(
  settings: { language: string; currency: string; country?: string } | undefined,
): void {
  if (!settings) return;
  writeChoice(agencyLanguage, settings.language);
  writeChoice(agencyCurrency, settings.currency);
  writeChoice(agencyCountry, settings.country ?? '');
}
