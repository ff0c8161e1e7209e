import { InjectionToken } from '@angular/core';
import type { Places } from './places';
import { ServicePlaces } from './service-places';

/** The places service. Provided on demand, because the first screen doesn't need its code. */
export const PlaceSearch = new InjectionToken<Places>('places', {
  providedIn: 'root',
  factory: () => new ServicePlaces(),
});
