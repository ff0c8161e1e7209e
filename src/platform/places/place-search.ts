import { InjectionToken } from '@angular/core';
import type { Places } from './places';
import { ServicePlaces } from './service-places';

/** The places service of this installation. It makes itself when it is asked for, so that the first screen needn't carry it. */
export const PlaceSearch = new InjectionToken<Places>('places', {
  providedIn: 'root',
  factory: () => new ServicePlaces(),
});
