/** The tabs of an agency's page on phones and tablets. */
export const RealEstateTab = { Details: 0, Feed: 1 } as const;
export type RealEstateTab = (typeof RealEstateTab)[keyof typeof RealEstateTab];
