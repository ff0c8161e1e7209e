import { EnvironmentInjector, inject, InjectionToken } from '@angular/core';
import type { DrawMap } from './maps';

/** Fetches the library that draws this installation's maps; it comes with the first map that is shown. */
export const MapLibrary = new InjectionToken<() => Promise<DrawMap>>('maps', {
  providedIn: 'root',
  factory: () => {
    const injector = inject(EnvironmentInjector);
    return async () => (await import('./leaflet-map')).leafletMaps(injector);
  },
});
