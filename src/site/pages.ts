import type { Area } from '#core/navigation/area';
import { siteFileScreens } from './files/pages';

export const site: Area = {
  screens: [...siteFileScreens],
};
