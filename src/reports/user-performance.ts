/** How many there were, by year and by month (1 is January). */
export type MonthCounts = Record<string, Record<string, number>>;

export const countedFigures = ['deals', 'deals_win', 'deals_lost', 'properties', 'contacts'] as const;
export type CountedFigure = (typeof countedFigures)[number];

/** What a user has done, as the server has counted it. */
export interface UserPerformanceReport extends Record<CountedFigure, MonthCounts> {
  /** What is open now. */
  pendencies: Record<'deals_stagnant' | 'deals_without_task' | 'timeline_late', number>;
  /** Of all time. */
  general: Record<CountedFigure, number>;
  user: { db_id: string; name: string; profile_image_url: string | null };
  updated_at: string;
}
