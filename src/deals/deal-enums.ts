/** How the board searches: by its filter, or by what a contact is looking for. */
export const DealSearchType = { Filter: 0, Profile: 1 } as const;
export type DealSearchType = (typeof DealSearchType)[keyof typeof DealSearchType];

export const DealStatus = { in_progress: 0, win: 1, lost: 2 } as const;
export type DealStatus = (typeof DealStatus)[keyof typeof DealStatus];

/** Whether the deal page shows a live deal or one of its stored revisions. */
export const DealPageType = { Default: 'deal', Revision: 'revision' } as const;
export type DealPageType = (typeof DealPageType)[keyof typeof DealPageType];

/** A status as deals hold it. */
export type DealStatusText = 'in progress' | 'win' | 'lost';

export type DealInterest = 'buy' | 'rent' | 'vacation_rental';

/** Real-estate deals, other deals, or cards, which have no contact and no value of their own. */
export type PipelineType = 'default' | 'others' | 'cards';
