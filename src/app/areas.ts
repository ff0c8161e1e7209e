import type { Area } from '#core/navigation/area';
import { reports } from '#reports/pages';

/** All areas of the product. Each says in its own file what it offers. */
export const areas: readonly Area[] = [reports];
