import type { Area } from '#core/navigation/area';
import { dealSearches } from './search/pages';

export const deals: Area = {
  screens: [...dealSearches],
};
