/** The page of the agency's web site that is edited. */
export const SitePage = { Home: 0, PropertyDetails: 1 } as const;
export type SitePage = (typeof SitePage)[keyof typeof SitePage];

export const SiteFormMode = { New: 0, Edit: 1, ReadOnly: 2 } as const;
export type SiteFormMode = (typeof SiteFormMode)[keyof typeof SiteFormMode];

/** The device that a preview imitates. */
export const SitePreviewDevice = { Mobile: 0, Desktop: 1 } as const;
export type SitePreviewDevice = (typeof SitePreviewDevice)[keyof typeof SitePreviewDevice];

/** Nine places, row by row from the top left. */
export const SitePosition = {
  top_left: 0,
  top_center: 1,
  top_right: 2,
  center_left: 3,
  center: 4,
  center_right: 5,
  bottom_left: 6,
  bottom_center: 7,
  bottom_right: 8,
} as const;
export type SitePosition = (typeof SitePosition)[keyof typeof SitePosition];
