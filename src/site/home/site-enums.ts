/** The page of the site that is being edited. */
export const SitePage = { Home: 0, PropertyDetails: 1 } as const;
export type SitePage = (typeof SitePage)[keyof typeof SitePage];

/** The device that a preview shows. */
export const SitePreviewDevice = { Mobile: 0, Desktop: 1 } as const;
export type SitePreviewDevice = (typeof SitePreviewDevice)[keyof typeof SitePreviewDevice];
