/*
 * Joins the screens of the site's sections into one area for the navigation, keeping the order of
 * the lists below. The blocks come from the settings section alone.
 */
import type { Area } from '#core/navigation/area';
import { siteContentScreens } from './contents/pages';
import { siteFileScreens } from './files/pages';
import { siteHomeScreens } from './home/pages';
import { siteMenuScreens } from './menus/pages';
import { sitePopupScreens } from './popups/pages';
import { siteSettingsBlocks, siteSettingsScreens } from './settings/pages';

export const site: Area = {
  screens: [
    ...siteHomeScreens,
    ...siteContentScreens,
    ...siteSettingsScreens,
    ...siteFileScreens,
    ...siteMenuScreens,
    ...sitePopupScreens,
  ],
  blocks: siteSettingsBlocks,
};
