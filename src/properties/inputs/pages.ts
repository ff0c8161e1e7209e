/*
 * Lists three screens by name, each with a function that imports its component when called, so
 * that its code needn't be loaded before.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const featureScreens: ScreenEntry[] = [
  { name: 'FeaturesComponent', load: () => import('./features.component').then((m) => m.FeaturesComponent) },
  {
    name: 'PropertyDetailsFeaturesComponent',
    load: () => import('./property-details-features.component').then((m) => m.PropertyDetailsFeaturesComponent),
  },
  {
    name: 'PropertyFeatureFormComponent',
    load: () => import('./property-feature-form.component').then((m) => m.PropertyFeatureFormComponent),
  },
];
