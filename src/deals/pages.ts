import type { Area } from '#core/navigation/area';
import { dealPages } from './details/pages';
import { dealForms } from './form/pages';
import { profileScreens } from './profile/pages';
import { dealSearches } from './search/pages';

export const deals: Area = {
  screens: [...dealPages, ...dealForms, ...profileScreens, ...dealSearches],
};
