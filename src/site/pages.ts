import type { Area } from '#core/navigation/area';
import { siteFileScreens } from './files/pages';
import { siteMenuScreens } from './menus/pages';
import { sitePopupScreens } from './popups/pages';

export const site: Area = {
  screens: [...siteFileScreens, ...siteMenuScreens, ...sitePopupScreens],
};
