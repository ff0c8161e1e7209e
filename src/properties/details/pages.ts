/*
 * Registers the property screens with the navigation. Each `load` imports its component when
 * called, so opening a screen is what fetches its code.
 */
import type { BlockEntry, ScreenEntry } from '#core/navigation/area';
import type { PropertyDetailsComponent } from './property-details.component';

/**
 * The class is imported above only as a type, which leaves no import at run time; a normal import
 * would defeat the loading on demand.
 */
const load = (): Promise<typeof PropertyDetailsComponent> =>
  import('./property-details.component').then((m) => m.PropertyDetailsComponent);

export const propertyDetailsBlock: BlockEntry = { name: 'property-details', load };

export const propertyDetails: ScreenEntry[] = [
  { name: 'property/show', load },
  { name: 'PropertyDetailsComponent', load },
  {
    name: 'NetworkPropertyPage',
    address: 'network-property/:code/:database?/:member_database?',
    load: () => import('./network-property.page').then((m) => m.NetworkPropertyPage),
  },
  {
    name: 'FinancingSimulatorComponent',
    load: () => import('./financing/financing-simulator.component').then((m) => m.FinancingSimulatorComponent),
  },
];
