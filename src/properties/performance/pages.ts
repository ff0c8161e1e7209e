/*
 * Registers the performance block by name and imports its component only when `load` is called.
 */
import type { BlockEntry } from '#core/navigation/area';

export const performanceBlock: BlockEntry = {
  name: 'property-performance',
  load: () => import('./property-performance.component').then((m) => m.PropertyPerformanceComponent),
};
