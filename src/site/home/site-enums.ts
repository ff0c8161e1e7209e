/** The page of the agency's web site that is edited. */
export const SitePage = { Home: 0, PropertyDetails: 1 } as const;
export type SitePage = (typeof SitePage)[keyof typeof SitePage];

/** The device that a preview imitates. */
export const SitePreviewDevice = { Mobile: 0, Desktop: 1 } as const;
export type SitePreviewDevice = (typeof SitePreviewDevice)[keyof typeof SitePreviewDevice];
