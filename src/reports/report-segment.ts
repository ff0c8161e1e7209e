/** The periods that figures are counted by. */
export const ReportSegmentEnum = { Month: 0, Year: 1, General: 2 } as const;
export type ReportSegmentEnum = (typeof ReportSegmentEnum)[keyof typeof ReportSegmentEnum];

export const getSegmentStateValue = (segment: ReportSegmentEnum): 'month' | 'year' | 'general' =>
  (['month', 'year', 'general'] as const)[segment];
