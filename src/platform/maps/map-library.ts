import { EnvironmentInjector, inject, InjectionToken } from '@angular/core';
import type { DrawMap } from './maps';

/** Loads the library that draws the maps, when the first map is shown. */
export const MapLibrary = new InjectionToken<() => Promise<DrawMap>>('maps', {
  providedIn: 'root',
  factory: () => {
    const injector = inject(EnvironmentInjector);
    return async () => (await import('./leaflet-map')).leafletMaps(injector);
  },
});
