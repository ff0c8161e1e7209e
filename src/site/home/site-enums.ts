import { bothWays } from '#core/utils/both-ways';
import { FormMode } from '#core/utils/enumerations';

/** The page of the site that is being edited. */
export const SitePage = bothWays({ Home: 0, PropertyDetails: 1 });

export const SiteFormMode = bothWays(FormMode);

/** The device that a preview shows. */
export const SitePreviewDevice = bothWays({ Mobile: 0, Desktop: 1 });
export type SitePreviewDevice = Extract<keyof typeof SitePreviewDevice, number>;

/** Nine places in a grid, row by row. */
export const SitePosition = bothWays({
  top_left: 0,
  top_center: 1,
  top_right: 2,
  center_left: 3,
  center: 4,
  center_right: 5,
  bottom_left: 6,
  bottom_center: 7,
  bottom_right: 8,
});
