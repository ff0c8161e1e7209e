import type { Area } from '#core/navigation/area';
import { dealPages } from './details/pages';
import { dealSearches } from './search/pages';

export const deals: Area = {
  screens: [...dealPages, ...dealSearches],
};
