/** Whether the board is filtered by its own criteria or by a search profile. */
export const DealSearchType = { Filter: 0, Profile: 1 } as const;
export type DealSearchType = (typeof DealSearchType)[keyof typeof DealSearchType];

/** The deal page shows a current deal, or a revision from the history. */
export const DealPageType = { Default: 'deal', Revision: 'revision' } as const;
export type DealPageType = (typeof DealPageType)[keyof typeof DealPageType];

export type DealStatusText = 'in progress' | 'win' | 'lost';

/** The status as screens use it; records have the text. */
export const DealStatus = { in_progress: 0, win: 1, lost: 2 } as const;
export type DealStatus = (typeof DealStatus)[keyof typeof DealStatus];

/** Deals without a status are in progress. */
export function dealStatus({ status }: { status?: string }): DealStatus {
  return status === 'win' || status === 'lost' ? DealStatus[status] : DealStatus.in_progress;
}

export type DealInterest = 'buy' | 'rent' | 'vacation_rental';

/** Groups for real estate, for other deals, or for cards, which have neither contact nor value. */
export const pipelineTypes = ['default', 'others', 'cards'] as const;
export type PipelineType = (typeof pipelineTypes)[number];
