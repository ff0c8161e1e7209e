import { Injectable } from '@angular/core';
import { settings } from '#platform/settings';

@Injectable({ providedIn: 'root' })
export class ApiUrlService {
  /** The base address of the REST service. */
  apiUrl(): string {
    return settings.apiUrl;
  }
}
