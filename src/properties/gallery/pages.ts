/*
 * Registers the gallery screen's address pattern and loads its component on demand.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const propertyGallery: ScreenEntry = {
  name: 'PropertyGalleryComponent',
  address: 'property-gallery/:code/:database?',
  load: () => import('./property-gallery.component').then((m) => m.PropertyGalleryComponent),
};
