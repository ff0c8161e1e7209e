/** Counts by year and month (1 is January). */
export type MonthCounts = Record<string, Record<string, number>>;

export const countedFigures = ['deals', 'deals_win', 'deals_lost', 'properties', 'contacts'] as const;
export type CountedFigure = (typeof countedFigures)[number];

/** A user's figures, as the server has counted them. */
export interface UserPerformanceReport extends Record<CountedFigure, MonthCounts> {
  /** Open at the moment. */
  pendencies: Record<'deals_stagnant' | 'deals_without_task' | 'timeline_late', number>;
  /** Since the beginning. */
  general: Record<CountedFigure, number>;
  user: { db_id: string; name: string; profile_image_url: string | null };
  updated_at: string;
}
